import { useEffect, useState } from 'react'
import type { EnginePortEvent } from '../../../shared/ipc/ltEngine.ts'
import {
  F1_SERIES,
  type FeedStatus,
  type LoadProgress,
} from '../../../shared/liveTiming/engineProtocol.ts'
import { nextLtSubscriptionId } from './useLtEngine.ts'

/**
 * - "idle": no feed has been started.
 * - "loading": a replay is loading.
 * - "waiting": a live feed is connecting or catching up, and has shown nothing of its session yet.
 * - "resuming": the same after a cut; readers still have what was last shown.
 */
export type TimingPhase = 'idle' | 'loading' | 'waiting' | 'playing' | 'resuming' | 'failed'

interface FeedReport {
  readonly status?: FeedStatus
  readonly progress?: LoadProgress
  readonly delayMs?: number
  readonly hasClock: boolean
}

/** The host hands out a clock exactly as long as it hands out a state. */
export function getTimingPhase(status: FeedStatus | undefined, hasClock: boolean): TimingPhase {
  if (!status?.mode) return 'idle'
  if (status.error) return 'failed'
  if (status.mode === 'replay') return status.connected ? 'playing' : 'loading'
  if (status.connected && !status.buffering) return 'playing'
  return hasClock ? 'resuming' : 'waiting'
}

/**
 * Where the F1 feed stands, with either value of `experimentalLiveTimingEngine`. A widget outside
 * `TimingPanel` hides its timing while `isWithheld`. It doesn't render again as the feed plays.
 */
export function useTimingPhase() {
  const [report, setReport] = useState<FeedReport>({ hasClock: false })

  useEffect(() => {
    const { ltEngine } = window.f1rv
    const id = nextLtSubscriptionId()
    let latest: FeedReport = { hasClock: false }
    ltEngine.connect()
    const stopListening = ltEngine.on(id, (event) => {
      const next = reduce(latest, event)
      if (next !== latest) setReport(next)
      latest = next
    })
    ltEngine.subscribe(id, F1_SERIES, [])
    return () => {
      ltEngine.unsubscribe(id)
      stopListening()
    }
  }, [])

  const { hasClock, ...details } = report
  const phase = getTimingPhase(report.status, hasClock)
  const isWithheld = phase === 'loading' || phase === 'waiting' || phase === 'failed'
  return { phase, isWithheld, ...details }
}

function reduce(report: FeedReport, event: EnginePortEvent): FeedReport {
  switch (event.type) {
    case 'status':
      return { ...report, status: event.status, progress: undefined }
    case 'load-progress':
      return { ...report, progress: { phase: event.phase, fraction: event.fraction } }
    case 'delay':
      return { ...report, delayMs: event.delayMs }
    case 'clock': {
      const hasClock = event.clock !== undefined
      return hasClock === report.hasClock ? report : { ...report, hasClock }
    }
    default:
      return report
  }
}
