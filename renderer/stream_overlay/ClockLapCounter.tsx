/*
 * Fills its container with one large centred text, the lap count or the countdown, chosen by the
 * type of the session.
 */
import { styled } from '@mui/material/styles'
import { displayHeading } from '../main_window/kit/theme.ts'
import { Countdown, readLapCounter, type SessionProgress } from './sessionProgress.tsx'

const Centered = styled('div')({
  ...displayHeading,
  display: 'grid',
  placeItems: 'center',
  height: '100%',
  fontSize: 30,
  fontWeight: 900,
})

/** The lap counter in a race, and the countdown in every other session. */
export function ClockLapCounter(progress: SessionProgress) {
  // Is `undefined` without a countable lap, and a race then shows nothing instead of falling back
  // to the countdown.
  const laps = readLapCounter(progress)
  return (
    <Centered>
      {progress.sessionInfo?.Type === 'Race' ? (
        laps && `LAP ${laps.text}${laps.isFinished ? ' 🏁' : ''}`
      ) : (
        <Countdown {...progress} />
      )}
    </Centered>
  )
}
