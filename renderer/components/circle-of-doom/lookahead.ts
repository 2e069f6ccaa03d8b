/** The upper bound of the setting `circleOfDoomLookaheadSeconds`. */
export const COD_MAX_LOOKAHEAD_SECONDS = 8

const BASE_LOOKAHEAD_MS = 1800

/** How far ahead the ring reads, given that setting. */
export function getLookaheadMs(extraSeconds: number): number {
  return BASE_LOOKAHEAD_MS + 1000 * Math.max(0, Math.min(COD_MAX_LOOKAHEAD_SECONDS, extraSeconds))
}
