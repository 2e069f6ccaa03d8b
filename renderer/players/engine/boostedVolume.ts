import { outputToVolumePercent, volumePercentToOutput } from '../../../shared/players/volume.ts'

/** Fired on a media element when its gain changes, which its own "volumechange" doesn't tell. */
export const VOLUME_BOOST_CHANGE_EVENT = 'f1rv:volumeboostchange'

/** Together they tell of every change of an element's loudness. */
export const VOLUME_EVENTS = ['volumechange', VOLUME_BOOST_CHANGE_EVENT]

const boostGains = new WeakMap<HTMLMediaElement, number>()

export function setBoostedVolume(element: HTMLMediaElement, percent: number): void {
  const { elementVolume, gain } = volumePercentToOutput(percent)
  if (gain !== getBoostGain(element)) {
    boostGains.set(element, gain)
    element.dispatchEvent(new Event(VOLUME_BOOST_CHANGE_EVENT))
  }
  element.volume = elementVolume
}

export function getBoostedVolumePercent(element: HTMLMediaElement): number {
  return outputToVolumePercent(element.volume, getBoostGain(element))
}

function getBoostGain(element: HTMLMediaElement): number {
  return boostGains.get(element) ?? 1
}
