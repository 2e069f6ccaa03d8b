import { type EngineError, isRetryableStreamingError } from './engineErrors.ts'
import { onEngineEvent } from './engineEvents.ts'
import { shaka } from './shaka.ts'

const MAX_RETRY_DELAY_SECONDS = 30

/** Keeps a player streaming through failures that may pass, for as long as it takes. */
export function recoverStreaming(player: shaka.Player): void {
  let retryCount = 0
  onEngineEvent(player, 'segmentappended', () => {
    retryCount = 0
  })

  player.configure('streaming.failureCallback', (error: EngineError) => {
    if (!isRetryableStreamingError(error, player.isDynamic())) return
    retryCount += 1
    const delaySeconds = Math.min(MAX_RETRY_DELAY_SECONDS, 2 ** (retryCount - 1))
    console.warn(
      `[player] Streaming failed (${error.code}), retry ${retryCount} in ${delaySeconds}s`,
    )
    discardPrefetchedSegments(player)
    player.retryStreaming(delaySeconds)
  })
}

/**
 * The engine keeps a prefetched init segment whose fetch a seek or a change of quality has aborted,
 * and waits for it for ever: the picture stands, without an error.
 */
export function refetchAbortedInitSegments(player: shaka.Player): void {
  onEngineEvent(player, 'downloadfailed', ({ error, context }) => {
    const isInitSegment =
      context?.type === shaka.net.NetworkingEngine.AdvancedRequestType.INIT_SEGMENT
    if (isInitSegment && error?.code === shaka.util.Error.Code.OPERATION_ABORTED) {
      discardPrefetchedSegments(player)
    }
  })
}

/**
 * A playlist update that ends in the middle of a change of both quality and language finds no active
 * stream, and shrinks an HLS stream's live window to nothing. The engine would then jump to the live
 * edge and discard every older segment, so that the target latency stays out of reach.
 */
export function keepLiveWindow(player: shaka.Player): void {
  let knownSeconds: number | null = null
  function check(): void {
    const seconds = player.getSegmentAvailabilityDuration()
    if (seconds !== 0 || !knownSeconds) {
      knownSeconds = seconds
      return
    }
    console.warn(`[player] Restoring the live window of ${knownSeconds} s`)
    player.getManifest()?.presentationTimeline.setSegmentAvailabilityDuration(knownSeconds)
  }
  onEngineEvent(player, 'canupdatestarttime', check)
  onEngineEvent(player, 'manifestupdated', check)
}

/** Failed fetches are kept like any others, and would only fail again. */
function discardPrefetchedSegments(player: shaka.Player): void {
  const limit = player.getConfiguration().streaming.segmentPrefetchLimit
  if (limit <= 0) return
  player.configure('streaming.segmentPrefetchLimit', 0)
  player.configure('streaming.segmentPrefetchLimit', limit)
}
