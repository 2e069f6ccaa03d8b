/*
 * Each row ties a percentage to its output and slider position and is checked in both directions,
 * so the conversions must stay inverses.
 */
import { expect, test } from 'vitest'
import {
  outputToVolumePercent,
  sliderToVolumePercent,
  volumePercentToOutput,
  volumePercentToSlider,
} from './volume.ts'

// At 150, half the boost is used: 0.75 + 0.5 × 0.25 = 0.875.
test.each([
  [0, 0, 1, 0],
  [55, 0.55, 1, 0.4125],
  [100, 1, 1, 0.75],
  [150, 1, 1.5, 0.875],
  [200, 1, 2, 1],
])(
  '%f percent are a volume of %f, a gain of %f and the position %f',
  (percent, volume, gain, position) => {
    expect(volumePercentToOutput(percent)).toEqual({ elementVolume: volume, gain })
    expect(outputToVolumePercent(volume, gain)).toBe(percent)
    expect(volumePercentToSlider(percent)).toBeCloseTo(position)
    expect(sliderToVolumePercent(position)).toBeCloseTo(percent)
  },
)
