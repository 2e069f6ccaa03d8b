/*
 * Checks the settings search against the real schema for Linux, so renaming a setting or rewording
 * its texts can break these expectations. Results are compared as lists of row ids, one list for
 * each group, which covers both the grouping and the order.
 */
import { expect, test } from 'vitest'
import type { Config } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { buildSettingsSchema } from '../schema/schema.ts'
import { highlightSegments, searchSettings } from './search.ts'

/**
 * Custom rows have no id and appear as "custom". `config` overrides single defaults, for instance
 * to make a hidden subgroup visible.
 */
function search(query: string, config?: Partial<Config>): string[][] {
  const groups = searchSettings(buildSettingsSchema('linux'), query, {
    ...defaultConfig,
    ...config,
  })
  return groups.map(({ settings }) =>
    settings.map((node) => (node.type === 'setting' ? node.id : 'custom')),
  )
}

test.each<[name: string, query: string, groups: string[][]]>([
  ['blanks find nothing', '   ', []],
  [
    'a shortcut gives way to its target',
    'Color customizations',
    [['color-customizations', 'custom']],
  ],
  ['a shortcut alone is shown', 'set up under', [['color-customizations-shortcut']]],
  [
    "a subgroup's title finds its rows",
    'playback BUFFERS',
    [['forward-buffer', 'backward-buffer']],
  ],
  ['rich text is searched', 'press the s key reset targets', [['live-sync']]],
  ['a hidden subgroup is not searched', 'Clockwise by default', []],
])('%s', (_name, query, groups) => {
  expect(search(query)).toEqual(groups)
})

// The same query finds nothing in the table above, where the feature has its default.
test('a subgroup is searched once its feature is on', () => {
  expect(search('Clockwise by default', { experimentalCircleOfDoomEnabled: true })).toEqual([
    ['circle-of-doom-clockwise'],
  ])
})

test('an exact name ranks before a part of a name, then descriptions, and shortcuts come last', () => {
  // The rank is the position of the whole group, since groups are sorted and the rows within them
  // are not.
  const rankOf = (query: string, id: string) => search(query).findIndex((ids) => ids.includes(id))
  expect(rankOf('audio', 'volume-boost')).toBeLessThan(rankOf('audio', 'audio-language'))
  expect(rankOf('stream', 'stream-test-server')).toBeLessThan(rankOf('stream', 'audio-language'))
  expect(search('appearance').at(-1)).toEqual(['color-customizations-shortcut'])
})

// "tr" lies within "track", and "ma" and "p" meet in "Map", yet each gives a single segment. The
// words are in lower case, but the segments keep the spelling of the text.
test('overlapping and touching occurrences are highlighted as one', () => {
  expect(highlightSegments('Track Map on track', ['tr', 'track', 'ma', 'p'])).toEqual([
    { text: 'Track', match: true },
    { text: ' ', match: false },
    { text: 'Map', match: true },
    { text: ' on ', match: false },
    { text: 'track', match: true },
  ])
})
