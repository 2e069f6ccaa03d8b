/*
 * Shows the catalogue page named by the route. The page read for that id feeds the content
 * sections, while on the home page a second read, the configured schedule page, may supply the
 * title and the meeting section instead. chooseShownPage picks between the two, and everything in
 * the column waits until both the page and the chosen one exist.
 */
import { useHotkeys } from 'react-hotkeys-hook'
import { useParams } from 'react-router'
import { PAGE_HOMEPAGE } from '../../shared/f1tv/pageIds.ts'
import { HomepageAlert } from '../components/announcements/HomepageAlert.tsx'
import { SeasonEndHero } from '../components/announcements/SeasonEndHero.tsx'
import { WelcomeHero } from '../components/announcements/WelcomeHero.tsx'
import { DebugTree } from '../main_window/kit/DebugTree.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useKeyToggle } from '../main_window/kit/useKeyToggle.ts'
import { ContentSections } from './cards/ContentSections.tsx'
import { useMyListItems, usePageContent } from './catalogue.ts'
import { MeetingSection } from './meeting/MeetingSection.tsx'
import { findMeetingContainer } from './meeting/schedule.ts'
import { CataloguePage, PanelColumn } from './pageParts.tsx'
import { chooseShownPage, getWindowTitle } from './shownPage.ts'

/** One page of the streaming service's catalogue, with its meeting on top. */
export function ContentListPage() {
  const { pageId } = useParams()
  const { config } = useConfig()
  // Route parameters are strings, so the id is converted before the comparison.
  const isHomePage = pageId === String(PAGE_HOMEPAGE)
  const { data: page, error, mutate } = usePageContent(pageId)
  // Hooks must run on every render, so other pages pass undefined here instead of skipping the
  // call.
  const schedulePage = usePageContent(isHomePage ? config.f1tvSchedulePageId : undefined).data
  const myListItems = useMyListItems()
  const showsRawData = useKeyToggle('d')
  useHotkeys('r', () => void mutate(), [mutate])

  const shownPage = chooseShownPage(page, schedulePage, config.f1tvScheduleMode)
  // A meeting on the schedule page takes precedence; the page's own is the fallback, and the only
  // source away from the home page.
  const titleMeeting = findMeetingContainer(schedulePage) ?? findMeetingContainer(page)
  useDocumentTitle(getWindowTitle(shownPage?.pageTitle, titleMeeting))

  // The key remounts the column when the route moves to another page, so state inside its sections
  // doesn't carry over.
  return (
    <CataloguePage title={shownPage?.pageTitle} read={{ data: page, error }}>
      {isHomePage && (
        <>
          <HomepageAlert />
          {!config.hideHomepageHero && <WelcomeHero />}
          <SeasonEndHero sx={{ m: 2 }} />
        </>
      )}
      {page && shownPage && (
        <PanelColumn key={pageId}>
          <MeetingSection data={shownPage} isHomePage={isHomePage} />
          <ContentSections data={page} isHomePage={isHomePage} myListItems={myListItems} />
          {showsRawData && <DebugTree data={page} />}
        </PanelColumn>
      )}
    </CataloguePage>
  )
}
