import { useEffect, useEffectEvent, useState } from 'react'
import type { Position } from '../../../shared/liveTiming/state.ts'
import { PositionTrail } from './PositionTrail.ts'
import type { F1LiveTiming } from './useF1LiveTiming.ts'

/** Collects the topic `Position`, with what the lookahead knows of it. The trail keeps its identity. */
export function usePositionTrail({ state, lookahead }: F1LiveTiming): PositionTrail {
  const [trail] = useState(() => new PositionTrail())
  const ahead = lookahead.patches.filter(({ topic }) => topic === 'Position')

  const collect = useEffectEvent(() => {
    const batches = [state.Position, ...ahead.map(({ data }) => data as Position)]
    trail.push(batches.flatMap((batch) => batch?.Position ?? []))
  })
  const newestAhead = ahead.at(-1)
  useEffect(() => collect(), [state.Position, newestAhead])
  return trail
}
