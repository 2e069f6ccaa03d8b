import { startTransition, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { sleep } from '../../../../shared/deadline.ts'
import type { SeriesClock } from '../../../../shared/liveTiming/clock.ts'
import { getCurrentTs } from '../../../../shared/liveTiming/clock.ts'
import { F1_SERIES } from '../../../../shared/liveTiming/engineProtocol.ts'
import { clampTraceRefreshMs, LAPS_POLL_MS } from '../../../../shared/liveTiming/traceRefresh.ts'
import type { Remover } from '../../../../shared/remover.ts'
import type { LapAxis } from '../../../../shared/telemetry/lapAxis.ts'
import type { LapTrace } from '../../../../shared/telemetry/lapTrace.ts'
import { buildLapTraceFromSamples } from '../../../../shared/telemetry/lapTrace.ts'
import type { LapsResult, TelemetryQuery } from '../../../../shared/telemetry/queries.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { createLapTraceCache, lapTraceKey } from './lapTraceCache.ts'

/** What a window knows of the engine's laps, and how it gets their traces. */
export interface LapTelemetry extends TraceLoader {
  readonly laps?: LapsResult
  /** Whether the last query for the laps was answered; absent before the first answer. */
  readonly available?: boolean
  /** Grows when every trace loaded so far may be wrong. */
  readonly generation: number
  /** Grows with every seek. */
  readonly seekEpoch: number
  /** The milliseconds between two fetches of a running lap; `undefined` while the clock stands. */
  readonly traceRefreshDelay: () => number | undefined
}

/** These functions change with the generation. */
interface TraceLoader {
  /** `refresh` is for the lap in progress, and bypasses the cache. */
  readonly requestLapTrace: (
    driverNumber: string,
    lap: number,
    refresh?: boolean,
  ) => Promise<LapTrace | undefined>
  readonly cachedLapTrace: (driverNumber: string, lap: number) => LapTrace | undefined
}

type State = Pick<LapTelemetry, 'laps' | 'available' | 'generation' | 'seekEpoch'> & {
  readonly source: string
}
type ReadClock = () => SeriesClock | undefined

const CATCHING_UP_POLL_MS = 500
const CLOCK_CHECK_MS = 1000
const JUMP_TOLERANCE_MS = { standing: 250, running: 2000 }

/** Everything starts anew when `sessionKey` changes, since a car's lap 12 is then another lap. */
export function useLapTelemetry(
  clock: SeriesClock | undefined,
  sessionKey: string | undefined,
  series: string = F1_SERIES,
): LapTelemetry {
  const refreshMs = useConfig().config.liveTimingTelemetryTraceRefreshMs
  const latestClock = useRef(clock)
  latestClock.current = clock
  const readClock = useCallback(() => latestClock.current, [])

  const source = `${series}|${sessionKey}`
  const [state, setState] = useState<State>({ source, generation: 0, seekEpoch: 0 })
  const { laps, available, generation, seekEpoch } = state
  if (state.source !== source) {
    setState({ source, generation: generation + 1, seekEpoch: seekEpoch + 1 })
  }

  useEffect(() => {
    return pollLaps(series, readClock, (answer, wasRebuilt) =>
      // As a transition, the first render of the pickers is cut into short tasks.
      startTransition(() =>
        setState((old) =>
          old.seekEpoch === seekEpoch
            ? {
                ...old,
                laps: answer ?? old.laps,
                available: !!answer,
                generation: old.generation + (wasRebuilt ? 1 : 0),
              }
            : old,
        ),
      ),
    )
  }, [series, seekEpoch, readClock])

  useEffect(() => {
    return watchForSeeks(readClock, (direction) =>
      setState((old) => ({
        ...old,
        seekEpoch: old.seekEpoch + 1,
        generation: old.generation + (direction === 'backward' ? 1 : 0),
      })),
    )
  }, [readClock])

  const loader = useMemo(
    () => createTraceLoader(series, readClock),
    [series, readClock, generation],
  )
  const traceRefreshDelay = useCallback(() => {
    const { paused = true, speed = 1 } = readClock() ?? {}
    if (paused) return undefined
    return clampTraceRefreshMs(clampTraceRefreshMs(refreshMs) / (speed > 0 ? speed : 1))
  }, [refreshMs, readClock])

  return useMemo(
    () => ({ ...loader, laps, available, generation, seekEpoch, traceRefreshDelay }),
    [loader, laps, available, generation, seekEpoch, traceRefreshDelay],
  )
}

/** `wasRebuilt` tells that the engine has started its store anew since the answer before. */
function pollLaps(
  series: string,
  readClock: ReadClock,
  onAnswer: (laps: LapsResult | undefined, wasRebuilt: boolean) => void,
): Remover {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isStopped = false
  let ingestedTs = -Infinity

  async function poll(): Promise<void> {
    const clock = readClock()
    if (!clock) return pollIn(CLOCK_CHECK_MS)
    const laps = await askEngine(series, clock, { kind: 'laps' })
    if (isStopped) return
    onAnswer(laps, laps !== undefined && laps.ingestedTs < ingestedTs)
    ingestedTs = laps?.ingestedTs ?? ingestedTs
    pollIn(laps?.catchingUp ? CATCHING_UP_POLL_MS : LAPS_POLL_MS)
  }

  function pollIn(delayMs: number): void {
    timer = setTimeout(() => void poll(), delayMs)
  }

  void poll()
  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}

function watchForSeeks(readClock: ReadClock, onSeek: (direction: 'backward' | 'forward') => void) {
  let previous: { ts: number; at: number } | undefined
  const timer = setInterval(() => {
    const clock = readClock()
    if (!clock) return
    const now = { ts: getCurrentTs(clock), at: Date.now() }
    const rate = clock.paused ? 0 : clock.speed
    const jump = previous
      ? classifyClockJump(previous.ts, now.ts, now.at - previous.at, rate)
      : 'none'
    previous = now
    if (jump !== 'none') onSeek(jump)
  }, CLOCK_CHECK_MS)
  return () => clearInterval(timer)
}

function classifyClockJump(previousTs: number, ts: number, elapsedMs: number, rate: number) {
  const jumpMs = ts - (previousTs + elapsedMs * rate)
  if (Math.abs(jumpMs) < JUMP_TOLERANCE_MS[rate === 0 ? 'standing' : 'running']) return 'none'
  return jumpMs < 0 ? 'backward' : 'forward'
}

function createTraceLoader(series: string, readClock: ReadClock): TraceLoader {
  const cache = createLapTraceCache()
  // A running lap keeps to the distance source that it has settled on, or else its trace would flicker.
  const heldSources = new Map<string, LapAxis>()

  async function fetchTrace(driverNumber: string, lap: number, heldSource?: LapAxis) {
    const clock = readClock()
    const answer = clock && (await askEngine(series, clock, { kind: 'trace', driverNumber, lap }))
    if (!answer?.found || !answer.bounds) return undefined
    // The answers for a whole set of laps can arrive in one task, so each trace is built in its own.
    await sleep()
    const { bounds, expectedLapLength, partial, trackLapMetres } = answer
    return buildLapTraceFromSamples(
      driverNumber,
      bounds,
      answer,
      expectedLapLength,
      heldSource,
      partial,
      trackLapMetres,
    )
  }

  return {
    cachedLapTrace: (driverNumber, lap) => cache.get(lapTraceKey(driverNumber, lap)),
    async requestLapTrace(driverNumber, lap, refresh = false) {
      const key = lapTraceKey(driverNumber, lap)
      if (!refresh) return cache.load(key, () => fetchTrace(driverNumber, lap))
      const trace = await fetchTrace(driverNumber, lap, heldSources.get(key))
      if (trace?.distanceSettled) heldSources.set(key, trace.distanceSource)
      return trace
    },
  }
}

/** A failed query counts as no answer. */
async function askEngine<Query extends TelemetryQuery>(
  series: string,
  clock: SeriesClock,
  query: Query,
) {
  try {
    return await window.f1rv.ltEngine.telemetry(series, getCurrentTs(clock), query)
  } catch (error) {
    console.warn(`[telemetry] the engine didn't answer a ${query.kind} query:`, error)
    return undefined
  }
}
