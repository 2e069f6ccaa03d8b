/*
 * Turns raw weather readings into five header tiles, with wind and temperatures converted to the
 * configured units. A missing reading shows differently by tile: the temperatures hand HeaderStat
 * undefined and so disappear, humidity and pressure show a question mark, and wind reads as zero.
 */
import { memo } from 'react'
import { convertSpeed, formatTemperature, speedUnit } from '../../../../shared/units.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { HeaderStat } from './HeaderStat.tsx'

interface WeatherProps {
  readonly windKph?: number
  readonly trackCelsius?: number
  readonly airCelsius?: number
  readonly humidityPercent?: number
  readonly pressureMbar?: number
}

/** The header's weather tiles, in the user's units. */
export const Weather = memo(function Weather(weather: WeatherProps) {
  const { units } = useConfig().config
  const wind = convertSpeed(weather.windKph || 0, units)
  // The feeds send 0 for a sensor that is out.
  const temperature = (celsius?: number) =>
    celsius ? formatTemperature(celsius, units) : undefined
  // Rounding comes before the fallback, so a missing pressure and one that rounds to 0 both give
  // '?', while 1013.4 gives 1013.
  const pressure = Math.round(weather.pressureMbar ?? 0) || '?'

  return (
    <>
      <HeaderStat title="Wind" value={`${wind.toFixed(1)} ${speedUnit(units)}`} minWidth="8ch" />
      <HeaderStat title="Track" value={temperature(weather.trackCelsius)} />
      <HeaderStat title="Air" value={temperature(weather.airCelsius)} />
      <HeaderStat title="Humidity" value={`${weather.humidityPercent ?? '?'}%`} />
      <HeaderStat title="Pressure" value={`${pressure} ${units === 'imperial' ? 'hPa' : 'mb'}`} />
    </>
  )
})
