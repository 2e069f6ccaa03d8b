import { isShownTime } from './timingStatus.ts'

/** A time or a gap as the feed wrote it, or a dash where it says nothing worth showing. */
export function LapTimeText({ value }: { value?: string }) {
  return isShownTime(value) ? value : '—'
}
