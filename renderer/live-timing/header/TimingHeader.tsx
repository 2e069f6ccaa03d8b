/*
 * Builds the header bar of the timing window from the live timing state, the optional clock and
 * the user's config. Each part appears only once the data it needs has arrived, so the bar also
 * renders for an empty state. The title and the weather are memoised components that take just
 * their own slice of the state, so changes elsewhere in it don't render them again.
 */
import { memo } from 'react'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { shortGrandPrixName } from '../../../shared/liveTiming/sessionInfo.ts'
import type {
  F1LiveTimingState,
  SessionInfo,
  WeatherData,
} from '../../../shared/liveTiming/state.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { findMeetingCountry } from '../../components/countries/meetingCountries.ts'
import {
  getTrackStatusCode,
  TrackStatusBadge,
  TrackStatusCode,
  trackStatusColors,
} from '../../components/timing/TrackStatusBadge.tsx'
import { getTrackTimeZone } from '../../components/timing/trackTime.ts'
import { HeaderBar, HeaderTitle } from '../../components/timing-window/header/HeaderBar.tsx'
import { HeaderStat, LapStat } from '../../components/timing-window/header/HeaderStat.tsx'
import { Weather } from '../../components/timing-window/header/Weather.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { DocumentsButton } from './DocumentsButton.tsx'
import { RemainingTime, TrackTime } from './SessionClocks.tsx'

/**
 * Turns a wind speed of 10 into 36 km/h.
 */
const KPH_PER_METRE_PER_SECOND = 3.6

export function TimingHeader({ state, clock }: { state: F1LiveTimingState; clock?: SeriesClock }) {
  const { config } = useConfig()
  const { SessionInfo, LapCount, ExtrapolatedClock, TrackStatus, WeatherData } = state
  // Made a boolean before it is used as a condition below, since React would print a bare 0.
  const part = state.TimingData?.SessionPart
  // False while the setting is off, which hides the track time just as a missing time zone or
  // clock does.
  const timeZone = config.liveTimingShowTrackTime && getTrackTimeZone(SessionInfo)
  const code = getTrackStatusCode(TrackStatus)
  // False on an all-clear track, and turned into undefined for the bar, so only other statuses
  // colour it.
  const flagColor =
    code !== TrackStatusCode.ALL_CLEAR && trackStatusColors(config.colorCustomizations)[code]

  return (
    <HeaderBar isScrollable={config.telemetryHeaderScrollable} flagColor={flagColor || undefined}>
      {SessionInfo && <SessionTitle info={SessionInfo} />}
      <ErrorBoundary fallback={null}>
        <LapStat lap={LapCount?.CurrentLap} totalLaps={LapCount?.TotalLaps} />
        {!!part && <HeaderStat large title="Part" value={`Q${part}`} />}
        {clock && ExtrapolatedClock && (
          <RemainingTime clock={clock} extrapolatedClock={ExtrapolatedClock} />
        )}
      </ErrorBoundary>
      <TrackStatusBadge trackStatus={TrackStatus} />
      <div style={{ flexGrow: 1 }} />
      {clock && timeZone && <TrackTime clock={clock} timeZone={timeZone} />}
      {WeatherData && <F1Weather weather={WeatherData} />}
      <DocumentsButton season={SessionInfo?.StartDate?.slice(0, 4)} />
    </HeaderBar>
  )
}

/**
 * Renders again only when `info` is another object, so it relies on the state keeping the same
 * `SessionInfo` while nothing in it changes.
 */
const SessionTitle = memo(function SessionTitle({ info }: { info: SessionInfo }) {
  const { Meeting, Name } = info
  return (
    <HeaderTitle>
      <CountryFlag countryCode={findMeetingCountry(Meeting?.Country?.Key)?.code} width={40} />
      <div>
        <p>{shortGrandPrixName(Meeting?.Name ?? '')}</p>
        <h1>{Name}</h1>
      </div>
    </HeaderTitle>
  )
})

/**
 * The fields are converted with `Number` before they are passed on. A humidity that is missing,
 * unreadable or rounds to 0 becomes undefined, while the other readings are handed over as they
 * come out, NaN included.
 */
const F1Weather = memo(function F1Weather({ weather }: { weather: WeatherData }) {
  return (
    <>
      <Weather
        windKph={Number(weather.WindSpeed) * KPH_PER_METRE_PER_SECOND}
        trackCelsius={Number(weather.TrackTemp)}
        airCelsius={Number(weather.AirTemp)}
        humidityPercent={Math.round(Number(weather.Humidity)) || undefined}
        pressureMbar={Number(weather.Pressure)}
      />
      <HeaderStat title="Rain" value={Number(weather.Rainfall) ? 'Yes' : 'No'} />
    </>
  )
})
