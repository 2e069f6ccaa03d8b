import { correctedNow } from '../../../shared/clockOffset.ts'
import type { Config } from '../../../shared/config/config.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import type { SyncLeader } from '../sync/usePlayerSync.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'

/** What the page knows beyond its engine, read anew at each use. */
export interface ClassicSyncInputs {
  readonly config: Pick<Config, 'experimentalLiveSyncEnabled' | 'liveSyncWithActualLatency'>
  /** The seconds by which recent segments' latencies exceeded the engine's own figure, on average. */
  readonly liveLatencyDiff: number
  /** The wall-clock time of position 0. */
  readonly timelineStart?: Date
}

/** The Classic engine as the sync, the commands and the latency dialog see a player. */
export function toSteerablePlayer(
  engine: SdkPlayer,
  getInputs: () => ClassicSyncInputs,
): SteerablePlayer {
  return {
    isLive: () => engine.isLive(),
    getPosition: () => engine.getCurrentTime('relative'),
    seek: (position) => engine.seek(position),
    isPaused: () => engine.isPaused(),
    pause: () => engine.pause(),
    play: () => engine.play(),
    onPlaybackChange: (listener) =>
      engine.listen(() => ({ onPlaying: listener, onPaused: listener, onSeeked: listener })),
    setVolume: (percent) => engine.setVolume(percent),
    isMuted: () => engine.isMuted(),
    setMuted: (isMuted) => engine.setMuted(isMuted),
    getLatency: () => engine.getLatency(),
    getComparedLatency: () => getComparedLatency(engine, getInputs()),
    getTargetLatency: () => engine.lowLatency?.getTargetLatency(),
    setTargetLatency: (seconds) => engine.lowLatency?.setTargetLatency(seconds),
    followLatency(seconds, wantedSeconds) {
      const { config, liveLatencyDiff } = getInputs()
      const correction = config.liveSyncWithActualLatency
        ? (engine.getLatency() ?? 0) - (getActualLatency(engine) ?? 0)
        : -liveLatencyDiff
      console.info(`[sync] Taking on a latency of ${seconds} s, corrected by ${correction} s`)
      engine.lowLatency?.syncToLatency(
        seconds + correction,
        wantedSeconds && wantedSeconds + correction,
      )
    },
    jumpToLive: () => engine.timeShift(0),
  }
}

/** The seconds by which the picture is behind real time, while that is known. */
export function getActualLatency(engine: SdkPlayer): number | undefined {
  const latency = correctedNow() / 1000 - engine.getCurrentTime('absolute')
  return engine.isLive() && Number.isFinite(latency) ? latency : undefined
}

export function getRealLatency(engine: SdkPlayer, { liveLatencyDiff }: ClassicSyncInputs) {
  const latency = engine.getLatency()
  return latency === undefined ? undefined : latency + liveLatencyDiff
}

/** The latency that is held against the target. */
export function getComparedLatency(engine: SdkPlayer, inputs: ClassicSyncInputs) {
  const { liveSyncWithActualLatency } = inputs.config
  return liveSyncWithActualLatency ? getRealLatency(engine, inputs) : engine.getLatency()
}

/** The latency that the page tells others. */
export function getLiveLatency(engine: SdkPlayer, inputs: ClassicSyncInputs): number | undefined {
  const { experimentalLiveSyncEnabled } = inputs.config
  return experimentalLiveSyncEnabled ? getActualLatency(engine) : getRealLatency(engine, inputs)
}

export function leadsByLatency(engine: SdkPlayer, { config }: ClassicSyncInputs): boolean {
  return engine.isLive() && config.experimentalLiveSyncEnabled
}

/** Makes the other players go where this one is, and pause or play as it does. */
export function leadSync(engine: SdkPlayer, leader: SyncLeader, inputs: ClassicSyncInputs): void {
  const report = { ts: Date.now(), startTimestamp: inputs.timelineStart, paused: engine.isPaused() }
  if (!leadsByLatency(engine, inputs)) {
    leader.sync({ ...report, currentTime: engine.getCurrentTime('relative') })
    return
  }
  const latency = getLiveLatency(engine, inputs)
  const currentTime = engine.getCurrentTime('absolute')
  const wantedLatency = engine.lowLatency?.getWantedLatency()
  if (latency === undefined) console.warn('[sync] Skipping live sync, the live latency is unknown')
  else leader.liveSync({ ...report, currentTime, isLive: true, wantedLatency }, latency)
}
