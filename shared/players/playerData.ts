export interface SavedVideoQuality {
  readonly bitrate: number
  readonly width: number
  readonly height: number
}

/** The preferences that a player runs with. */
export interface PlayerData {
  /** Percent: up to 100, or 200 with volume boost. */
  readonly volume?: number
  readonly muted?: boolean
  /** The language code of the audio track: "eng", "teamradio", "fx", ... */
  readonly audioLanguage?: string
  /** The chosen quality's id; in a restored window the saved quality, since ids don't last. */
  readonly videoQuality?: string | SavedVideoQuality
  /** Bits per second. */
  readonly videoQualityBitrate?: number
  readonly videoQualityResolution?: readonly [width: number, height: number]
  readonly videoQualityWidth?: number
  readonly videoQualityHeight?: number
  /** The audio output device. */
  readonly mediaSinkId?: string
  readonly mediaSinkLabel?: string
  readonly playFromStart?: boolean
  /** Only the Classic engine's page reports it. */
  readonly isPaused?: boolean
}

/** The preferences as a setup saves them. */
export interface SavedPlayerState {
  readonly volume?: number
  readonly muted?: boolean
  readonly audioLanguage?: string
  readonly mediaSink?: { readonly mediaSinkId: string; readonly label?: string }
  readonly videoQuality?: SavedVideoQuality
}

export function playerDataToPlayerState(playerData: PlayerData): SavedPlayerState {
  const { volume, muted, audioLanguage, mediaSinkId, mediaSinkLabel } = playerData
  const { videoQualityBitrate: bitrate, videoQualityResolution: resolution } = playerData
  return {
    volume,
    muted,
    audioLanguage,
    mediaSink: mediaSinkId ? { mediaSinkId, label: mediaSinkLabel } : undefined,
    videoQuality:
      bitrate && resolution ? { bitrate, width: resolution[0], height: resolution[1] } : undefined,
  }
}

/** Holds only what was saved, so that it can be laid over a page's defaults. */
export function playerStateToPlayerData(state: SavedPlayerState | undefined): PlayerData {
  const { volume, muted, audioLanguage, mediaSink, videoQuality } = state ?? {}
  const { bitrate, width, height } = videoQuality ?? {}
  const playerData: PlayerData = {
    volume,
    muted,
    audioLanguage,
    mediaSinkId: mediaSink?.mediaSinkId,
    mediaSinkLabel: mediaSink?.label,
    videoQuality,
    videoQualityBitrate: bitrate,
    videoQualityHeight: height,
    videoQualityWidth: width,
    videoQualityResolution: width && height ? [width, height] : undefined,
  }
  return Object.fromEntries(
    Object.entries(playerData).filter(([, value]) => value !== undefined && value !== null),
  )
}
