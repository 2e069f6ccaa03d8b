import { AudioLanguage } from '../config/enumerations.ts'
import { audioLanguageByCode } from './audioLanguages.ts'

/** The largest height that goes by a name. */
export type ResolutionRung = readonly [maxHeight: number, label: string]

export interface VideoQuality {
  readonly mimeType?: string | null
  readonly height: number
  /** Bits per second. */
  readonly bitrate: number
  readonly frameRate?: number | null
}

export const RESOLUTION_RUNGS: readonly ResolutionRung[] = [
  [144, '144p'],
  [240, '240p'],
  [270, '270p'],
  [288, '288p'],
  [360, '360p'],
  [480, 'SD 480p'],
  [540, 'SD 540p'],
  [720, 'HD 720p'],
  [1080, 'HD 1080p'],
  [1440, 'HD 1440p'],
  [2160, '4K 2160p'],
  [4320, '8K 4320p'],
]

const NATIVE_NAMES: Readonly<Record<AudioLanguage, string>> = {
  [AudioLanguage.FX]: 'FX',
  [AudioLanguage.TEAM_RADIO]: 'Team Radio',
  [AudioLanguage.EN]: 'English',
  [AudioLanguage.DE]: 'Deutsch',
  [AudioLanguage.FR]: 'Français',
  [AudioLanguage.ES]: 'Español',
  [AudioLanguage.PT]: 'Português',
  [AudioLanguage.NL]: 'Nederlands',
  [AudioLanguage.JP]: '日本語',
}

/** A language's own name; for an unknown code, the code. */
export function getLanguageLabel(code: string | null | undefined): string {
  const trackCode = code || 'und'
  const language = audioLanguageByCode.get(trackCode.toLowerCase())
  return language ? NATIVE_NAMES[language] : trackCode
}

/** The name of an audio track of the Classic engine, whose table has no "ja". */
export function getTrackLabel({ lang }: { readonly lang?: string }): string {
  return lang?.toLowerCase() === 'ja' ? lang : getLanguageLabel(lang)
}

/** "HD 1080p (7Mbit 50fps)"; for sound, the bitrate alone. */
export function getQualityLabel(
  { mimeType, height, bitrate, frameRate }: VideoQuality,
  rungs = RESOLUTION_RUNGS,
): string {
  if (mimeType?.includes('audio')) return formatBitrate(bitrate)
  const rate = frameRate ? ` ${frameRate}fps` : ''
  return `${getResolutionLabel(height, rungs)} (${formatBitrate(bitrate)}${rate})`
}

function getResolutionLabel(height: number, rungs: readonly ResolutionRung[]): string {
  return rungs.find(([maxHeight]) => height <= maxHeight)?.[1] ?? `${height}p`
}

export function formatBitrate(bitsPerSecond: number): string {
  const megabits =
    bitsPerSecond < 4e6 ? Math.round(bitsPerSecond / 1e5) / 10 : Math.round(bitsPerSecond / 1e6)
  return `${megabits}Mbit`
}
