import { LatencyController, type LatencyState } from '../../latency/LatencyController.ts'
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

  /** A new target also ends a suspension. */
  setTargetLatency(seconds: number): void {
    this.#actions.setTargetLatency(seconds)
    this.#actions.setEnabled(true)
  }

  seekToTarget(): void {
    this.#actions.returnToLive()
  }

  suspend(): void {
    this.#actions.disengage()
  }

  /** Stays suspended if getting back to the target would take a seek. */
  resumeIfNear(): void {
    const latency = this.#actions.getLiveLatency() ?? Number.NaN
    if (Math.abs(latency - this.getTargetLatency()) <= SEEK_THRESHOLD_SECONDS) {
      this.#actions.setEnabled(true)
    }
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
    // The package sets the rate to 0 while it waits for data.
    if (video.playbackRate === 1 || video.playbackRate === 0) return LowLatencyMode.IDLE
    return video.playbackRate > 1 ? LowLatencyMode.CATCHING_UP : LowLatencyMode.FALLING_BACK
  }
}
