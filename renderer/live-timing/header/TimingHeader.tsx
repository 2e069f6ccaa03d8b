import { styled } from '@mui/material/styles'
import { memo } from 'react'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { shortGrandPrixName } from '../../../shared/liveTiming/sessionInfo.ts'
import type { F1LiveTimingState, SessionInfo } from '../../../shared/liveTiming/state.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { findMeetingCountry } from '../../components/countries/meetingCountries.ts'
import {
  getTrackStatusCode,
  TrackStatusBadge,
  TrackStatusCode,
  trackStatusColors,
} from '../../components/timing/TrackStatusBadge.tsx'
import { caption, figures } from '../../components/timing/timingStyle.ts'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { getTrackTimeZone } from '../trackTime.ts'
import { HeaderStat } from './HeaderStat.tsx'
import { barBackground, HEADER_HEIGHT_PX } from './headerStyle.ts'
import { RemainingTime, TrackTime } from './SessionClocks.tsx'
import { Weather } from './Weather.tsx'

const Bar = styled('header')(({ theme }) => ({
  position: 'fixed',
  inset: '0 0 auto',
  zIndex: 1000,
  display: 'flex',
  alignItems: 'center',
  gap: theme.spacing(3),
  height: HEADER_HEIGHT_PX,
  paddingInline: theme.spacing(2),
  outline: '1px solid rgba(255, 255, 255, 0.1)',
  backgroundColor: barBackground(theme),
  transition: theme.transitions.create('box-shadow'),
  userSelect: 'none',
}))

const Title = styled('div')(({ theme }) => ({
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  gap: theme.spacing(1.5),
  '& h1': { ...figures, margin: 0, fontSize: 22, lineHeight: '28px' },
  '& p': { ...caption, margin: 0, color: theme.palette.text.secondary },
}))

export function TimingHeader({ state, clock }: { state: F1LiveTimingState; clock?: SeriesClock }) {
  const { config } = useConfig()
  const { SessionInfo, LapCount, ExtrapolatedClock, TrackStatus, WeatherData } = state
  const part = state.TimingData?.SessionPart
  const timeZone = config.liveTimingShowTrackTime && getTrackTimeZone(SessionInfo)
  const code = getTrackStatusCode(TrackStatus)
  const flagColor =
    code !== TrackStatusCode.ALL_CLEAR && trackStatusColors(config.colorCustomizations)[code]

  return (
    <>
      <Bar
        style={{
          overflowX: config.telemetryHeaderScrollable ? 'auto' : 'hidden',
          boxShadow: flagColor ? `0 3px 0 ${flagColor}` : undefined,
        }}
      >
        {SessionInfo && <SessionTitle info={SessionInfo} />}
        <ErrorBoundary fallback={null}>
          {!!LapCount?.CurrentLap && (
            <HeaderStat
              large
              title="Lap"
              minWidth="5.5ch"
              value={
                <>
                  {LapCount.CurrentLap}
                  {!!LapCount.TotalLaps && <small> / {LapCount.TotalLaps}</small>}
                </>
              }
            />
          )}
          {!!part && <HeaderStat large title="Part" value={`Q${part}`} />}
          {clock && ExtrapolatedClock && (
            <RemainingTime clock={clock} extrapolatedClock={ExtrapolatedClock} />
          )}
        </ErrorBoundary>
        <TrackStatusBadge trackStatus={TrackStatus} />
        <div style={{ flexGrow: 1 }} />
        {clock && timeZone && <TrackTime clock={clock} timeZone={timeZone} />}
        {WeatherData && <Weather weather={WeatherData} />}
      </Bar>
      <div style={{ height: HEADER_HEIGHT_PX }} />
    </>
  )
}

const SessionTitle = memo(function SessionTitle({ info }: { info: SessionInfo }) {
  const { Meeting, Name } = info
  return (
    <Title>
      <CountryFlag countryCode={findMeetingCountry(Meeting?.Country?.Key)?.code} width={40} />
      <div>
        <p>{shortGrandPrixName(Meeting?.Name ?? '')}</p>
        <h1>{Name}</h1>
      </div>
    </Title>
  )
})
