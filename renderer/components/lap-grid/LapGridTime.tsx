/*
 * Formats a lap time in milliseconds for a grid cell and styles it by its mark. Unmarked cells get
 * bare text and invalid laps are struck through. The two best marks go through a component of
 * their own, since its colour hook can't follow an early return.
 */
import { memo } from 'react'
import { formatLapTime } from '../../../shared/liveTiming/timingValues.ts'
import { TEXT_CONTRAST_RATIO, useReadableColor } from '../../main_window/kit/contrast.ts'

export type LapMark = 'overallBest' | 'personalBest' | 'invalid'

const lapStateColor = { overallBest: '#b026ff', personalBest: '#2ecc71' }
const STRUCK_THROUGH = { textDecoration: 'line-through', opacity: 0.5 }

/** The time in a cell of the lap grid. */
export const LapGridTime = memo(function LapGridTime({
  timeMs,
  mark,
}: {
  timeMs?: number | null
  mark?: LapMark
}) {
  // Missing, zero and negative times become a dash. The formatter takes seconds, so 83456 is
  // passed as 83.456.
  const text = timeMs && timeMs > 0 ? formatLapTime(timeMs / 1000) : '—'
  if (!mark) return text
  if (mark === 'invalid') return <span style={STRUCK_THROUGH}>{text}</span>
  return <BestTime text={text} color={lapStateColor[mark]} />
})

function BestTime({ text, color }: { text: string; color: string }) {
  const readable = useReadableColor(undefined, TEXT_CONTRAST_RATIO)
  return <b style={{ color: readable(color) }}>{text}</b>
}
