/*
 * Sorts offered records into categories, drops those that fit none, and keeps shortened copies in
 * a single list in order of arrival.
 */
import type { LogRecord } from '../../shared/ipc/logging.ts'
import { CLOCK_LOG_PREFIX, isPlaybackHealthLine } from '../../shared/logPrefixes.ts'
import { truncate } from './logRecord.ts'

const RECENT_LOG_CAPS = { problem: 20, playbackHealth: 25, clock: 5 }
const RECENT_LOG_MAX_CHARS = 1500

type Category = keyof typeof RECENT_LOG_CAPS

/** The last records worth showing to support. Each category has its own cap, so none crowds out another. */
export class RecentLogBuffer {
  private readonly entries: { readonly category: Category; readonly record: LogRecord }[] = []

  offer(record: LogRecord): void {
    const category = recentLogCategory(record)
    if (!category) return
    const message = truncate(record.message, RECENT_LOG_MAX_CHARS)
    this.entries.push({ category, record: { ...record, message } })

    // A push exceeds the cap by one at most, so removing the oldest entry of that category is
    // enough: the 21st problem pushes out the first and leaves health and clock lines alone.
    const alike = this.entries.filter((entry) => entry.category === category)
    if (alike.length > RECENT_LOG_CAPS[category]) {
      this.entries.splice(
        this.entries.findIndex((entry) => entry.category === category),
        1,
      )
    }
  }

  /** Oldest first. */
  list(): LogRecord[] {
    return this.entries.map(({ record }) => record)
  }
}

function recentLogCategory({ level, message }: LogRecord): Category | undefined {
  // The text decides before the level, so a clock warning takes a clock place and not a problem's.
  if (isPlaybackHealthLine(message)) return 'playbackHealth'
  if (message.startsWith(CLOCK_LOG_PREFIX)) return 'clock'
  return level === 'WARN' || level === 'ERROR' ? 'problem' : undefined
}
