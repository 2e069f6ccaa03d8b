import { SESSION_START_SECONDS } from './airing.ts'
import { SEGMENT_SECONDS } from './loop.ts'

/** A cue for each second, with the whole of the clock whose seconds the picture shows. */
export function writeSubtitleSegment(segment: number): string {
  const cues = Array.from({ length: SEGMENT_SECONDS }, (_, index) => {
    const second = segment * SEGMENT_SECONDS + index
    const sinceStart = second - SESSION_START_SECONDS
    const words =
      sinceStart < 0 ? `Starts in ${clock(-sinceStart)}` : `Session time ${clock(sinceStart)}`
    return `${clock(second)}.000 --> ${clock(second + 1)}.000\n${words}\n`
  })
  return ['WEBVTT\nX-TIMESTAMP-MAP=MPEGTS:0,LOCAL:00:00:00.000\n', ...cues].join('\n')
}

function clock(seconds: number): string {
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((part) => String(Math.floor(part)).padStart(2, '0'))
    .join(':')
}
