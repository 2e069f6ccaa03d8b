import { formatLapTime } from '../liveTiming/timingValues.ts'
import { countOf } from '../text.ts'

/** "1:23.456" for a lap, and "05.123" for less than a minute. */
export function formatFIAWECTime(milliseconds: number): string {
  return formatLapTime(Math.floor(milliseconds) / 1000).replace(/^0:/, '')
}

/** "+1:01.234", "+5.123" or "+3 LAPS"; a dash where there is no gap. */
export function formatFIAWECGap(milliseconds?: number | null, laps?: number | null): string {
  if (laps && laps > 0) return `+${countOf(laps, 'LAP', 'LAPS')}`
  if (!milliseconds || milliseconds < 0) return '—'
  return `+${formatLapTime(milliseconds / 1000).replace(/^0:0?/, '')}`
}
