import { type EngineEvents, onEngineEvent } from '../../engine/engineEvents.ts'
import type { PlayerHandle } from '../../latency/liveLatency.ts'

/** A stream without any date maps its position 0 to 1970. */
const EARLIEST_DATED_TS = Date.UTC(2000, 0)
/** The playhead's date has whole milliseconds, so the start computed from it wavers a little. */
const START_TOLERANCE_MS = 10
const MAX_REMEMBERED_SEGMENTS = 500

/** The wall-clock time of the playhead in seconds since 1970, or `undefined` if the stream has none. */
export function getAbsolutePosition({ player, video }: PlayerHandle): number | undefined {
  if (video.readyState === 0) return undefined
  const ts = player.getPlayheadTimeAsDate()?.getTime() ?? 0
  return ts > EARLIEST_DATED_TS ? ts / 1000 : undefined
}

/** Reports the wall-clock time of position 0 when it becomes known, and whenever it moves. */
export function watchTimelineStart(
  instance: PlayerHandle,
  listener: (start: Date) => void,
  signal: AbortSignal,
): void {
  const { player, video } = instance
  let reportedTs = 0

  function checkMapping(): void {
    const absolute = getAbsolutePosition(instance)
    if (absolute === undefined || video.seeking) return
    const startTs = Math.round((absolute - video.currentTime) * 1000)
    if (Math.abs(startTs - reportedTs) <= START_TOLERANCE_MS) return
    reportedTs = startTs
    listener(new Date(startTs))
  }
  video.addEventListener('timeupdate', checkMapping, { signal })

  onEngineEvent(player, 'metadata', (event) => {
    const start = readTimelineStart(event)
    if (start) listener(start)
  })
}

/** The streaming service's ID3 frames end with the date of the moment at which they stand. */
export function readTimelineStart({ payload, startTime }: EngineEvents['metadata']) {
  const data = payload?.data
  const text = data instanceof ArrayBuffer ? new TextDecoder().decode(data) : String(data)
  const date = text.split('\0').at(-1) ?? ''
  const startTs = Date.parse(date) - startTime * 1000
  // `Date.parse` makes a date of almost any text that ends in a number.
  return /^\d{4}-\d\d-\d\d/.test(date) && Number.isFinite(startTs) ? new Date(startTs) : undefined
}

/** Calls the listener each time the playhead enters another video segment. */
export function watchSegmentPlayback(
  { player, video }: PlayerHandle,
  listener: () => void,
  signal: AbortSignal,
): void {
  const segments: EngineEvents['segmentappended'][] = []
  let playingStart: number | undefined

  onEngineEvent(player, 'segmentappended', (segment) => {
    if (segment.contentType !== 'video') return
    if (segments.push(segment) > MAX_REMEMBERED_SEGMENTS) segments.shift()
  })

  function checkSegment(): void {
    const { currentTime, seeking } = video
    const playing = segments.findLast(({ start, end }) => start <= currentTime && currentTime < end)
    if (seeking || !playing || playing.start === playingStart) return
    playingStart = playing.start
    listener()
  }
  video.addEventListener('timeupdate', checkSegment, { signal })
}
