import { parseReplayPatches } from '../../../shared/liveTiming/archiveFormat.ts'
import type { StartReplayCommand } from '../../../shared/liveTiming/engineProtocol.ts'
import { describeFeedError, type FeedErrorDetail } from '../../../shared/liveTiming/feedErrors.ts'
import { ArchiveStallError, fetchArchive } from '../../../shared/liveTiming/fetchArchive.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { archivedTopics } from '../../../shared/liveTiming/topics.ts'
import { inflateTimeSeries } from '../inflate.ts'
import type { ArchivePatches } from './recording.ts'

export type ReplaySource = Omit<StartReplayCommand, 'type' | 'series'>

/**
 * Downloads and reads all files of a session at once. A file that can't be had only thins the
 * replay; if none can, or if one stalls, that failure comes back. A file that can't be read throws.
 */
export async function downloadArchive(
  { sessionPath, config, domain, authToken }: ReplaySource,
  onProgress: (fraction: number) => void,
  outerSignal: AbortSignal,
): Promise<{ patches: ArchivePatches } | { failure: FeedErrorDetail }> {
  const failures: FeedErrorDetail[] = []
  let settledCount = 0
  const ending = new AbortController()
  const signal = AbortSignal.any([outerSignal, ending.signal])

  async function download(topic: LiveTimingTopic) {
    let text = ''
    try {
      text = await fetchArchive(sessionPath, topic, config, domain, authToken, signal)
    } catch (error) {
      signal.throwIfAborted()
      if (error instanceof ArchiveStallError) throw error
      const failure = describeFeedError(error)
      // A request that got no answer says only "fetch failed"; the reason is in its cause.
      const { message: reason = '' } = describeFeedError((error as Error).cause)
      console.warn('[lt-engine] archive fetch failed', topic, failure.message, reason)
      failures.push(failure)
    }
    signal.throwIfAborted()
    onProgress(++settledCount / archivedTopics.length)
    return [topic, parseReplayPatches(topic, text, inflateTimeSeries)] as const
  }

  onProgress(0)
  try {
    const patches = new Map(await Promise.all(archivedTopics.map(download)))
    const failure = failures.length === archivedTopics.length && failures.at(-1)
    return failure ? { failure } : { patches }
  } catch (error) {
    if (error instanceof ArchiveStallError) return { failure: describeFeedError(error) }
    throw error
  } finally {
    // After a failure the other downloads must not go on reporting progress.
    ending.abort()
  }
}
