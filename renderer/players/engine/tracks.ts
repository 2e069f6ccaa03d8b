/*
 * Chooses the language and quality that a loaded stream starts with, then tells listeners of later
 * changes. The initial choice needs the player's track lists, so it comes after the load, and
 * reporting begins after that choice. Both read the active tracks from the player itself; the only
 * state kept here is what was last reported. A quality counts as chosen only while automatic
 * switching is off.
 */
import { audioLanguageByCode } from '../../../shared/players/audioLanguages.ts'
import type { PlayerData } from '../../../shared/players/playerData.ts'
import { onEngineEvent } from './engineEvents.ts'
import type { shaka } from './shaka.ts'

export type AudioTrack = shaka.extern.AudioTrack
type Variant = Pick<shaka.extern.Track, 'language' | 'width' | 'height' | 'bandwidth'>

export interface TrackPreferences {
  readonly playerData?: PlayerData
  /** Asked when `playerData` names no language that the stream has. */
  getDefaultAudioTrack?(tracks: AudioTrack[]): AudioTrack | undefined
}

export interface ChosenQuality {
  readonly width?: number
  readonly height?: number
  readonly bitrate: number
}

export interface TrackListeners {
  onAudioChange?(track: AudioTrack): void
  /** Gets `undefined` when the quality is chosen automatically. */
  onVideoQualityChange?(quality: ChosenQuality | undefined): void
}

/**
 * A bitrate of 0 counts as no wish. Playback asks this before the load too, to turn off automatic
 * switching early.
 */
export function wantsFixedQuality(playerData: PlayerData | undefined): playerData is PlayerData {
  return Boolean(playerData?.videoQualityResolution || playerData?.videoQualityBitrate)
}

export function applyInitialTracks(
  player: shaka.Player,
  { playerData, getDefaultAudioTrack }: TrackPreferences,
): void {
  const audioTracks = player.getAudioTracks()
  const audio =
    findAudioTrack(audioTracks, playerData?.audioLanguage) ?? getDefaultAudioTrack?.(audioTracks)

  // A variant joins picture and sound, so the search needs the language that is wanted, or else
  // the one already active.
  const language = (audio ?? getActiveAudio(player))?.language
  const variant =
    wantsFixedQuality(playerData) &&
    findNearestVariant(player.getVariantTracks(), language, playerData)
  if (variant) {
    // Automatic switching has to be off first, or it could replace the variant again. The `true`
    // drops what is buffered in the old quality.
    player.configure('abr.enabled', false)
    player.selectVariantTrack(variant, true)
  } else if (audio && !audio.active) {
    player.selectAudioTrack(audio)
  }
}

/** Prefers the given language, and then the nearest height, width and bitrate, in this order. */
export function findNearestVariant<Candidate extends Variant>(
  variants: readonly Candidate[],
  language: string | undefined,
  { videoQualityResolution, videoQualityBitrate }: PlayerData,
): Candidate | undefined {
  // Without a saved resolution both are undefined, their distances are all 0, and the bitrate
  // alone decides. For a height of 720, a 480 variant (240 away) beats a 1080 one (360 away).
  const [width, height] = videoQualityResolution ?? []
  const inLanguage = variants.filter((variant) => variant.language === language)
  return (inLanguage.length > 0 ? inLanguage : variants).toSorted(
    (a, b) =>
      distance(a.height, height) - distance(b.height, height) ||
      distance(a.width, width) - distance(b.width, width) ||
      distance(a.bandwidth, videoQualityBitrate) - distance(b.bandwidth, videoQualityBitrate),
  )[0]
}

/** Reports each later change of language or quality, whoever made it. */
export function reportTrackChanges(player: shaka.Player, getListeners: () => TrackListeners): void {
  let reportedLanguage = getActiveAudio(player)?.language
  // Compared as text, since each call builds a new object. While switching is automatic it is
  // `undefined` both times, so the engine's own switches aren't reported.
  let reportedQuality = JSON.stringify(getChosenQuality(player))

  function report(): void {
    const audio = getActiveAudio(player)
    // With no active track the last language is kept, so its return isn't reported as a change.
    if (audio && audio.language !== reportedLanguage) {
      reportedLanguage = audio.language
      getListeners().onAudioChange?.(audio)
    }
    const quality = getChosenQuality(player)
    if (JSON.stringify(quality) !== reportedQuality) {
      reportedQuality = JSON.stringify(quality)
      getListeners().onVideoQualityChange?.(quality)
    }
  }
  onEngineEvent(player, 'variantchanged', report)
  onEngineEvent(player, 'abrstatuschanged', report)
}

/** A saved code may have three letters ("deu") where the package has shortened it to two ("de"). */
function findAudioTrack(tracks: AudioTrack[], code: string | undefined): AudioTrack | undefined {
  if (!code) return undefined
  // Undefined for a code that the map lacks. The check of `known` below keeps two unknown codes
  // from matching each other.
  const known = audioLanguageByCode.get(code.toLowerCase())
  return (
    tracks.find(({ language, originalLanguage }) => [language, originalLanguage].includes(code)) ??
    tracks.find(({ language }) => known && known === audioLanguageByCode.get(language))
  )
}

function getActiveAudio(player: shaka.Player): AudioTrack | undefined {
  return player.getAudioTracks().find(({ active }) => active)
}

function getChosenQuality(player: shaka.Player): ChosenQuality | undefined {
  if (player.getConfiguration().abr.enabled) return undefined
  const variant = player.getVariantTracks().find(({ active }) => active)
  if (!variant) return undefined
  const { width, height, bandwidth } = variant
  return { width: width ?? undefined, height: height ?? undefined, bitrate: bandwidth }
}

/**
 * No wish gives 0, which leaves the order to the next criterion. An unknown value sorts behind
 * every known one.
 */
function distance(value: number | null, wanted: number | undefined): number {
  if (wanted === undefined) return 0
  return value === null ? Number.MAX_SAFE_INTEGER : Math.abs(value - wanted)
}
