import type { Remover } from '../../../shared/remover.ts'
import {
  getOpenPlayerLiveLatency,
  type LatencySeekResult,
  type PlayerHandle,
  type SeekRange,
  seekOpenPlayerToLatencyTarget,
} from './liveLatency.ts'
import { onJump } from './onJump.ts'

/** All in seconds. */
export interface LatencySettings {
  /** A difference from the target up to this is left alone. */
  readonly precision: number
  /** One beyond this is sought instead of being worked off by speed, with `seekToCatchUp`. */
  readonly seekThreshold: number
  readonly seekToCatchUp: boolean
  /** Measures against real time instead of the stream's edge. */
  readonly actual: boolean
  /** Changes the rate by this much at any distance, instead of more for a larger one. */
  readonly flatRateStep?: number
  /** How far ahead of the target a seek out of the buffer aims. */
  readonly seekLeadSeconds?: number
  /** Lets a playing stream take on a sync's latency by the rules above, instead of seeking at once. */
  readonly syncsBySpeed?: boolean
}

export interface LatencyState {
  readonly enabled: boolean
  /** Whether the controller is off because the user has moved away from live. */
  readonly userDisengaged: boolean
  /** Seconds; 0 for none. */
  readonly targetLatency: number
  /** Where the user wants the player, while it has its target from another player's sync. */
  readonly wantedLatency?: number
}

export type TrackerSeekEvent =
  | { readonly seeked: true; readonly latencyDiff: number }
  | {
      readonly seeked: false
      readonly latencyDiff: number
      readonly latency: number
      readonly targetLatency: number
      readonly playbackRate: number
      readonly seekRange: SeekRange
    }

export interface LatencyHost {
  getInstance(): PlayerHandle | null
  getSettings(): LatencySettings
  onStateChange(state: LatencyState): void
}

export type Update<Value> = Value | ((value: Value) => Value)

const TICK_MS = 250
const OWN_SEEK_WINDOW_MS = 1000
/** A smaller jump doesn't count as leaving live. */
const USER_SEEK_SECONDS = 1
/** The package sets the rate to 0 while it waits for data, and a new stream starts at 1. */
export const NORMAL_RATES = [0, 1]
/** A sync may leave all players this much later than wanted. The return to live then keeps in step with them. */
const MAX_SYNCED_DELAY_SECONDS = 5
/** When a tick comes this late, the computer has slept. */
const SLEEP_MS = 5000
/** After a sleep, the network may need a while. */
const REJOINING_MS = 60_000
const REJOINING_SEEK_THRESHOLD_SECONDS = 1

/** Holds a live player at a chosen latency, by its speed and by seeks, until the user seeks. */
export class LatencyController {
  readonly #host: LatencyHost
  readonly #seekListeners = new Set<(event: TrackerSeekEvent) => void>()
  #state: LatencyState
  #ownSeek?: { readonly ts: number; readonly position: number }
  #ownRate?: number
  #lastTickTs = 0
  /** Until then, a player that has missed time asleep seeks to its target once, however near it is. */
  #rejoinsUntilTs = 0
  #watched?: { readonly player: PlayerHandle['player']; readonly stop: Remover }

  constructor(state: LatencyState, host: LatencyHost) {
    this.#state = state
    this.#host = host
  }

  start(): Remover {
    this.#lastTickTs = Date.now()
    const timer = setInterval(() => {
      this.#noticeSleep()
      this.#watchForSeeks(this.#host.getInstance())
      this.#steer()
    }, TICK_MS)
    return () => {
      clearInterval(timer)
      this.#watchForSeeks(null)
    }
  }

