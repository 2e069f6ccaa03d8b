/*
 * Writes an entry of the standings as fields of the timing topics: place, status, gaps and best
 * lap. Nothing is kept here and the standings aren't changed; the functions build objects to send,
 * and `linesOf` puts them under racing numbers. Changes are shaped for `mergeInto`: what is left
 * out stays as it was, and an item of a list is addressed by its index.
 */
import { MINI_SECTORS_PER_LAP, SECTORS } from '../circuit.ts'
import { QUALIFYING_ENTRIES } from '../plan.ts'
import type { Entry, Gap, Standings } from '../standings.ts'
import { lapTimeText, secondsText } from '../texts.ts'
import type { Fields } from './messages.ts'
import { NO_BEST } from './records.ts'

// How a car's standing is written in the feed.

export const SPEED_POINTS = ['I1', 'I2', 'FL', 'ST'] as const
export type SpeedPoint = (typeof SPEED_POINTS)[number]

/**
 * Each state has a bit of its own, so they add up: a car in the pits gives 64 + 16 = 80, one
 * stopped and retired 64 + 8 + 4 = 76.
 */
const STATUS_BITS = {
  stopped: 4,
  retired: 8,
  inPit: 16,
  pitOut: 32,
  showPosition: 64,
  knockedOut: 128,
  takenChequered: 1024,
}

export const NO_VALUE = { Value: '', Status: 0, ...NO_BEST }

/** `Lines`, with the fields of each of `entries` under its racing number. */
export function linesOf(
  entries: readonly Entry[],
  fieldsOf: (entry: Entry, index: number) => Fields,
): { Lines: Fields } {
  const Lines: Fields = {}
  // Whole-number keys come out in ascending order whatever the order of `entries`, so a line has
  // to state its place itself, from the index.
  for (const [index, entry] of entries.entries())
    Lines[entry.driver.number] = fieldsOf(entry, index)
  return { Lines }
}

export function bySpeedPoint(value: Fields): Fields {
  // The four points share one object; `FeedWriter` separates them when it copies the value, so a
  // later change to one leaves the rest alone.
  return Object.fromEntries(SPEED_POINTS.map((point) => [point, value]))
}

/** A line of `TimingData` before the car has driven. */
export function emptyTimingLine(entry: Entry, index: number): Fields {
  return {
    RacingNumber: entry.driver.number,
    Line: index + 1,
    Position: String(index + 1),
    ShowPosition: true,
    ...statusFields(entry),
    Sectors: SECTORS.map((miniSectors) => ({
      Stopped: false,
      ...NO_VALUE,
      Segments: miniSectors.map(() => ({ Status: 0 })),
    })),
    Speeds: bySpeedPoint(NO_VALUE),
    // The real feed opens like this: a best flag on an empty value.
    LastLapTime: { ...NO_VALUE, PersonalFastest: true },
    BestLapTime: { Value: '' },
  }
}

export function emptyQualifyingFields(): Fields {
  return {
    KnockedOut: false,
    BestLapTimes: QUALIFYING_ENTRIES.map(() => ({})),
    Stats: QUALIFYING_ENTRIES.map(() => ({ TimeDiffToFastest: '', TimeDifftoPositionAhead: '' })),
  }
}

export function statusFields(entry: Entry): Fields {
  const { isStopped, isRetired, inPit, isLeavingPits, isKnockedOut, hasTakenFlag } = entry
  return {
    Retired: isRetired,
    InPit: inPit,
    PitOut: isLeavingPits,
    Stopped: isStopped,
    Status:
      STATUS_BITS.showPosition |
      (isStopped ? STATUS_BITS.stopped : 0) |
      (isRetired ? STATUS_BITS.retired : 0) |
      (inPit ? STATUS_BITS.inPit : 0) |
      (isLeavingPits ? STATUS_BITS.pitOut : 0) |
      (isKnockedOut ? STATUS_BITS.knockedOut : 0) |
      (hasTakenFlag ? STATUS_BITS.takenChequered : 0),
  }
}

/** Each kind of session has fields of its own for the same two gaps. */
export function gapFields(standings: Standings, entry: Entry): Fields {
  const [gap, interval] = gapTexts(standings, entry)
  if (standings.isRace) {
    const IntervalToPositionAhead = { Value: interval, Catching: isCatching(standings, entry) }
    return { GapToLeader: gap, IntervalToPositionAhead }
  }
  if (!standings.part) return { TimeDiffToFastest: gap, TimeDiffToPositionAhead: interval }
  // With no change to send, the car keeps the gaps it had when it was knocked out.
  if (entry.isKnockedOut) return {}
  // The lower-case "to" is the feed's own.
  const stats = { TimeDiffToFastest: gap, TimeDifftoPositionAhead: interval }
  return { Stats: { [standings.part - 1]: stats } }
}

export function gapTexts(standings: Standings, entry: Entry): [gap: string, interval: string] {
  if (standings.isRace && entry === standings.order[0]) {
    return [`LAP ${standings.lap}`, `LAP ${standings.lap}`]
  }
  return [gapText(entry.gap), gapText(entry.interval)]
}

export function bestLapFields({ bestLap }: Entry, part?: number): Fields {
  // Merging removes only what `_deleted` names; without it the old lap number would stay beside
  // the empty value.
  const best = bestLap
    ? { Value: lapTimeText(bestLap.ms), Lap: bestLap.lap }
    : { Value: '', _deleted: ['Lap'] }
  // Parts count from 1 and the list from 0, so part 2 changes item 1.
  return { BestLapTime: best, ...(part && { BestLapTimes: { [part - 1]: best } }) }
}

function gapText(gap: Gap | undefined): string {
  if (!gap) return ''
  return 'laps' in gap ? `${gap.laps}L` : `+${secondsText(gap.ms)}`
}

/** Whether the car has gained on the one ahead over the last third of a lap. */
function isCatching({ order }: Standings, entry: Entry): boolean {
  // The first car has none ahead, so its intervals are NaN, the comparison is false and it catches
  // nobody. The same happens while there are too few passings to look back on.
  const ahead = order[order.indexOf(entry) - 1]
  const intervalAt = (index: number) =>
    (entry.passedMs[index] ?? Number.NaN) - (ahead?.passedMs[index] ?? Number.NaN)
  const latest = entry.passedMs.length - 1
  // The interval must shrink by more than 100 ms: from 1500 to 1350 counts, to 1420 doesn't.
  return (
    !entry.isStopped && intervalAt(latest) < intervalAt(latest - MINI_SECTORS_PER_LAP / 3) - 100
  )
}
