import type { PlayerData } from '../../../../shared/players/playerData.ts'
import type { shaka } from '../../engine/shaka.ts'

export interface SdkVideoQuality {
  readonly id: string
  readonly label?: string
  readonly width?: number
  readonly height?: number
  /** Bits per second. */
  readonly bitrate?: number
  readonly frameRate?: number
  readonly codec?: string
}

type VideoTrack = shaka.extern.VideoTrack

const QUALITY_ID = /^(\d+)x(\d+)_(\d+)$/

/** The package numbers its variants anew for every language and load; this id stays the same. */
export function getQualityId({ width, height, bandwidth }: VideoTrack): string {
  return `${width ?? 0}x${height ?? 0}_${bandwidth}`
}

export function describeQuality(track: VideoTrack, label?: string): SdkVideoQuality {
  return {
    id: getQualityId(track),
    label,
    width: track.width ?? undefined,
    height: track.height ?? undefined,
    bitrate: track.bandwidth,
    frameRate: track.frameRate ?? undefined,
    codec: track.codecs ?? undefined,
  }
}

/**
 * Restates the saved quality as the size and bitrate from which the nearest available one is found.
 * The quality with the saved id is the nearest to what that id says.
 */
export function withStartingQuality(playerData: PlayerData): PlayerData {
  const { videoQuality, videoQualityBitrate, videoQualityResolution, ...others } = playerData
  if (!videoQuality) return others
  const [, width, height, bitrate] = QUALITY_ID.exec(String(videoQuality)) ?? []
  if (!bitrate) return { ...others, videoQualityBitrate, videoQualityResolution }
  return {
    ...others,
    videoQualityBitrate: Number(bitrate),
    videoQualityResolution: [Number(width), Number(height)],
  }
}

/** The preferences that stand for a chosen quality. The automatic one clears them. */
export function toQualityPreference({ id, width, height, bitrate }: SdkVideoQuality): PlayerData {
  return {
    videoQuality: bitrate ? id : undefined,
    videoQualityBitrate: bitrate,
    videoQualityResolution: width && height ? [width, height] : undefined,
  }
}
