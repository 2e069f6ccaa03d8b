/*
 * Turns the engine's tracks into entries for the player's context menu and turns a picked quality
 * id back into a track. Listing and lookup both narrow the variants to the sound now playing
 * through one helper, so a pick doesn't change language or channel layout where a match exists.
 * Nothing is kept between calls: the caller passes the current variants each time.
 */
import type { MenuOption } from '../../../shared/ipc/playerContextMenu.ts'
import {
  getLanguageLabel,
  getQualityLabel,
  RESOLUTION_RUNGS,
} from '../../../shared/players/labels.ts'
import type { shaka } from '../engine/shaka.ts'

type Variant = shaka.extern.Track

/**
 * Ascending by height, with a 1620 rung added to the shared ones. The tests show a 1600-line
 * picture taking this label.
 */
const MENU_RUNGS = [...RESOLUTION_RUNGS, [1620, 'QHD+ 1620p'] as const].sort(([a], [b]) => a - b)

/** The qualities that go with the sound now playing, best first. None is active while the engine chooses. */
export function getQualityOptions(variants: readonly Variant[], isAdaptive: boolean): MenuOption[] {
  return withPlayingSound(variants)
    .toSorted((a, b) => b.bandwidth - a.bandwidth)
    .map((variant) => ({
      label: getMenuQualityLabel(variant),
      id: String(variant.id),
      active: variant.active && !isAdaptive,
    }))
}

/** The quality of that option with the sound now playing, which may have changed since the menu was filled. */
export function findQuality(variants: readonly Variant[], id: string): Variant | undefined {
  const chosen = variants.find((variant) => String(variant.id) === id)
  const playable = withPlayingSound(variants)
  // An unknown id gives undefined, and a variant that already fits the sound is returned as it is.
  if (!chosen || playable.includes(chosen)) return chosen
  return playable.find(({ videoId }) => videoId === chosen.videoId) ?? chosen
}

function withPlayingSound(variants: readonly Variant[]): readonly Variant[] {
  const playing = variants.find(({ active }) => active)
  // With no active variant there is no sound to match, so the whole list stays.
  if (!playing) return variants
  return variants.filter(
    ({ language, channelsCount }) =>
      language === playing.language && channelsCount === playing.channelsCount,
  )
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
  // The picture's own bitrate is preferred: 25 Mbit is shown for a variant whose total is 26.
  const quality = { mimeType, height: height ?? 0, bitrate: videoBandwidth ?? bandwidth, frameRate }
  return getQualityLabel(quality, MENU_RUNGS) + (hdr === 'HLG' ? ' HDR' : '')
}
