import {
  type ArchiveAccess,
  fetchArchiveFile,
  fetchTopicFile,
} from '../../../shared/liveTiming/fetchArchive.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'

/** A page sends no token and no headers of its own: the main process adds them on the way. */
const PAGE_ACCESS: ArchiveAccess = {
  warning: 'Failed to fetch',
  getMirrorBaseURL: async () => (await window.f1rv.config.get()).f1LivetimingProxyBaseURL,
}

/** One topic's archive file. */
export function fetchReplayLiveTimingData(
  sessionPath: string,
  topic: LiveTimingTopic,
  host?: string,
): Promise<string> {
  return fetchTopicFile(sessionPath, topic, { ...PAGE_ACCESS, domain: host })
}

export function fetchRadioClip(sessionPath: string, clipPath: string, signal: AbortSignal) {
  return fetchArchiveFile(sessionPath, clipPath, { ...PAGE_ACCESS, signal }, (file) => file.blob())
}
