/*
 * Composes the header bar of the FIA WEC timing window from the session: its names, lap count,
 * clock, flag and weather. The tables at the top serve the flag badge, which looks up a label and
 * a colour by the flag's type, after the user's own colours have been applied to the defaults. The
 * session comes in as a prop, so nothing here subscribes to timing data.
 */
import { blue, green, grey, orange, red, yellow } from '@mui/material/colors'
import { ColorCustomizationType } from '../../../shared/config/colorCustomizations.ts'
import { FIAWECFlag, type FIAWECSession } from '../../../shared/fiawec/state.ts'
import { useCustomColors } from '../../components/timing/customColors.ts'
import { FlagBadge } from '../../components/timing/FlagBadge.tsx'
import { HeaderBar, HeaderTitle } from '../../components/timing-window/header/HeaderBar.tsx'
import { LapStat } from '../../components/timing-window/header/HeaderStat.tsx'
import { Weather } from '../../components/timing-window/header/Weather.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { FIAWECSessionClock } from './FIAWECSessionClock.tsx'

/**
 * Typed with string keys because the flag arrives as a plain string. A flag added here needs a
 * colour in the next table too, or its badge stays grey.
 */
const fiawecFlagLabels: Readonly<Record<string, string>> = {
  [FIAWECFlag.GREEN]: 'Track Clear',
  [FIAWECFlag.YELLOW]: 'Yellow Flag',
  [FIAWECFlag.FULL_YELLOW]: 'FCY',
  [FIAWECFlag.SAFETY_CAR]: 'Safety Car',
  [FIAWECFlag.VIRTUAL_SAFETY_CAR]: 'VSC',
  [FIAWECFlag.RED]: 'Red Flag',
  [FIAWECFlag.FINISH]: 'Finish',
  [FIAWECFlag.FLAG_INFO]: 'Info',
}

/**
 * The defaults, which useCustomColors combines with the user's settings.
 */
const fiawecFlagColors = {
  [FIAWECFlag.GREEN]: green[500],
  [FIAWECFlag.YELLOW]: yellow[500],
  [FIAWECFlag.FULL_YELLOW]: orange[500],
  [FIAWECFlag.SAFETY_CAR]: orange[500],
  [FIAWECFlag.VIRTUAL_SAFETY_CAR]: orange[300],
  [FIAWECFlag.RED]: red[500],
  [FIAWECFlag.FINISH]: '#fff',
  [FIAWECFlag.FLAG_INFO]: blue[500],
}

/**
 * Tells which flag each colour setting applies to. The double yellow setting governs FULL_YELLOW.
 * FINISH and FLAG_INFO have no setting in this table.
 */
const fiawecFlagByColorCustomization = {
  [ColorCustomizationType.GREEN_FLAG]: FIAWECFlag.GREEN,
  [ColorCustomizationType.YELLOW_FLAG]: FIAWECFlag.YELLOW,
  [ColorCustomizationType.DOUBLE_YELLOW_FLAG]: FIAWECFlag.FULL_YELLOW,
  [ColorCustomizationType.SAFETY_CAR]: FIAWECFlag.SAFETY_CAR,
  [ColorCustomizationType.VIRTUAL_SAFETY_CAR]: FIAWECFlag.VIRTUAL_SAFETY_CAR,
  [ColorCustomizationType.RED_FLAG]: FIAWECFlag.RED,
}

export function FIAWECTimingHeader(props: { session: FIAWECSession; delayMs: number }) {
  const { name, race, liveStatus, weather } = props.session
  // The race name is left out when it equals the session name, which would otherwise appear twice.
  // The boundary has a null fallback, so if the lap counter or the clock throws, both disappear
  // and the rest of the header stays. Weather readings that are null are passed on as undefined.
  return (
    <HeaderBar>
      <HeaderTitle>
        <div>
          {race.name !== name && <p>{race.name}</p>}
          <h1>{name}</h1>
        </div>
      </HeaderTitle>
      <ErrorBoundary fallback={null}>
        <FIAWECLapCounter session={props.session} />
        <FIAWECSessionClock {...props} />
      </ErrorBoundary>
      <FIAWECFlagBadge currentFlag={liveStatus.currentFlag.type} />
      <Weather
        windKph={weather.windSpeed.kmPerHour ?? undefined}
        trackCelsius={weather.trackTemperatureEx.celsiusDegrees ?? undefined}
        airCelsius={weather.ambientTemperatureEx.celsiusDegrees ?? undefined}
        humidityPercent={weather.humidityPercent}
        pressureMbar={weather.pressure.mBar ?? undefined}
      />
    </HeaderBar>
  )
}

function FIAWECLapCounter({ session }: { session: FIAWECSession }) {
  // Laps are counted in races alone, and not before the start.
  if (!session.isRace || !session.liveStatus.isStarted) return null
  // A count that isn't known is passed on as 0.
  return <LapStat lap={session.currentLap ?? 0} totalLaps={session.totalLaps ?? 0} />
}

/** A flag that we don't know is shown in grey, under the provider's own word. */
function FIAWECFlagBadge({ currentFlag }: { currentFlag: string }) {
  // The string type argument allows a lookup with a flag outside the table. The result is then
  // undefined, and the badge falls back to grey.
  const colors = useCustomColors<string>(fiawecFlagColors, fiawecFlagByColorCustomization)
  return (
    <FlagBadge
      label={fiawecFlagLabels[currentFlag] ?? currentFlag}
      color={colors[currentFlag] ?? grey[500]}
    />
  )
}
