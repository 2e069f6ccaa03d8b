import type { Config } from '../../../shared/config/config.ts'
import {
  clampVolumePercent,
  maxVolumePercent,
  NORMAL_MAX_VOLUME_PERCENT,
} from '../../../shared/players/volume.ts'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'
import { setBoostedVolume, VOLUME_EVENTS } from './boostedVolume.ts'
import { describePlayerError, isEngineError, isRetryableStreamingError } from './engineErrors.ts'
import { type EngineEvents, onEngineEvent } from './engineEvents.ts'
import { getEngineSettings } from './engineSettings.ts'
import { installNetworkRules, type RefusalListeners } from './networkRules.ts'
import { type OverlayOptions, setUpOverlay } from './overlay.ts'
import { correctPausedPicture } from './pausedPicture.ts'
import type { OpenPlayerInstance } from './playerInstance.ts'
import { QualityChooser } from './QualityChooser.ts'
import type { ResumePoint } from './resumePoint.ts'
import { shaka } from './shaka.ts'
import {
  keepLiveWindow,
  recoverStreaming,
  refetchAbortedInitSegments,
} from './streamingRecovery.ts'
import {
  applyInitialTracks,
  reportTrackChanges,
  type TrackListeners,
  type TrackPreferences,
  wantsFixedQuality,
} from './tracks.ts'

export interface PlaybackOptions
  extends OverlayOptions,
    TrackPreferences,
    TrackListeners,
    RefusalListeners {
  readonly source: OpenPlayerSource
  readonly config: Config
  readonly label?: string
  /** Settings of the engine that win over all others. */
  readonly playerConfig?: object
  /** The global under which the engine can be reached from the console; "player" unless given. */
  readonly registerPlayerInWindowAs?: string
  /** Starts here, whatever the source says. */
  readonly resumeAt?: ResumePoint
  /** Unless this is false, streaming resumes for as long as a failure looks temporary. */
  readonly recoversStreaming?: boolean
  /** Called before the engine's first request. The signal aborts when this playback stops. */
  onEngineCreated?(instance: OpenPlayerInstance, signal: AbortSignal): void
  /** The source has loaded and its first tracks are chosen. */
  onLoad?(instance: OpenPlayerInstance): void
  onMetadata?(event: EngineEvents['metadata']): void
  onVideoSegmentStartTimeChange?(date: Date): void
  /** The element's own volume, from 0 to 1. */
  onVolumeChange?(volume: number, muted: boolean): void
  /** An error that the player is still trying to get over is marked recoverable. */
  onError?(error: unknown): void
}

/** Stands on the container until the source has loaded or failed. */
export const LOADING_ATTRIBUTE = 'data-loading'

const { Severity } = shaka.util.Error
const SEGMENT_TIME_FRAME = 'com.elementaltechnologies.timestamp.utc'

/** The engine would show a stream's own pages in frames of ours, where their scripts reach the main process. */
const WITHOUT_STREAM_PAGES = {
  ads: { disableDASHInterstitial: true, disableHLSInterstitial: true },
}

/** One source in one engine, from its loading to the engine's end. */
export class Playback {
  /** Absent when not even the engine could be made. */
  readonly instance?: OpenPlayerInstance
  readonly #getOptions: () => PlaybackOptions
  readonly #stopping = new AbortController()

  /** `getOptions` is asked whenever something is needed, so listeners may change meanwhile. */
  constructor(
    uiContainer: HTMLElement,
    video: HTMLVideoElement,
    getOptions: () => PlaybackOptions,
  ) {
    this.#getOptions = getOptions
    try {
      const player = new shaka.Player()
      const ui = new shaka.ui.Overlay(player, uiContainer, video)
      this.instance = { player, ui, video, uiContainer, label: getOptions().label }
      this.#play(this.instance).catch((error) => this.#fail(error))
    } catch (error) {
      this.#fail(error)
    }
  }

  /** Never rejects. The elements are free for another playback once it has settled. */
  async stop(): Promise<void> {
    this.#stopping.abort()
    try {
      await this.instance?.player.detach()
      await this.instance?.player.destroy()
      await this.instance?.ui.destroy()
    } catch (error) {
      console.warn(`[player] Couldn't destroy the engine: ${describePlayerError(error)}`)
    }
  }

