import { fetchTopicFile } from '../../../shared/liveTiming/fetchArchive.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'

/** One topic's archive file, for a page. The main process adds the token and the headers on the way. */
export function fetchReplayLiveTimingData(
  sessionPath: string,
  topic: LiveTimingTopic,
  host?: string,
): Promise<string> {
  return fetchTopicFile(sessionPath, topic, {
    domain: host,
    warning: 'Failed to fetch',
    getMirrorBaseURL: async () => (await window.f1rv.config.get()).f1LivetimingProxyBaseURL,
  })
}
