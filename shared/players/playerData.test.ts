/*
 * Checks that player preferences survive the trip into a saved setup and back.
 */
import { expect, test } from 'vitest'
import { type PlayerData, playerDataToPlayerState, playerStateToPlayerData } from './playerData.ts'

const saveAndRestore = (data: PlayerData) => playerStateToPlayerData(playerDataToPlayerState(data))

test('preferences come back from a saved setup', () => {
  const kept = {
    volume: 0,
    muted: false,
    audioLanguage: 'teamradio',
    mediaSinkId: 'usb',
    mediaSinkLabel: 'Headphones',
    videoQualityBitrate: 6_000_000,
    videoQualityResolution: [1920, 1080],
  } as const

  // The quality's id isn't saved; an object built from bitrate and resolution replaces it. The
  // strict comparison also fails on keys left undefined.
  expect(saveAndRestore({ ...kept, videoQuality: '1080_6000000' })).toStrictEqual({
    ...kept,
    videoQuality: { bitrate: 6_000_000, width: 1920, height: 1080 },
    videoQualityWidth: 1920,
    videoQualityHeight: 1080,
  })
})

// A bitrate of 0 drops the whole quality, resolution included, and an empty sink id drops the
// sink.
test("what wasn't chosen doesn't come back to hide the page's defaults", () => {
  expect(
    saveAndRestore({
      volume: 50,
      mediaSinkId: '',
      videoQualityBitrate: 0,
      videoQualityResolution: [1920, 1080],
    }),
  ).toStrictEqual({ volume: 50 })
  expect(playerStateToPlayerData(undefined)).toStrictEqual({})
})
