import { listLength } from '../feedList.ts'
import { encodeGapSeriesKey } from '../gapSeriesKey.ts'
import type { TimingSegment } from '../state.ts'
import type { LineChange } from './lineChange.ts'

/** A car has completed a mini-sector. Sectors and segments count from 1. */
export interface SegmentCrossing {
  readonly lap: number
  readonly sector: number
  readonly segment: number
  readonly record: TimingSegment
}

const LAST_SECTOR = 3
const LAP_JUST_COUNTED_MS = 5000

/** The mini-sector that a change completes. Several at once are a correction, and tell no time. */
export function findSegmentCrossing(line: LineChange): SegmentCrossing | undefined {
  const { change, previousLine, lapNumber } = line
  let crossing: SegmentCrossing | undefined
  let hasReset = false

  for (const sectorIndex in change.Sectors) {
    const segments = change.Sectors[Number(sectorIndex)]?.Segments
    for (const segmentIndex in segments) {
      const record = segments[Number(segmentIndex)]
      if (record?.Status === 0) hasReset = true
      else if (record) {
        if (crossing) return undefined
        const sector = Number(sectorIndex) + 1
        crossing = { lap: lapNumber, sector, segment: Number(segmentIndex) + 1, record }
      }
    }
  }

  if (!crossing) {
    // A new lap clears the others but leaves its first mini-sector unsaid if the status is as before.
    const first = hasReset ? previousLine?.Sectors?.[0]?.Segments?.[0] : undefined
    // A copy, since the fold may still change the state's own record in place.
    return first && { lap: lapNumber, sector: 1, segment: 1, record: { ...first } }
  }

  const { sector, segment } = crossing
  if (sector === 1 && segment === 1) return crossing
  if (previousLine?.Sectors?.[sector - 1]?.Segments?.[segment - 1]?.Status !== 0) return undefined
  if (!belongsToLapBefore(line, crossing)) return crossing
  return { ...crossing, lap: Math.max(1, lapNumber - 1) }
}

/** The lap count can go up just before the lap's last mini-sector is reported. */
function belongsToLapBefore(line: LineChange, { lap, sector, segment }: SegmentCrossing): boolean {
  const { state, patch, racingNumber, previousLine } = line
  if (sector !== LAST_SECTOR) return false
  if (segment !== listLength(previousLine?.Sectors?.[LAST_SECTOR - 1]?.Segments)) return false

  function isRecorded(onLap: number, atSegment: number): boolean {
    const key = encodeGapSeriesKey(Math.max(1, onLap), sector, Math.max(1, atSegment))
    return state.SegmentGapTimeSeries?.[key]?.Drivers?.[racingNumber] !== undefined
  }

  const sinceCountMs = Math.abs(patch.ts - (previousLine?.NumberOfLapsTs ?? 0))
  return (
    (!isRecorded(lap - 1, segment) || sinceCountMs < LAP_JUST_COUNTED_MS) &&
    !isRecorded(lap, segment - 1) &&
    !isRecorded(lap, segment - 2)
  )
}
