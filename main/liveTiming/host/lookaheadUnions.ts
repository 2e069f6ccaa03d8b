import type { LookaheadRequest } from '../../../shared/liveTiming/engineProtocol.ts'
import { isDeepEqual } from '../../../shared/records.ts'
import { postToEngine } from './engineProcess.ts'

/** By series: the one request that serves all of its windows. */
const unions = new Map<string, LookaheadRequest>()

/**
 * Tells the engine when the windows' requests add up to something else than before. With `force`
 * also when they don't: the engine then starts its slices over, which a new subscription needs.
 */
export function updateLookahead(
  series: string,
  requests: readonly LookaheadRequest[],
  force = false,
): void {
  const request = unite(requests)
  if (!force && isDeepEqual(request, unions.get(series))) return
  if (request) unions.set(series, request)
  else unions.delete(series)
  postToEngine({ type: 'set-lookahead', series, request })
}

/** A new feed starts without a lookahead. */
export function resendLookahead(series: string): void {
  const request = unions.get(series)
  if (request) postToEngine({ type: 'set-lookahead', series, request })
}

function unite(requests: readonly LookaheadRequest[]): LookaheadRequest | undefined {
  const windowMs = Math.max(0, ...requests.map((request) => request.windowMs))
  const topics = [...new Set(requests.flatMap((request) => request.topics))].sort()
  return windowMs > 0 && topics.length > 0 ? { windowMs, topics } : undefined
}
