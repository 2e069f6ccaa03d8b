import type { shaka } from './shaka.ts'

/** A buffered range may start this much after the playhead and still count as its own. */
const RANGE_TOLERANCE_SECONDS = 0.1

/** How many seconds picture and sound both reach. When a stream is cut, one often ends a whole segment before the other. */
export function getBufferAhead(player: shaka.Player, time: number): number {
  const range = player
    .getBufferedInfo()
    .total.find(({ start, end }) => start <= time + RANGE_TOLERANCE_SECONDS && end > time)
  return range ? range.end - time : 0
}