  async #play(instance: OpenPlayerInstance): Promise<void> {
    const { player, ui, video } = instance
    const options = this.#getOptions()
    const { source, registerPlayerInWindowAs: name = 'player' } = options

    this.#setUpVolume(video)
    correctPausedPicture(video, this.#stopping.signal)
    setUpOverlay(instance, this.#getOptions, this.#stopping.signal)
    this.#setUpEngine(player)
    Object.assign(window, { shaka, [name]: player, [`${name}_ui`]: ui })
    options.onEngineCreated?.(instance, this.#stopping.signal)

    instance.uiContainer.toggleAttribute(LOADING_ATTRIBUTE, true)
    try {
      await player.attach(video)
      await player.load(source.src, options.resumeAt ?? source.startTime, source.mimeType)
    } finally {
      instance.uiContainer.removeAttribute(LOADING_ATTRIBUTE)
    }
    if (this.#stopping.signal.aborted) return

    try {
      applyInitialTracks(player, this.#getOptions())
    } catch (error) {
      console.warn('[player] Failed to apply initial track preferences', error)
    }
    reportTrackChanges(player, this.#getOptions)
    this.#getOptions().onLoad?.(instance)
  }

  #setUpVolume(video: HTMLVideoElement): void {
    const { playerData, volumeBoost = false } = this.#getOptions()
    const { volume = NORMAL_MAX_VOLUME_PERCENT, muted = true } = playerData ?? {}
    setBoostedVolume(video, clampVolumePercent(volume, maxVolumePercent(volumeBoost)))
    video.muted = muted

    const report = () => this.#getOptions().onVolumeChange?.(video.volume, video.muted)
    for (const type of VOLUME_EVENTS) {
      video.addEventListener(type, report, { signal: this.#stopping.signal })
    }
  }

  #setUpEngine(player: shaka.Player): void {
    const {
      config,
      playerConfig,
      playerData,
      source,
      recoversStreaming = true,
    } = this.#getOptions()
    player.configure(getEngineSettings(config))
    player.configure('abrFactory', () => new QualityChooser())
    if (recoversStreaming) recoverStreaming(player)
    else player.configure('streaming.failureCallback', (_error: unknown) => {})
    refetchAbortedInitSegments(player)
    keepLiveWindow(player)
    // An HLS stream stays black when a quality is chosen while the engine is switching by itself.
    if (wantsFixedQuality(playerData)) player.configure('abr.enabled', false)
    player.configure(config.openPlayerConfigOverrides ?? {})
    player.configure(playerConfig ?? {})
    player.configure({ drm: source.drmConfig ?? {} })
    // Last, so that no setting above can undo it.
    player.configure(WITHOUT_STREAM_PAGES)

    installNetworkRules(player, this.#getOptions)
    onEngineEvent(player, 'metadata', (event) => this.#onMetadata(event))
    onEngineEvent(player, 'error', ({ detail: error }) => {
      if (!isEngineError(error)) return console.error('[player] Internal error of the engine')
      if (recoversStreaming && isRetryableStreamingError(error, player.isDynamic())) {
        error.severity = Severity.RECOVERABLE
      }
      this.#report(error)
    })
  }

  #onMetadata(event: EngineEvents['metadata']): void {
    const { onMetadata, onVideoSegmentStartTimeChange } = this.#getOptions()
    onMetadata?.(event)
    const { description, data } = event.payload ?? {}
    if (description === SEGMENT_TIME_FRAME && data instanceof ArrayBuffer) {
      onVideoSegmentStartTimeChange?.(new Date(new TextDecoder().decode(data)))
    }
  }

  #fail(error: unknown): void {
    if (isEngineError(error)) error.severity = Severity.CRITICAL
    this.#report(error)
  }

  #report(error: unknown): void {
    // Stopping interrupts the load, which is no failure.
    if (this.#stopping.signal.aborted) return
    console.error(`[player] Playback error: ${describePlayerError(error)}`)
    this.#getOptions().onError?.(error)
  }
}
