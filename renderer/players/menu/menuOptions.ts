import type { MenuOption } from '../../../shared/ipc/playerContextMenu.ts'
import {
  getLanguageLabel,
  getQualityLabel,
  RESOLUTION_RUNGS,
} from '../../../shared/players/labels.ts'
import type { shaka } from '../engine/shaka.ts'

type Variant = shaka.extern.Track

const MENU_RUNGS = [...RESOLUTION_RUNGS, [1620, 'QHD+ 1620p'] as const].sort(([a], [b]) => a - b)

/** The qualities that go with the sound now playing, best first. None is active while the engine chooses. */
export function getQualityOptions(variants: readonly Variant[], isAdaptive: boolean): MenuOption[] {
  const playing = variants.find(({ active }) => active)
  return variants
    .filter(
      ({ language, channelsCount }) =>
        !playing || (language === playing.language && channelsCount === playing.channelsCount),
    )
    .toSorted((a, b) => b.bandwidth - a.bandwidth)
    .map((variant) => ({
      label: getMenuQualityLabel(variant),
      id: String(variant.id),
      active: variant.active && !isAdaptive,
    }))
}

export function getAudioTrackOptions(tracks: readonly shaka.extern.AudioTrack[]): MenuOption[] {
  return tracks.map(({ language, active }) => ({
    label: getLanguageLabel(language),
    id: language,
    active,
  }))
}

function getMenuQualityLabel(variant: Variant): string {
  const { mimeType, height, bandwidth, videoBandwidth, frameRate, hdr } = variant
  const quality = { mimeType, height: height ?? 0, bitrate: videoBandwidth ?? bandwidth, frameRate }
  return getQualityLabel(quality, MENU_RUNGS) + (hdr === 'HLG' ? ' HDR' : '')
}
