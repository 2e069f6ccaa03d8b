import { correctedNow } from '../../../../shared/clockOffset.ts'
import {
  LatencyController,
  type LatencyState,
  NORMAL_RATES,
  type Update,
} from '../../latency/LatencyController.ts'
import type { PlayerHandle } from '../../latency/liveLatency.ts'

export enum LowLatencyMode {
  SUSPENDED = 'suspended',
  IDLE = 'idle',
  CATCHING_UP = 'catching-up',
  FALLING_BACK = 'falling-back',
}

/** Both in seconds. */
export interface LowLatencyOptions {
  readonly targetLatency: number
  /** The playback rate changes once the latency is further than this from the target. */
  readonly precision: number
}

const SEEK_THRESHOLD_SECONDS = 60
/** Playback runs at 1.2 to catch up and at 0.8 to fall back, however far the target is. */
const RATE_STEP = 0.2
/** A stream that took longer than this to load seeks to the target instead of catching up. */
const MAX_STARTING_LAG_SECONDS = 1

/** Holds a live stream at its target latency. It starts suspended, and a time shift suspends it. */
export class LowLatency {
  readonly #instance: PlayerHandle
  readonly #actions: LatencyController['actions']
  readonly #onModeChange: (mode: LowLatencyMode) => void
  #state: LatencyState
  #mode = LowLatencyMode.SUSPENDED

  constructor(
    instance: PlayerHandle,
    { targetLatency, precision }: LowLatencyOptions,
    onModeChange: (mode: LowLatencyMode) => void,
    signal: AbortSignal,
  ) {
    this.#instance = instance
    this.#onModeChange = onModeChange
    this.#state = { enabled: false, userDisengaged: false, targetLatency }
    const controller = new LatencyController(this.#state, {
      getInstance: () => instance,
      getSettings: () => ({
        precision,
        seekThreshold: SEEK_THRESHOLD_SECONDS,
        seekToCatchUp: true,
        actual: true,
        flatRateStep: RATE_STEP,
        seekLeadSeconds: 0,
        syncsBySpeed: true,
      }),
      onStateChange: (state) => {
        this.#state = state
        this.#reportMode()
      },
    })
    this.#actions = controller.actions
    signal.addEventListener('abort', controller.start())

    for (const type of ['playing', 'pause', 'ratechange']) {
      instance.video.addEventListener(type, () => this.#reportMode(), { signal })
    }
    this.#resumeAfterPauses(signal)
  }

  getTargetLatency(): number {
    return this.#state.targetLatency
  }

  getWantedLatency(): number | undefined {
    return this.#actions.getWantedLatency()
  }

  /** A new target also ends a suspension. */
  setTargetLatency(seconds: Update<number>): void {
    this.#actions.setTargetLatency(seconds)
    this.#actions.setEnabled(true)
  }

  /** Takes on the latency of a sync, to which a paused stream seeks. */
  syncToLatency(seconds: number, wantedSeconds?: number): void {
    this.#actions.syncToLatency(seconds, wantedSeconds)
  }

  /** Tells a live stream that is still loading to start at the target instead of at its edge. */
  loadAtTarget(): void {
    const { player } = this.#instance
    if (!player.isDynamic()) return
    player.updateStartTime(new Date(correctedNow() - this.getTargetLatency() * 1000))
  }

  /** Takes over a stream that has just loaded. */
  engage(): void {
    if (this.#getDistance() <= MAX_STARTING_LAG_SECONDS) this.#actions.setEnabled(true)
    else this.seekToTarget()
  }

  seekToTarget(): void {
    this.#actions.returnToLive()
  }

  suspend(): void {
    this.#actions.disengage()
  }

  /** Stays suspended if getting back to the target would take a seek. */
  resumeIfNear(): void {
    if (this.#getDistance() <= SEEK_THRESHOLD_SECONDS) this.#actions.setEnabled(true)
  }

  /** The seconds between the latency and the target; NaN while the latency is unknown. */
  #getDistance(): number {
    return Math.abs((this.#actions.getLiveLatency() ?? Number.NaN) - this.getTargetLatency())
  }

  /** Dragging the seek bar also pauses and plays, and must leave the controller suspended. */
  #resumeAfterPauses(signal: AbortSignal): void {
    const { video } = this.#instance
    let isPlainPause = false
    const setPlainPause = (value: boolean) => () => {
      isPlainPause = value
    }
    video.addEventListener('pause', setPlainPause(true), { signal })
    video.addEventListener('seeking', setPlainPause(false), { signal })
    video.addEventListener('play', () => isPlainPause && this.resumeIfNear(), { signal })
  }

  #reportMode(): void {
    const mode = this.#readMode()
    if (mode === this.#mode) return
    this.#mode = mode
    this.#onModeChange(mode)
  }

  #readMode(): LowLatencyMode {
    const { player, video } = this.#instance
    if (!this.#state.enabled || video.paused || !player.isDynamic()) return LowLatencyMode.SUSPENDED
    if (NORMAL_RATES.includes(video.playbackRate)) return LowLatencyMode.IDLE
    return video.playbackRate > 1 ? LowLatencyMode.CATCHING_UP : LowLatencyMode.FALLING_BACK
  }
}
