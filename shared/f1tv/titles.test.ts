/*
 * Pins down which field wins when several could name an item, a row or a feed. Each table row
 * pairs an input with the expected text, and holds only the fields that matter to the case. Empty
 * texts appear among them because they must be passed over like absent fields.
 */
import { expect, test } from 'vitest'
import type { F1TVContentMetadata, F1TVTopContainer } from './contentModel.ts'
import {
  getContentContainerTitle,
  getContentDetailContainerTitle,
  getStreamTitle,
  getTopContainerTitle,
} from './titles.ts'

const ARCHIVED = 'Full Race Replays and Highlights'

// A long description replaces the title of a meeting but not of a replay, and the archive's shared
// title stays when there is no global name to replace it.
test.each<[F1TVContentMetadata, string]>([
  [{}, 'Unknown event'],
  [{ title: '', label: 'Bahrain' }, 'Bahrain'],
  [{ emfAttributes: { Meeting_Name: 'Local', Global_Meeting_Name: 'Global' } }, 'Global'],
  [{ title: ARCHIVED, emfAttributes: { Global_Meeting_Name: 'Bahrain' } }, 'Bahrain'],
  [{ title: ARCHIVED, emfAttributes: { Global_Meeting_Name: '' } }, ARCHIVED],
  [{ title: 'Italy', contentSubtype: 'MEETING', longDescription: 'Italian GP' }, 'Italian GP'],
  [{ title: 'Race', contentSubtype: 'REPLAY', longDescription: 'Relive it' }, 'Race'],
])('the card of %j is titled %s', (metadata, title) => {
  expect(getContentContainerTitle({ metadata })).toBe(title)
})

test("an item's own title passes over its label, and can be shortened", () => {
  // The local name wins here, while a card would take the label. Its capitals show that shortening
  // ignores case.
  const emfAttributes = { Meeting_Name: 'GRAND PRIX DE MONACO', Global_Meeting_Name: 'Monaco' }
  const item = { metadata: { label: 'Label', emfAttributes } }
  expect(getContentDetailContainerTitle(item)).toBe('GRAND PRIX DE MONACO')
  expect(getContentDetailContainerTitle(item, true)).toBe('GP DE MONACO')
})

test.each<[F1TVTopContainer, string]>([
  [{ layout: 'super_hero', metadata: { label: 'Replays' } }, 'Featured Videos'],
  [{ metadata: { label: '' }, retrieveItems: { resultObj: { meetingName: 'Monza' } } }, 'Monza'],
  [{}, 'Highlighted Videos'],
])('the row %j is headed %s', (row, heading) => {
  expect(getTopContainerTitle(row)).toBe(heading)
})

// 'Tracker' differs from the main feed 'TRACKER' by case alone, and without a driver's name it
// keeps its own title.
test.each([
  [{ title: 'TRACKER' }, 'Driver Tracker'],
  [{ title: 'VAR', driverFirstName: 'Elio', driverLastName: 'Varnholt' }, 'Elio Varnholt'],
  [{ title: 'Tracker', driverFirstName: '' }, 'Tracker'],
])('the feed %j is named %s', (feed, name) => {
  expect(getStreamTitle(feed)).toBe(name)
})
