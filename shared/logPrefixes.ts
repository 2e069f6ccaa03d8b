// Log lines that begin with one of these are kept apart among the recent records.

export const CLOCK_LOG_PREFIX = '[clock]'

/** Such lines of a page reach the main log even while page consoles aren't logged. */
export const PLAYBACK_HEALTH_LOG_PREFIX = '[playback-health]'

export function isPlaybackHealthLine(text: string): boolean {
  return text.startsWith(PLAYBACK_HEALTH_LOG_PREFIX)
}
