/*
 * Shows the weather readings as a row of header stats in the user's units. The helpers inside the
 * component convert the feed's text and decide what stands in for a reading that can't be used.
 */
import { memo } from 'react'
import type { WeatherData } from '../../../shared/liveTiming/state.ts'
import { convertSpeed, formatTemperature, speedUnit } from '../../../shared/units.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { HeaderStat } from './HeaderStat.tsx'

const KPH_PER_METRE_PER_SECOND = 3.6

export const Weather = memo(function Weather({ weather }: { weather: WeatherData }) {
  const { units } = useConfig().config
  // A missing or unreadable speed counts as 0, so `toFixed` gets a number. A speed of 5 becomes 18
  // km/h before the conversion to the user's units.
  const wind = convertSpeed((Number(weather.WindSpeed) || 0) * KPH_PER_METRE_PER_SECOND, units)
  // The feed sends 0 for a sensor that is out.
  const temperature = (text?: string) =>
    Number(text) ? formatTemperature(Number(text), units) : undefined
  // Zero and NaN are both falsy and give a question mark, while "54.6" gives 55.
  const rounded = (text?: string) => Math.round(Number(text)) || '?'

  return (
    <>
      <HeaderStat title="Wind" value={`${wind.toFixed(1)} ${speedUnit(units)}`} minWidth="8ch" />
      <HeaderStat title="Track" value={temperature(weather.TrackTemp)} />
      <HeaderStat title="Air" value={temperature(weather.AirTemp)} />
      <HeaderStat title="Humidity" value={`${rounded(weather.Humidity)}%`} />
      <HeaderStat
        title="Pressure"
        value={`${rounded(weather.Pressure)} ${units === 'imperial' ? 'hPa' : 'mb'}`}
      />
      <HeaderStat title="Rain" value={Number(weather.Rainfall) ? 'Yes' : 'No'} />
    </>
  )
})
