import { setImmediate } from 'node:timers/promises'
import { SEEKABLE_LEAD_MS } from '../../../shared/liveTiming/clock.ts'
import { type LiveTimingPatch, mergeSortPatches } from '../../../shared/liveTiming/patches.ts'
import type {
  ExtrapolatedClock,
  LiveTimingTopic,
  SessionStatus,
} from '../../../shared/liveTiming/state.ts'
import {
  buildTimelineProgressively,
  type PatchTimeline,
} from '../../../shared/liveTiming/timeline.ts'

const TARGET_KEYFRAMES = 200
const PROGRESS_STEP = 0.01

/** Each topic's patches, in the order of the topic list. */
export type ArchivePatches = ReadonlyMap<LiveTimingTopic, readonly LiveTimingPatch[]>

/** A recorded session, ready to be played from anywhere. */
export interface Recording {
  readonly timeline: PatchTimeline
  readonly sessionStartTs: number
  readonly minTs: number
  /** The last change of the session's status. */
  readonly maxTs: number
  /** The last patch. */
  readonly endTs: number
  /** In time order. */
  readonly wallClockStarts: readonly WallClockStart[]
  /** For as long as the playhead has passed none of `wallClockStarts`. */
  readonly fallbackStartTime: number
}

/** The session clock's word, at feed time `ts`, on the wall-clock time of feed time 0. */
export interface WallClockStart {
  readonly ts: number
  readonly startTime: number
}

/** Gives the event loop back after every keyframe, so that commands and other feeds go on. */
export async function prepareRecording(
  archive: ArchivePatches,
  onProgress: (fraction: number) => void,
  signal: AbortSignal,
): Promise<Recording | 'no-data' | 'partial-data'> {
  const statuses = archive.get('SessionStatus') ?? []
  const started = statuses.find(({ data }) => (data as SessionStatus | null)?.Status === 'Started')
  if (!started) return 'no-data'

  const clockPatches = archive.get('ExtrapolatedClock') ?? []
  const wallClockStarts = readWallClockStarts(clockPatches)
  // A file opens with whatever the clock last said, however long ago that was.
  const firstFresh = wallClockStarts.find(({ ts }) => ts !== clockPatches[0]?.ts)
  if (!firstFresh) return 'partial-data'

  const lists = [...archive.values()]
  const maxTs = (statuses.at(-1) ?? started).ts
  const lastTimes = lists.flatMap((list) => (list.length > 1 ? (list.at(-1)?.ts ?? []) : []))
  const timeline = await buildTimelineProgressively(
    mergeSortPatches(lists),
    { targetKeyframes: TARGET_KEYFRAMES },
    { onProgress: inSteps(onProgress), yieldTo: () => setImmediate(undefined, { signal }) },
  )
  return {
    timeline,
    sessionStartTs: started.ts,
    minTs: started.ts - SEEKABLE_LEAD_MS,
    maxTs,
    endTs: Math.max(maxTs, ...lastTimes),
    wallClockStarts,
    fallbackStartTime: firstFresh.startTime,
  }
}

function readWallClockStarts(clockPatches: readonly LiveTimingPatch[]): WallClockStart[] {
  return clockPatches
    .map(({ ts, data }) => {
      const utc = (data as ExtrapolatedClock | null)?.Utc ?? ''
      return { ts, startTime: Date.parse(utc) - ts }
    })
    .filter(({ startTime }) => Number.isFinite(startTime))
    .sort((a, b) => a.ts - b.ts)
}

function inSteps(report: (fraction: number) => void): (fraction: number) => void {
  let reported = -Infinity
  return (fraction) => {
    if (fraction < 1 && fraction - reported < PROGRESS_STEP) return
    reported = fraction
    report(fraction)
  }
}
