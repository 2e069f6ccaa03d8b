import { clamp } from '../numbers.ts'

export const NORMAL_MAX_VOLUME_PERCENT = 100
export const BOOST_MAX_VOLUME_PERCENT = 200

/** The boost gets the last quarter of the slider, so that ordinary volumes keep their fine steps. */
export const SLIDER_POSITION_AT_100 = 0.75

/** A media element can't go above its own full volume: the rest is a gain in the audio graph. */
export interface VolumeOutput {
  readonly elementVolume: number
  readonly gain: number
}

export function maxVolumePercent(isBoostOn: boolean): number {
  return isBoostOn ? BOOST_MAX_VOLUME_PERCENT : NORMAL_MAX_VOLUME_PERCENT
}

export function clampVolumePercent(percent: number, max = BOOST_MAX_VOLUME_PERCENT): number {
  return clamp(percent, 0, max)
}

export function volumePercentToOutput(percent: number, max?: number): VolumeOutput {
  const fraction = clampVolumePercent(percent, max) / 100
  return { elementVolume: Math.min(fraction, 1), gain: Math.max(fraction, 1) }
}

/** Rounded to hundredths, or a volume of 0.55 would be saved as 55.00000000000001. */
export function outputToVolumePercent(elementVolume: number, gain: number): number {
  return Math.round(elementVolume * gain * 100 * 100) / 100
}

/** The slider's position, from 0 to 1. */
export function volumePercentToSlider(percent: number): number {
  const { elementVolume, gain } = volumePercentToOutput(percent)
  return elementVolume * SLIDER_POSITION_AT_100 + (gain - 1) * (1 - SLIDER_POSITION_AT_100)
}

export function sliderToVolumePercent(position: number): number {
  const boost = (position - SLIDER_POSITION_AT_100) / (1 - SLIDER_POSITION_AT_100)
  return clampVolumePercent(100 * (boost > 0 ? 1 + boost : position / SLIDER_POSITION_AT_100))
}
