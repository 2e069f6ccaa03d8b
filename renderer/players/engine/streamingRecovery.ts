import { getBufferAhead } from './bufferAhead.ts'
import { type EngineError, isMissingSegment, isRetryableStreamingError } from './engineErrors.ts'
import { onEngineEvent } from './engineEvents.ts'
import { shaka } from './shaka.ts'

const MAX_RETRY_DELAY_SECONDS = 30
/** What is missing at first may come in a moment. */
const SKIP_DELAY_MS = 3000
/** The picture stands a moment before the end of its buffer. */
const SKIP_MARGIN_SECONDS = 0.2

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

  // The callback above stays silent while the engine has other qualities to try. This event comes for every attempt.
  const onMissingSegment = createSegmentSkipper(player)
  onEngineEvent(player, 'downloadfailed', ({ error, request }) => {
    if (isMissingSegment(error, request)) onMissingSegment()
  })
}

/**
 * A live stream's server can lose segments for good, if only of the sound. Without this, the picture would
 * stand there until they leave the live window, which takes minutes.
 *
 * Call the returned function whenever the server answers that it lacks a segment.
 */
export function createSegmentSkipper(player: shaka.Player): () => void {
  let isWaiting = false
  let skippedSegments = 0
  let skippedTo: number | undefined

  function skip(video: HTMLMediaElement): void {
    // Before the stream's header has come, the element has no position.
    if (!player.isDynamic() || !video.readyState) return
    const { playTime, maxSegmentDuration } = player.getStats()
    // A video that has yet to start counts as paused, too.
    const isPausedByUser = video.paused && playTime > 0
    if (isPausedByUser) return
    // Where only the sound is missing, the element itself may say that it has enough data.
    const bufferAhead = getBufferAhead(player, video.currentTime)
    if (bufferAhead > SKIP_MARGIN_SECONDS) return
    const nextSegment = video.currentTime + bufferAhead + maxSegmentDuration + SKIP_MARGIN_SECONDS
    const { end } = player.seekRange()
    if (nextSegment >= end) return

    // If nothing has played since the last skip, more is missing. Steps that double overtake a gap that still grows.
    skippedSegments = video.currentTime === skippedTo ? 2 * skippedSegments : 1
    const position = nextSegment + (skippedSegments - 1) * maxSegmentDuration
    video.currentTime = Math.max(nextSegment, Math.min(position, end - maxSegmentDuration))
    skippedTo = video.currentTime
    // The engine says so after its own jumps, and the latency tracker then doesn't take them for the user's.
    player.dispatchEvent(new shaka.util.FakeEvent('gapjumped'))
  }

  return () => {
    const video = player.getMediaElement()
    // Picture and sound often lack the same segment, which is skipped once.
    if (!video || isWaiting) return
    isWaiting = true
    // Until the engine has seen this event, the element can't go beyond the live edge at which it was loaded.
    video.dispatchEvent(new Event('timeupdate'))
    const stop = () => {
      isWaiting = false
      clearTimeout(timer)
      video.removeEventListener('seeking', stop)
    }
    const timer = setTimeout(() => {
      stop()
      skip(video)
    }, SKIP_DELAY_MS)
    // The segment that is missing here may not be needed at the new position.
    video.addEventListener('seeking', stop)
  }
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
 * The engine recomputes an HLS stream's live window from the segments that it knows after each playlist
 * update, and two faults make it too short:
 *
 * - An update that arrives late drops the oldest segments by the clock, but brings no new ones for them. The
 *   next update starts from that shorter window, so a slow network or a busy machine wears it away.
 * - An update that ends in the middle of a change of both quality and language finds no active stream, and
 *   leaves no window at all.
 *
 * Once the window is shorter than the target latency, the engine jumps towards the live edge and stays there.
 * The longest window so far is what the playlists offer, so it is restored after every update.
 */
export function keepLiveWindow(player: shaka.Player): void {
  let longestSeconds = 0
  // The engine logs a warning whenever it is asked for its manifest.
  let timeline: shaka.media.PresentationTimeline | undefined
  function restore(): void {
    const seconds = player.getSegmentAvailabilityDuration()
    if (seconds === null || player.getManifestType() !== 'HLS') return
    longestSeconds = Math.max(longestSeconds, seconds)
    if (seconds === longestSeconds) return
    timeline ??= player.getManifest()?.presentationTimeline
    timeline?.setSegmentAvailabilityDuration(longestSeconds)
  }
  onEngineEvent(player, 'canupdatestarttime', restore)
  onEngineEvent(player, 'manifestupdated', restore)
}

/** Failed fetches are kept like any others, and would only fail again. */
function discardPrefetchedSegments(player: shaka.Player): void {
  const limit = player.getConfiguration().streaming.segmentPrefetchLimit
  if (limit <= 0) return
  player.configure('streaming.segmentPrefetchLimit', 0)
  player.configure('streaming.segmentPrefetchLimit', limit)
}