  /** The operations that a page gets; they can be passed on without their object. */
  readonly actions = {
    getLiveLatency: (actual = this.#host.getSettings().actual): number | undefined => {
      const instance = this.#host.getInstance()
      return instance ? getOpenPlayerLiveLatency(instance, actual) : undefined
    },
    /** What a sync hands on, so that all players return to the same moment. */
    getWantedLatency: (): number | undefined => {
      const { targetLatency, wantedLatency = targetLatency } = this.#state
      return wantedLatency || undefined
    },
    jumpToLive: (): void => {
      this.#leaveSyncedDelay()
      if (this.#state.targetLatency) this.#seekToTarget(true)
    },
    returnToLive: (): void => {
      this.actions.setEnabled(true)
      this.#leaveSyncedDelay()
      if (this.#host.getSettings().seekToCatchUp) this.actions.jumpToLive()
    },
    /** Seeks once, however small the difference. */
    syncToLatency: (targetLatency: number, wantedLatency?: number): void => {
      this.#change({ enabled: true, targetLatency, wantedLatency })
      const { actual, syncsBySpeed } = this.#host.getSettings()
      const isPaused = this.#host.getInstance()?.video.paused
      if (isPaused || !syncsBySpeed) this.#seekToTarget(actual)
    },
    disengage: (): void => {
      if (!this.#state.enabled || !this.#host.getInstance()?.player.isDynamic()) return
      this.#change({ enabled: false, userDisengaged: true })
    },
    setEnabled: (update: Update<boolean>): void => {
      this.#change({ enabled: applyUpdate(update, this.#state.enabled) })
    },
    /** A step, given as a function, also moves where the return to live leads. */
    setTargetLatency: (update: Update<number>): void => {
      const { targetLatency, wantedLatency } = this.#state
      this.#change({
        targetLatency: applyUpdate(update, targetLatency),
        wantedLatency: wantedLatency && applyUpdate(update, wantedLatency),
      })
    },
    subscribeToTrackerSeeks: (listener: (event: TrackerSeekEvent) => void): Remover => {
      this.#seekListeners.add(listener)
      return () => void this.#seekListeners.delete(listener)
    },
  }

  #leaveSyncedDelay(): void {
    const { targetLatency, wantedLatency = targetLatency } = this.#state
    if (targetLatency - wantedLatency <= MAX_SYNCED_DELAY_SECONDS) return
    this.#change({ targetLatency: wantedLatency, wantedLatency: undefined })
  }

  #change(change: Partial<LatencyState>): void {
    const wasEnabled = this.#state.enabled
    const state = { ...this.#state, ...change }
    this.#state = state.enabled ? { ...state, userDisengaged: false } : state
    if (!state.enabled || !state.targetLatency) this.#releaseRate()
    else if (!wasEnabled) this.#takeOverRate()
    this.#host.onStateChange(this.#state)
  }

