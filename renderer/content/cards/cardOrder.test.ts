/*
 * Checks the order of row items and bundles with tables of cases. The items have short titles, so
 * an expected order reads as a joined string such as 'Z,A'.
 */
import { expect, test } from 'vitest'
import type {
  EmfAttributes,
  F1TVContentContainer,
  F1TVContentMetadata,
} from '../../../shared/f1tv/contentModel.ts'
import { sortBundles, sortRowItems } from './cardOrder.ts'

/**
 * The extra metadata is spread last, so it can add fields such as contentSubtype or replace the
 * first two.
 */
function item(title: string, emfAttributes: EmfAttributes = {}, more?: F1TVContentMetadata) {
  return { metadata: { title, emfAttributes, ...more } }
}

const titles = (items: F1TVContentContainer[]) =>
  items.map(({ metadata }) => metadata?.title).join()

// The titles are chosen so that sorting by title alone would fail each case. In the last one, 1
// and '1' are the same meeting, so the session index is ignored, and a missing series ranks as
// Formula 1, ahead of Formula 2.
test.each<[rule: string, items: F1TVContentContainer[], order: string]>([
  ['live first', [item('A'), item('Z', {}, { contentSubtype: 'LIVE' })], 'Z,A'],
  [
    'different meetings by session',
    [
      item('A', { Meeting_Number: 1, session_index: 2 }),
      item('Z', { Meeting_Number: 2, session_index: 0 }),
    ],
    'Z,A',
  ],
  [
    'different meetings as they came without an index',
    [item('Z', { Meeting_Number: 2 }), item('A', { Meeting_Number: 1, session_index: 1 })],
    'Z,A',
  ],
  [
    'one meeting by series and title',
    [
      item('A', { Meeting_Number: 1, session_index: 0, Series: 'Formula 2' }),
      item('Z', { Meeting_Number: 1, session_index: 1 }),
      item('B', { Meeting_Number: '1', session_index: 2 }),
    ],
    'B,Z,A',
  ],
])('a row sorts %s', (_rule, items, order) => {
  expect(titles(sortRowItems(items))).toBe(order)
})

// Date.UTC counts months from zero, so Z starts on 1 March, before A. An ordinal of 0 counts as no
// place and goes last in both directions, and 9 against 10 shows that places compare as numbers.
test.each<[rule: string, bundles: F1TVContentContainer[], elsewhere: string, atHome: string]>([
  [
    'by date',
    [
      item('A', { Meeting_Start_Date: '2025-05-01' }),
      item('Z', { Meeting_Start_Date: Date.UTC(2025, 2) }),
    ],
    'Z,A',
    'A,Z',
  ],
  [
    'by place in the season',
    [
      item('A', { Season_Meeting_Ordinal: 0 }),
      item('B', { Season_Meeting_Ordinal: 10 }),
      item('C', { Season_Meeting_Ordinal: 9 }),
    ],
    'C,B,A',
    'B,C,A',
  ],
  [
    'by season',
    [item('2021–2022'), item('2023 season'), item('Z', {}, { season: '2024' })],
    'Z,2023 season,2021–2022',
    'Z,2023 season,2021–2022',
  ],
  [
    'once for each id, and all that have none',
    [item('D'), item('C'), item('B', {}, { contentId: 1 }), item('A', {}, { contentId: 1 })],
    'A,C,D',
    'A,C,D',
  ],
])('bundles stand %s', (_rule, bundles, elsewhere, atHome) => {
  // Runs false before true, to match the two expected strings: elsewhere first, then the home
  // page.
  expect([false, true].map((isHome) => titles(sortBundles(bundles, isHome)))).toEqual([
    elsewhere,
    atHome,
  ])
})
