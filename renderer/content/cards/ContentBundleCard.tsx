/*
 * Draws the card of a container that leads to another page, with a picture, title, subtitle and,
 * for meetings, a date. The page id decides whether the card is a link, and a right click on a
 * meeting copies its ids as JSON.
 */
import ChevronRight from '@mui/icons-material/ChevronRight'
import Folder from '@mui/icons-material/Folder'
import QuestionMark from '@mui/icons-material/QuestionMark'
import type {
  F1TVContentContainer,
  F1TVContentMetadata,
} from '../../../shared/f1tv/contentModel.ts'
import { ContentContainerTargetType, TSubtype } from '../../../shared/f1tv/enumerations.ts'
import { getContentContainerTitle } from '../../../shared/f1tv/titles.ts'
import { isUsableId } from '../../../shared/pathSegment.ts'
import { getPageRoute } from '../../components/content/links.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { findMeetingCountry } from '../../components/countries/meetingCountries.ts'
import { Label } from '../../main_window/kit/Label.tsx'
import { LineText, LinkLine, Tile } from '../lines.tsx'
import { getBundlePageId } from './bundles.ts'
import { getContentContainerSubtitle } from './subtitle.tsx'

/** The card of a bundle, a launcher or a meeting: it opens the page behind it. */
export function ContentBundleCard({ contentBundle }: { contentBundle: F1TVContentContainer }) {
  const { metadata, actions } = contentBundle
  // Only the first action counts here. Returning null leaves no empty list item behind.
  if (actions?.[0]?.targetType === ContentContainerTargetType.FreeText) return null

  const pageId = getBundlePageId(contentBundle)
  // Without a usable id the card is still drawn, but it has no link and no chevron.
  const link = isUsableId(pageId) ? { to: getPageRoute(pageId) } : undefined
  // Stays undefined for anything but a meeting, which also takes away the copying, the date and
  // the flag further down.
  const meeting = metadata?.contentSubtype === TSubtype.Meeting ? metadata : undefined
  const event = meeting?.emfAttributes

  function copyMeeting(): void {
    // JSON.stringify leaves out undefined fields, so a meeting without dates gives for instance
    // {"contentId":9,"pageId":5,"meetingKey":12}.
    const details = {
      contentId: meeting?.contentId,
      pageId,
      meetingKey: event?.MeetingKey,
      startDate: event?.Meeting_Start_Date,
      endDate: event?.Meeting_End_Date,
    }
    void window.f1rv.utils.copyToClipboard(JSON.stringify(details))
  }

  return (
    <li>
      <LinkLine link={link} onContextMenu={meeting && copyMeeting}>
        <Tile>
          <Picture meeting={meeting} />
        </Tile>
        <LineText title={getContentContainerTitle(contentBundle)}>
          {getContentContainerSubtitle(contentBundle)}
        </LineText>
        {event?.Meeting_Display_Date && <Label>{event.Meeting_Display_Date}</Label>}
        {link && <ChevronRight color="action" />}
      </LinkLine>
    </li>
  )
}

/**
 * A known country wins over a title with TBC in it, and the folder is left for cards that have
 * neither.
 */
function Picture({ meeting }: { meeting: F1TVContentMetadata | undefined }) {
  const country = findMeetingCountry(meeting?.emfAttributes?.MeetingCountryKey)
  if (country) return <CountryFlag countryCode={country.code} width={30} />
  if (meeting?.title?.includes('TBC')) return <QuestionMark fontSize="small" color="disabled" />
  return <Folder fontSize="small" />
}