  /** A speed that the user had chosen before is no reason to end the tracking again. */
  #takeOverRate(): void {
    const player = this.#host.getInstance()?.player
    if (player?.isDynamic()) this.#ownRate = player.getPlaybackRate()
  }

  /**
   * Ends the tracker's own speed; one that the user has chosen meanwhile stays. After a wait for data, the package may
   * bring the old speed back, so it isn't forgotten before the video is seen to play at another.
   */
  #releaseRate(): void {
    const video = this.#host.getInstance()?.video
    if (!video?.playbackRate) return
    if (video.playbackRate === this.#ownRate) video.playbackRate = 1
    else this.#ownRate = undefined
  }

  #noticeSleep(): void {
    const now = Date.now()
    const hasSlept = now - this.#lastTickTs > SLEEP_MS
    this.#lastTickTs = now
    const isPaused = this.#host.getInstance()?.video.paused
    if (hasSlept && !isPaused) this.#rejoinsUntilTs = now + REJOINING_MS
  }

  #steer(): void {
    const { enabled, targetLatency } = this.#state
    if (!enabled || !targetLatency) {
      this.#releaseRate()
      return
    }
    const instance = this.#getRunningInstance()
    if (!instance) return
    const { video } = instance
    // A seek that has begun may be the user's, whose event is still to come.
    if (video.paused || video.seeking) return
    if (![...NORMAL_RATES, this.#ownRate].includes(video.playbackRate)) {
      // The user has chosen a speed in the overlay's menu.
      this.actions.disengage()
      return
    }

    const latency = this.actions.getLiveLatency()
    if (latency === undefined || !Number.isFinite(latency)) return

    const latencyDiff = latency - targetLatency
    const settings = this.#host.getSettings()
    const isRejoining = Date.now() < this.#rejoinsUntilTs
    const seekThreshold = isRejoining ? REJOINING_SEEK_THRESHOLD_SECONDS : settings.seekThreshold
    if (Math.abs(latencyDiff) <= seekThreshold || !settings.seekToCatchUp) {
      this.#ownRate = getCatchUpRate(latencyDiff, settings)
      // Set through the package, which hears of a change to the element a moment late. If the buffer ran out before,
      // it would bring the old speed back after the wait.
      if (video.playbackRate !== this.#ownRate) instance.player.trickPlay(this.#ownRate, false)
      return
    }

    const result = this.#seekToTarget(settings.actual)
    if (result?.seeked) {
      this.#rejoinsUntilTs = 0
      this.#announce({ seeked: true, latencyDiff })
    } else if (result?.reason === 'out-of-range') {
      // The speed of an earlier target could lead ever further away from this one.
      this.#releaseRate()
      const { seeked, seekRange } = result
      const { playbackRate } = video
      this.#announce({ seeked, latencyDiff, latency, targetLatency, playbackRate, seekRange })
    }
  }

  #seekToTarget(actual: boolean): LatencySeekResult | undefined {
    const instance = this.#host.getInstance()
    if (!instance) return undefined
    const { seekLeadSeconds } = this.#host.getSettings()
    const { targetLatency } = this.#state
    const result = seekOpenPlayerToLatencyTarget(instance, targetLatency, actual, seekLeadSeconds)
    this.#ownSeek = { ts: Date.now(), position: instance.video.currentTime }
    return result
  }

  #announce(event: TrackerSeekEvent): void {
    for (const listener of this.#seekListeners) {
      try {
        listener(event)
      } catch (error) {
        console.warn('[latency] A listener to seeks failed', error)
      }
    }
  }

  #watchForSeeks(instance: PlayerHandle | null): void {
    if (instance?.player === this.#watched?.player) return
    this.#watched?.stop()
    this.#watched = instance
      ? { player: instance.player, stop: onJump(instance, (seconds) => this.#onJump(seconds)) }
      : undefined
  }

  #onJump(seconds: number): void {
    const instance = this.#getRunningInstance()
    if (!this.#state.enabled || !instance) return
    if (this.#isOwnSeek(instance.video.currentTime)) this.#ownSeek = undefined
    else if (Math.abs(seconds) >= USER_SEEK_SECONDS) this.actions.disengage()
  }

  /** A busy page hears of a seek late, and then knows its own by where it went. */
  #isOwnSeek(position: number): boolean {
    const own = this.#ownSeek
    if (!own) return false
    const isRecent = Date.now() - own.ts < OWN_SEEK_WINDOW_MS
    return isRecent || Math.abs(position - own.position) < USER_SEEK_SECONDS
  }

  /** The player, while it has a live stream and isn't waiting for data. */
  #getRunningInstance(): PlayerHandle | undefined {
    const instance = this.#host.getInstance()
    return instance?.player.isDynamic() && !instance.player.isBuffering() ? instance : undefined
  }
}

function getCatchUpRate(latencyDiff: number, settings: LatencySettings) {
  const { precision, seekThreshold, flatRateStep } = settings
  const distance = Math.abs(latencyDiff)
  if (distance <= precision) return 1
  const beyondThreshold = Math.max(0, distance - seekThreshold)
  const step = distance < 0.5 ? 0.1 : Math.min(0.5, 0.2 + beyondThreshold * 0.02)
  return 1 + Math.sign(latencyDiff) * (flatRateStep ?? step)
}

function applyUpdate<Value extends number | boolean>(update: Update<Value>, value: Value): Value {
  return typeof update === 'function' ? update(value) : update
}
