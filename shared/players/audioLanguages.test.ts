/*
 * Checks which audio track is picked under the default language priority.
 */
import { expect, test } from 'vitest'
import { defaultConfig } from '../config/defaultConfig.ts'
import { pickOpenPlayerAudioTrack } from './audioLanguages.ts'

// "DEU" and "de" both mean German, so the earlier track wins; "ita" and "pol" are unknown codes,
// so the first track is taken.
test.each([
  [['eng', 'teamradio'], 'teamradio'],
  [['fra', 'DEU', 'de'], 'DEU'],
  [['ita', undefined, 'spa'], 'spa'],
  [['ita', 'pol'], 'ita'],
  [[], undefined],
])('of %j a player starts with %s', (languages, expected) => {
  const tracks = languages.map((language) => ({ language }))
  expect(pickOpenPlayerAudioTrack(tracks, defaultConfig.audioTrackLanguagePriority)?.language).toBe(
    expected,
  )
})
