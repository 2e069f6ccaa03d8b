import { correctedNow } from '../../../../shared/clockOffset.ts'
import { AUTOMATIC_QUALITY } from '../../../../shared/ipc/playerContextMenu.ts'
import { clamp } from '../../../../shared/numbers.ts'
import { FRAMES_PER_SECOND } from '../../../../shared/players/syncTime.ts'
import { clampVolumePercent, NORMAL_MAX_VOLUME_PERCENT } from '../../../../shared/players/volume.ts'
import type { Remover } from '../../../../shared/remover.ts'
import { getBoostedVolumePercent, setBoostedVolume } from '../../engine/boostedVolume.ts'
import { onEngineEvent } from '../../engine/engineEvents.ts'
import { pauseVideo, playVideo } from '../../engine/pausing.ts'
import type { OpenPlayerInstance } from '../../engine/playerInstance.ts'
import { getResumePoint, type ResumePoint } from '../../engine/resumePoint.ts'
import { reportTrackChanges } from '../../engine/tracks.ts'
import { getOpenPlayerLiveLatency } from '../../latency/liveLatency.ts'
import type { SdkPlayerSource } from '../../sources/sdkSource.ts'
import { LowLatency, type LowLatencyMode, type LowLatencyOptions } from './LowLatency.ts'
import { describeQuality, getQualityId, type SdkVideoQuality } from './qualities.ts'
import { getAbsolutePosition, watchSegmentPlayback, watchTimelineStart } from './timeline.ts'

export interface SdkAudioTrack {
  readonly id: string
  readonly lang: string
  readonly label: string
}

export interface SdkPlayerEvents {
  /** The first picture is there, and a live stream is on its way to the target latency. */
  onReady(): void
  onPlay(): void
  onPlaying(): void
  onPaused(): void
  onSeek(): void
  onSeeked(): void
  onVolumeChange(percent: number): void
  onMutedChange(isMuted: boolean): void
  onAudioChange(track: SdkAudioTrack): void
  onAudioAdded(track: SdkAudioTrack): void
  /** Gets the quality that is chosen, which is "auto" while the engine adapts. */
  onVideoQualityChange(quality: SdkVideoQuality): void
  onVideoQualityAdded(quality: SdkVideoQuality): void
  onStallStarted(): void
  onStallEnded(): void
  onLatencyModeChange(mode: LowLatencyMode): void
  /** Gets the wall-clock time of position 0 of the stream's own timeline. */
  onVideoSegmentStartTimeChange(start: Date): void
  /** Gets the latency as a segment starts, and its excess over `getLatency`. */
  onRealLiveLatencyChange(segmentLatency: number, difference: number): void
}

/** "relative" counts from the stream's start and "absolute" from 1970, both in seconds. */
export type Timeline = 'relative' | 'absolute'

interface SdkPlayerOptions {
  readonly source: SdkPlayerSource
  /** Without it a live stream is held at no latency. */
  readonly lowLatency?: LowLatencyOptions
  /** The stream goes on where an earlier engine stood, and a live one stays there. */
  readonly isResumed: boolean
  /** Ends the engine. */
  readonly signal: AbortSignal
}

const AUTOMATIC: SdkVideoQuality = { id: AUTOMATIC_QUALITY }

const MEDIA_EVENTS = [
  ['play', 'onPlay'],
  ['playing', 'onPlaying'],
  ['pause', 'onPaused'],
  ['seeking', 'onSeek'],
  ['seeked', 'onSeeked'],
] as const

/** The Classic engine as its page knows it, played by the open-source engine. Times are seconds. */
export class SdkPlayer {
  readonly source: SdkPlayerSource
  readonly video: HTMLVideoElement
  readonly lowLatency?: LowLatency
  readonly #instance: OpenPlayerInstance
  readonly #signal: AbortSignal
  readonly #listeners = new Set<() => Partial<SdkPlayerEvents>>()
  readonly #isResumed: boolean
  #isReady = false

