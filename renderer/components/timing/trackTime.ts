import type { SessionInfo } from '../../../shared/liveTiming/state.ts'
import { parseGmtOffset } from '../../../shared/liveTiming/timingValues.ts'
import { zeroPad } from '../../../shared/text.ts'

/** Some of the feed's times have no zone; they are in UTC all the same. */
export function withZone(utc: string): string {
  return /(Z|[+-]\d\d:\d\d)$/.test(utc) ? utc : `${utc}Z`
}

/** The track's time zone as `Intl` takes it: "+01:00". */
export function getTrackTimeZone(info: SessionInfo | undefined): string | undefined {
  const minutes = info?.GmtOffset ? Math.round(parseGmtOffset(info.GmtOffset) / 60) : Number.NaN
  if (!(Math.abs(minutes) < 24 * 60)) return undefined
  const size = Math.abs(minutes)
  return `${minutes < 0 ? '-' : '+'}${zeroPad(Math.floor(size / 60))}:${zeroPad(size % 60)}`
}
