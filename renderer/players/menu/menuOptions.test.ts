/*
 * Checks which video qualities the menu offers and how a quality id from an older menu is
 * resolved.
 */
import { expect, test } from 'vitest'
import type { shaka } from '../engine/shaka.ts'
import { findQuality, getQualityOptions } from './menuOptions.ts'

const sound = { language: 'en', channelsCount: 2, active: false }
/**
 * Variant 1 is playing, in English with two channels. Variant 2 differs in language and variant 3
 * in channel count, so neither is listed. Variants 1 and 2 share `videoId` 7, which is how id 2
 * leads back to variant 1.
 */
const variants = [
  { ...sound, id: 1, videoId: 7, height: 720, bandwidth: 3.3e6, active: true },
  { ...sound, id: 2, videoId: 7, height: 720, bandwidth: 3.3e6, language: 'de' },
  { ...sound, id: 3, height: 720, bandwidth: 3.6e6, channelsCount: 6 },
  {
    ...sound,
    id: 4,
    height: 1600,
    bandwidth: 26e6,
    videoBandwidth: 25e6,
    frameRate: 50,
    hdr: 'HLG',
  },
] as shaka.extern.Track[]

test.each([true, false])('the qualities of the sound now playing, adaptive: %s', (isAdaptive) => {
  expect(getQualityOptions(variants, isAdaptive)).toEqual([
    { id: '4', label: 'QHD+ 1620p (25Mbit 50fps) HDR', active: false },
    { id: '1', label: 'HD 720p (3.3Mbit)', active: !isAdaptive },
  ])
})

test('a quality from a menu that was filled before the language changed keeps the new language', () => {
  expect(findQuality(variants, '2')?.id).toBe(1)
  expect(findQuality(variants, '4')?.id).toBe(4)
})