  constructor(instance: OpenPlayerInstance, options: SdkPlayerOptions) {
    const { source, lowLatency, isResumed, signal } = options
    this.source = source
    this.video = instance.video
    this.#instance = instance
    this.#signal = signal
    this.#isResumed = isResumed
    this.lowLatency =
      lowLatency &&
      new LowLatency(instance, lowLatency, (to) => this.#emit('onLatencyModeChange', to), signal)
    // From the live edge, slow motion would need minutes to reach the target.
    if (!isResumed) {
      onEngineEvent(instance.player, 'canupdatestarttime', () => this.lowLatency?.loadAtTarget())
    }
    this.#reportPlayback()
    this.#reportVolume()
    this.#reportAddedTracks()
    this.#reportTimeline()
  }

  /** `getHandlers` is called for every event, so the handlers may change meanwhile. */
  listen(getHandlers: () => Partial<SdkPlayerEvents>): Remover {
    this.#listeners.add(getHandlers)
    return () => void this.#listeners.delete(getHandlers)
  }

  /** Called once the source has loaded. */
  start(): void {
    this.#reportChoices()
    const becomeReady = () => {
      if (this.#isResumed) this.lowLatency?.resumeIfNear()
      else if (this.isLive()) this.lowLatency?.engage()
      this.#isReady = true
      this.#emit('onReady')
    }
    if (this.video.readyState >= this.video.HAVE_CURRENT_DATA) becomeReady()
    else
      this.video.addEventListener('loadeddata', becomeReady, { once: true, signal: this.#signal })
  }

  isReady(): boolean {
    return this.#isReady
  }

  isLive(): boolean {
    return this.#instance.player.isDynamic()
  }

  isPaused(): boolean {
    return this.video.paused
  }

  /** Resolves once playback has started, or a pause has overtaken it. */
  async play(): Promise<void> {
    try {
      await playVideo(this.video)
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'AbortError')) throw error
    }
  }

  pause(): void {
    pauseVideo(this.video)
  }

  /** The absolute position is NaN while it is unknown. */
  getCurrentTime(timeline: Timeline = this.isLive() ? 'absolute' : 'relative'): number {
    if (timeline === 'relative') return this.video.currentTime
    return getAbsolutePosition(this.#instance) ?? Number.NaN
  }

  getResumePoint(): ResumePoint | undefined {
    return getResumePoint(this.#instance)
  }

  /** Goes to a position on the stream's own timeline. */
  seek(position: number): void {
    if (!Number.isFinite(position)) return
    this.lowLatency?.suspend()
    this.video.currentTime = position
  }

  /** Takes an offset from the live edge (0 or less) or an absolute time. 0 means the target latency. */
  timeShift(offsetOrTime: number): void {
    if (!this.isLive()) return
    if (offsetOrTime === 0 && this.lowLatency) {
      this.lowLatency.seekToTarget()
      return
    }
    const { start, end } = this.#instance.player.seekRange()
    const position =
      offsetOrTime > 0
        ? this.video.currentTime + offsetOrTime - this.getCurrentTime('absolute')
        : end + offsetOrTime
    this.seek(clamp(position, start, end))
  }

  /** 0 at the live edge and for a recording, negative behind the edge. */
  getTimeShift(): number {
    if (!this.isLive()) return 0
    return Math.min(0, this.video.currentTime - this.#instance.player.seekRange().end)
  }

  getMaxTimeShift(): number {
    const { start, end } = this.#instance.player.seekRange()
    return this.isLive() ? start - end : 0
  }

  /** By the clock of the maker's time service. Returns `undefined` for a recording or if unknown. */
  getLatency(): number | undefined {
    if (getAbsolutePosition(this.#instance) === undefined) return undefined
    return getOpenPlayerLiveLatency(this.#instance, true)
  }

  getPlaybackSpeed(): number {
    return this.#instance.player.getPlaybackRate() || 1
  }

  setPlaybackSpeed(speed: number): void {
    this.video.playbackRate = speed
  }

  /** From 0 to 100. */
  getVolume(): number {
    return getBoostedVolumePercent(this.video)
  }

  setVolume(percent: number): void {
    setBoostedVolume(this.video, clampVolumePercent(percent, NORMAL_MAX_VOLUME_PERCENT))
  }

  isMuted(): boolean {
    return this.video.muted
  }

  setMuted(isMuted: boolean): void {
    this.video.muted = isMuted
  }

  getAvailableAudio(): SdkAudioTrack[] {
    const languages = new Set(this.#instance.player.getAudioTracks().map((one) => one.language))
    return [...languages].map((lang) => this.#describeAudio(lang))
  }

  getAudio(): SdkAudioTrack | undefined {
    const playing = this.#instance.player.getAudioTracks().find(({ active }) => active)
    return playing && this.#describeAudio(playing.language)
  }

  setAudio(id: string): void {
    const { player } = this.#instance
    const track = player.getAudioTracks().find(({ language }) => language === id)
    if (track) player.selectAudioTrack(track)
  }

  /** The best comes first. */
  getAvailableVideoQualities(): SdkVideoQuality[] {
    return this.#instance.player
      .getVideoTracks()
      .toSorted((a, b) => b.bandwidth - a.bandwidth)
      .map((track) => {
        const quality = { ...track, height: track.height ?? 0, bitrate: track.bandwidth }
        return describeQuality(track, this.source.manifest?.getQualityLabel(quality))
      })
  }

  /** The quality that was chosen, which is "auto" while the engine adapts. */
  getVideoQuality(): SdkVideoQuality {
    if (this.#instance.player.getConfiguration().abr.enabled) return AUTOMATIC
    return this.getPlayingVideo() ?? AUTOMATIC
  }

  setVideoQuality(id: string): void {
    const { player } = this.#instance
    const track = player.getVideoTracks().find((candidate) => getQualityId(candidate) === id)
    if (!track && id !== AUTOMATIC_QUALITY) return
    player.configure('abr.enabled', !track)
    if (track) player.selectVideoTrack(track, true)
  }

  getPlayingVideo(): SdkVideoQuality | undefined {
    const track = this.#instance.player.getVideoTracks().find(({ active }) => active)
    return track && describeQuality(track)
  }

  getFrameRate(): number {
    return this.getPlayingVideo()?.frameRate || FRAMES_PER_SECOND
  }

  /** The seconds that are buffered without a gap on either side of the playhead. */
  getBufferLevels(type: 'video' | 'audio'): { forward: number; backward: number } {
    const now = this.video.currentTime
    const ranges = this.#instance.player.getBufferedInfo()[type]
    const range = ranges.find(({ start, end }) => start <= now && now <= end)
    return { forward: (range?.end ?? now) - now, backward: now - (range?.start ?? now) }
  }

  #describeAudio(lang: string): SdkAudioTrack {
    return { id: lang, lang, label: this.source.manifest?.getTrackLabel({ lang }) ?? lang }
  }

  #emit<Name extends keyof SdkPlayerEvents>(
    name: Name,
    ...values: Parameters<SdkPlayerEvents[Name]>
  ): void {
    if (this.#signal.aborted) return
    for (const getHandlers of [...this.#listeners]) {
      const handler = getHandlers()[name]
      if (handler) Reflect.apply(handler, undefined, values)
    }
  }

  #reportPlayback(): void {
    for (const [type, name] of MEDIA_EVENTS) {
      this.video.addEventListener(type, () => this.#emit(name), { signal: this.#signal })
    }
    // Waiting for the first picture is no stall.
    let isStalled = false
    onEngineEvent(this.#instance.player, 'buffering', ({ buffering }) => {
      if (buffering === isStalled || !this.#isReady) return
      isStalled = buffering
      this.#emit(buffering ? 'onStallStarted' : 'onStallEnded')
    })
  }

  #reportVolume(): void {
    let known = { volume: this.getVolume(), isMuted: this.isMuted() }
    const report = () => {
      const [volume, isMuted] = [this.getVolume(), this.isMuted()]
      if (volume !== known.volume) this.#emit('onVolumeChange', volume)
      if (isMuted !== known.isMuted) this.#emit('onMutedChange', isMuted)
      known = { volume, isMuted }
    }
    this.video.addEventListener('volumechange', report, { signal: this.#signal })
  }

  #reportChoices(): void {
    reportTrackChanges(this.#instance.player, () => ({
      onAudioChange: ({ language }) => this.#emit('onAudioChange', this.#describeAudio(language)),
      onVideoQualityChange: () => this.#emit('onVideoQualityChange', this.getVideoQuality()),
    }))
  }

  #reportAddedTracks(): void {
    const { player } = this.#instance
    const knownIds = new Set<string>()
    const isNew = ({ id }: { id: string }) => !knownIds.has(id) && Boolean(knownIds.add(id))
    onEngineEvent(player, 'trackschanged', () => {
      for (const track of this.getAvailableAudio().filter(isNew)) this.#emit('onAudioAdded', track)
      for (const quality of this.getAvailableVideoQualities().filter(isNew)) {
        this.#emit('onVideoQualityAdded', quality)
      }
    })
  }

  #reportTimeline(): void {
    const reportStart = (start: Date) => this.#emit('onVideoSegmentStartTimeChange', start)
    const reportLatency = () => {
      const segmentLatency = correctedNow() / 1000 - this.getCurrentTime()
      const difference = segmentLatency - (this.getLatency() ?? Number.NaN)
      this.#emit('onRealLiveLatencyChange', segmentLatency, difference || 0)
    }
    watchTimelineStart(this.#instance, reportStart, this.#signal)
    watchSegmentPlayback(this.#instance, reportLatency, this.#signal)
  }
}
