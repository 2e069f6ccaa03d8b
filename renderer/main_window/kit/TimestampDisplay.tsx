/*
 * Turns a timestamp into a `time` element whose text is a date, a time, both, or a relative phrase
 * such as "yesterday". Absolute texts and the tooltip go through formatters shared by all
 * instances and cached by format, locale and zone; relative ones are worked out from local
 * calendar days at each render.
 */
import Tooltip from '@mui/material/Tooltip'
import Typography, { type TypographyProps } from '@mui/material/Typography'
import { useLocale } from './LocaleProvider.tsx'

interface TimestampDisplayProps extends TypographyProps<'time'> {
  timestamp: string | Date
  timeZone?: string
  /** Seconds added to the moment in the text, not in the tooltip. */
  timeShift?: number
  showTime?: boolean
  showDate?: boolean
  relativeByDays?: boolean
  locale?: string
  disableTooltip?: boolean
}

const DAY_MS = 86_400_000

const TIME = { hour: '2-digit', minute: '2-digit', second: '2-digit' } as const
const DATE = { year: 'numeric', month: 'short', day: 'numeric' } as const
const FORMATS = {
  time: TIME,
  date: DATE,
  dateAndTime: { ...DATE, ...TIME },
  full: { year: 'numeric', month: '2-digit', day: '2-digit', ...TIME, timeZoneName: 'short' },
} satisfies Record<string, Intl.DateTimeFormatOptions>

// Making a formatter costs far more than using it, and message lists show hundreds of times.
const formatters = new Map<string, Intl.DateTimeFormat>()

/** A moment as text, with the full date in a tooltip. Renders nothing for an invalid date. */
export function TimestampDisplay({
  timestamp,
  timeZone,
  timeShift = 0,
  showTime = true,
  showDate = true,
  relativeByDays = false,
  locale: ownLocale,
  disableTooltip = false,
  ...textProps
}: TimestampDisplayProps) {
  const pageLocale = useLocale()
  const locale = ownLocale ?? pageLocale
  // Going through text makes a stray null invalid, where `new Date(null)` would be 1970. It also
  // drops the milliseconds of a `Date`.
  const moment = new Date(String(timestamp))
  // Has to come before the formatting below, since `toISOString` and `format` throw on an invalid
  // date.
  if (Number.isNaN(moment.getTime())) return null

  const format = (name: keyof typeof FORMATS, shiftSeconds: number) =>
    getFormatter(name, locale, timeZone).format(moment.getTime() + shiftSeconds * 1000)

  // The order decides: without `showTime` the plain date wins even over `relativeByDays`, and
  // `showDate` counts only when neither earlier case applies.
  function getText(): string {
    if (!showTime) return format('date', timeShift)
    if (relativeByDays) return formatRelativeDay(moment, new Date(), locale)
    return format(showDate ? 'dateAndTime' : 'time', timeShift)
  }

  const text = (
    <Typography
      component="time"
      dateTime={moment.toISOString()}
      variant={showTime && !relativeByDays ? 'inherit' : 'body1'}
      {...textProps}
    >
      {getText()}
    </Typography>
  )
  return disableTooltip ? text : <Tooltip title={format('full', 0)}>{text}</Tooltip>
}

function getFormatter(name: keyof typeof FORMATS, locale: string, timeZone?: string) {
  // A missing zone becomes the text "undefined" and so gets an entry of its own, for the system's
  // zone.
  const key = `${name}|${locale}|${timeZone}`
  const formatter =
    formatters.get(key) ?? new Intl.DateTimeFormat(locale, { ...FORMATS[name], timeZone })
  formatters.set(key, formatter)
  return formatter
}

/** Counts calendar days, so late last night is "yesterday" even an hour later. */
function formatRelativeDay(moment: Date, now: Date, locale: string): string {
  const words = new Intl.RelativeTimeFormat(locale, { numeric: 'auto' })
  // Copies the date first, because `setHours` changes the object it is called on.
  const midnightOf = (date: Date) => new Date(date).setHours(0, 0, 0, 0)
  // Rounded because a day on which the clocks change has 23 or 25 hours: 23 / 24 is 0.96, which
  // still counts as 1.
  const days = Math.round((midnightOf(moment) - midnightOf(now)) / DAY_MS)
  const years = moment.getFullYear() - now.getFullYear()
  const months = moment.getMonth() - now.getMonth()

  if (Math.abs(days) < 5) return words.format(days, 'day')
  if (years !== 0) return words.format(years, 'year')
  // Compares calendar months, not lengths: on 6 July, 30 June is 6 days back and reads "last
  // month".
  if (months !== 0) return words.format(months, 'month')
  // Reached only within one calendar month and from 5 days on, so it never rounds to 0: -6 / 7 is
  // -0.86, which gives -1, "last week".
  return words.format(Math.round(days / 7), 'week')
}
