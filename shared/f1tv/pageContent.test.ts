/*
 * Runs `mapPageContent` on small hand-built pages and compares the lists that come back. `mapRows`
 * maps each of them as page '395', so a bundle can lead to the page itself or to another one. The
 * other helpers build only the fields that the mapping reads.
 */
import { expect, test } from 'vitest'
import type { F1TVContentContainer, F1TVTopContainer } from './contentModel.ts'
import { ContentContainerTargetType } from './enumerations.ts'
import { mapPageContent } from './pageContent.ts'

const mapRows = (...containers: F1TVTopContainer[]) =>
  mapPageContent('395', { resultObj: { containers } })
const rowOf = (...containers: F1TVContentContainer[]) => ({
  retrieveItems: { resultObj: { containers } },
})
const bundle = (PageID: number) => ({
  metadata: { contentType: 'BUNDLE', emfAttributes: { PageID } },
})
const launcher = (targetType: ContentContainerTargetType, href?: string) => ({
  metadata: { contentType: 'LAUNCHER' },
  actions: [{ targetType, href }],
})

test('rows and items are sorted by kind; rows without items and links to nowhere are passed over', () => {
  const { Page, FreeText } = ContentContainerTargetType
  const video = { metadata: { contentType: 'VIDEO' } }
  // The bundle for 395 leads back to the page being mapped, so only the one for 493 is expected in
  // `contentBundles`, although the ids are numbers here and the page's id is a text.
  const videoRow = rowOf(video, bundle(395), bundle(493))
  const schedule = { layout: 'interactive_schedule', retrieveItems: {} }
  const rows = [
    { layout: 'title', metadata: { label: 'Replaced' } },
    { layout: 'title', metadata: { label: 'Home' } },
    videoRow,
    schedule,
    rowOf(launcher(Page, '/page/410'), launcher(FreeText, '/page/413'), launcher(Page)),
  ]

  expect(mapRows(...rows)).toEqual({
    pageTitle: 'Home',
    content: [videoRow],
    contentBundles: [bundle(493), launcher(Page, '/page/410')],
    videoContainers: [video],
    topContainers: rows,
    schedules: [schedule],
    gpBanners: [],
  })
})

test('the first hero with a meeting or a background stands in for a missing banner', () => {
  // This hero has an empty background and no meeting name, so it is passed over although it comes
  // first.
  const bareHero = { layout: 'hero', metadata: { tray_background: '' } }
  const meetingHero = { ...bareHero, retrieveItems: { resultObj: { meetingName: 'Monza' } } }
  const banner = { layout: 'gp_banner' }

  expect(mapRows(bareHero, meetingHero, { layout: 'hero' }).gpBanners).toEqual([meetingHero])
  expect(mapRows(meetingHero, banner).gpBanners).toEqual([banner])
})
