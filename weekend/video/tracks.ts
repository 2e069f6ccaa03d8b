export interface PictureTrack {
  readonly type: 'picture'
  readonly name: string
  readonly width: number
  readonly height: number
  /** Bits a second, as the manifests announce them. */
  readonly bandwidth: number
}

export interface SoundTrack {
  readonly type: 'sound'
  /** Also its language, in the streaming service's spelling. */
  readonly name: Language
  readonly label: string
}

export interface SubtitleTrack {
  readonly type: 'subtitles'
  readonly name: string
  readonly label: string
  readonly language: string
}

export type Track = PictureTrack | SoundTrack | SubtitleTrack

export const PICTURE_CODEC = 'avc1.42c01f'
export const PICTURE_TIME_SCALE = 90_000
export const PICTURE_TRACKS: readonly PictureTrack[] = [
  { type: 'picture', name: '360p', width: 640, height: 360, bandwidth: 200_000 },
  { type: 'picture', name: '540p', width: 960, height: 540, bandwidth: 300_000 },
  { type: 'picture', name: '720p', width: 1280, height: 720, bandwidth: 400_000 },
]

export const SOUND_CODEC = 'mp4a.40.2'
export const SOUND_BANDWIDTH = 48_000
/** The only AAC rate at which a segment holds a whole number of frames of 1024 samples. */
export const SAMPLE_RATE = 64_000

const SOUND_LABELS = {
  eng: 'English',
  deu: 'Deutsch',
  fra: 'Français',
  spa: 'Español',
  nld: 'Nederlands',
  por: 'Português',
  fx: 'FX',
  teamradio: 'Team Radio',
}

export type Language = keyof typeof SOUND_LABELS

export const SUBTITLE_TRACK: SubtitleTrack = {
  type: 'subtitles',
  name: 'subtitles',
  label: 'English',
  language: 'eng',
}

export function getSoundTrack(language: Language): SoundTrack {
  return { type: 'sound', name: language, label: SOUND_LABELS[language] }
}

/** The file that a player reads before a picture's or a sound's segments. */
export const HEADER_FILE = 'init.mp4'

export function getSegmentExtension(track: Track): string {
  return track.type === 'subtitles' ? 'vtt' : 'm4s'
}
