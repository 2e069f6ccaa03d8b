/*
 * Writes one WebVTT segment whose cues count down to the session and then through it, a second at
 * a time, shifted by the feed's offset so that they change with its picture.
 */
import { SESSION_START_SECONDS } from './airing.ts'
import { SEGMENT_SECONDS } from './loop.ts'

/** A cue for each second, with the whole of the clock whose seconds the picture shows. */
export function writeSubtitleSegment(segment: number, offsetSeconds: number): string {
  const from = segment * SEGMENT_SECONDS
  const to = from + SEGMENT_SECONDS
  const cues: string[] = []
  for (let second = Math.floor(from + offsetSeconds); second < to + offsetSeconds; second++) {
    const sinceStart = second - SESSION_START_SECONDS
    const words =
      sinceStart < 0 ? `Starts in ${clock(-sinceStart)}` : `Session time ${clock(sinceStart)}`
    // An offset cuts the outer cues at the segment's edges: 1.5 on a segment from 0 to 2 gives 0
    // to 0.5, 0.5 to 1.5 and 1.5 to 2.
    const start = Math.max(from, second - offsetSeconds)
    const end = Math.min(to, second + 1 - offsetSeconds)
    cues.push(`${timestamp(start)} --> ${timestamp(end)}\n${words}\n`)
  }
  return ['WEBVTT\nX-TIMESTAMP-MAP=MPEGTS:0,LOCAL:00:00:00.000\n', ...cues].join('\n')
}

function timestamp(seconds: number): string {
  return clock(seconds) + (seconds % 1).toFixed(3).slice(1)
}

function clock(seconds: number): string {
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
