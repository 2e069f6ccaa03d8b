/*
 * Renders the distance between a moment and now in words, with the exact time in a tooltip. Each
 * render reads the clock and picks a unit, and the unit decides how often a timer forces the next
 * render.
 */
import Box from '@mui/material/Box'
import Tooltip from '@mui/material/Tooltip'
import { useEffect, useReducer } from 'react'
import { useLocale } from '../../main_window/kit/LocaleProvider.tsx'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'

interface RelativeTimeLabelProps extends Intl.RelativeTimeFormatOptions {
  /** Seconds since 1970. */
  value: number
}

interface Unit {
  readonly name: Intl.RelativeTimeFormatUnit
  readonly seconds: number
  /**
   * Left out from days upward, where no timer runs.
   */
  readonly refreshMs?: number
}

const SECOND: Unit = { name: 'second', seconds: 1, refreshMs: 1000 }
/**
 * Must ascend, since `findLast` takes the largest unit that fits: 40 days gives months.
 */
const LARGER_UNITS: readonly Unit[] = [
  { name: 'minute', seconds: 60, refreshMs: 30_000 },
  { name: 'hour', seconds: 3600, refreshMs: 60_000 },
  { name: 'day', seconds: 86_400 },
  { name: 'week', seconds: 604_800 },
  { name: 'month', seconds: 2_592_000 },
  { name: 'year', seconds: 31_536_000 },
]

/** "in 5 minutes", "2 days ago": keeps itself current while the distance is less than a day. */
export function RelativeTimeLabel({ value, ...options }: RelativeTimeLabelProps) {
  const locale = useLocale()
  // The count is never read; raising it just forces a render.
  const [, refresh] = useReducer((count: number) => count + 1, 0)
  // Rounds down, so 0.4 s ago becomes -1 and not 0.
  const distanceSeconds = Math.floor(value - Date.now() / 1000)
  const unit =
    LARGER_UNITS.findLast(({ seconds }) => Math.abs(distanceSeconds) >= seconds) ?? SECOND

  // The units are constants, so the timer restarts only when the unit changes.
  useEffect(() => {
    if (!unit.refreshMs) return
    const timer = setInterval(refresh, unit.refreshMs)
    return () => clearInterval(timer)
  }, [unit])

  // `toISOString` would throw on an invalid date. The check follows the hooks, which must run on
  // every render.
  if (!Number.isFinite(value)) return null
  const words = new Intl.RelativeTimeFormat(locale, { numeric: 'auto', ...options })
  return (
    <Tooltip
      title={<TimestampDisplay timestamp={new Date(value * 1000).toISOString()} disableTooltip />}
    >
      <Box component="span" sx={{ fontVariantNumeric: 'tabular-nums' }}>
        {words.format(Math.round(distanceSeconds / unit.seconds), unit.name)}
      </Box>
    </Tooltip>
  )
}
