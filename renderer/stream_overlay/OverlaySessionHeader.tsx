/*
 * Draws the bar above the timing table, with the flag and name of the meeting, the session, and a
 * line with the countdown and the lap count. Both clocks come from helpers that the clock screen
 * uses too, so the two agree on when a session is finished.
 */
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { CountryFlag } from '../components/countries/CountryFlag.tsx'
import { findMeetingCountry } from '../components/countries/meetingCountries.ts'
import { displayHeading } from '../main_window/kit/theme.ts'
import { Countdown, readLapCounter, type SessionProgress } from './sessionProgress.tsx'

interface OverlaySessionHeaderProps extends SessionProgress {
  /**
   * Follows the session name. A 0 is left out like a missing value, where React would otherwise
   * print it.
   */
  readonly qualifyingPart?: number
}

const Header = styled('header')(({ theme }) => ({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  columnGap: theme.spacing(1.5),
  marginBottom: theme.spacing(1),
  padding: theme.spacing(0.75, 1.5),
  borderRadius: theme.shape.borderRadius,
  backgroundColor: 'rgba(0, 0, 0, 0.8)',
}))

const Clocks = styled('div')({
  ...displayHeading,
  display: 'flex',
  alignItems: 'center',
  fontSize: 18,
})

const Divider = styled('span')(({ theme }) => ({
  width: 1,
  height: 18,
  margin: theme.spacing(0, 1),
  backgroundColor: 'rgba(255, 255, 255, 0.3)',
}))

export function OverlaySessionHeader({ qualifyingPart, ...progress }: OverlaySessionHeaderProps) {
  const { Meeting, Name } = progress.sessionInfo ?? {}
  // Depends on the lap data and not on the session type. Lap 50 of 57 leaves 57 - 49 = 8, shown as
  // "50/57 (8 left)".
  const laps = readLapCounter(progress)
  return (
    <Header>
      <CountryFlag countryCode={findMeetingCountry(Meeting?.Country?.Key)?.code} height={48} />
      <div>
        <Typography sx={{ color: 'rgba(255, 255, 255, 0.8)' }}>
          {Meeting?.Name?.replace(/grand prix/i, 'GP')}: {Name} {qualifyingPart || undefined}
        </Typography>
        <Clocks>
          <Countdown {...progress} />
          {progress.extrapolatedClock && laps && <Divider />}{' '}
          {laps && `${laps.text} ${laps.isFinished ? '🏁' : describeLapsLeft(laps.lapsLeft)}`}
        </Clocks>
      </div>
    </Header>
  )
}

/**
 * The running lap is included, so 1 means that the last lap is being driven.
 */
function describeLapsLeft(lapsLeft: number): string {
  return lapsLeft > 1 ? `(${lapsLeft} left)` : '(Final lap)'
}
