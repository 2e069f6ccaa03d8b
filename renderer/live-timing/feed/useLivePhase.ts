import { useState } from 'react'
import type { FeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'

/** While "waiting", the state is of another feed or newer than the picture: it must not be shown. */
export type LivePhase = 'waiting' | 'playing' | 'reconnecting' | 'failed'

export function useLivePhase(status: FeedStatus | undefined): LivePhase {
  const [previous, setPrevious] = useState<LivePhase>('waiting')
  const phase = nextPhase(previous, status)
  if (phase !== previous) setPrevious(phase)
  return phase
}

function nextPhase(previous: LivePhase, status: FeedStatus | undefined): LivePhase {
  if (status?.mode !== 'live') return 'waiting'
  if (status.error) return 'failed'
  if (status.connected) return status.buffering ? 'waiting' : 'playing'
  // What was received before the cut is still played to its end.
  return previous === 'playing' || previous === 'reconnecting' ? 'reconnecting' : 'waiting'
}
