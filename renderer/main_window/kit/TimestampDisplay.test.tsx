/*
 * Renders the component under a fixed clock and compares its visible text for absolute formats,
 * relative wording and an invalid input.
 */
import { render } from '@testing-library/react'
import type { ComponentProps } from 'react'
import { expect, test, vi } from 'vitest'
import { TimestampDisplay } from './TimestampDisplay.tsx'

const inUTC = { timestamp: '2025-07-06T14:03:09Z', timeZone: 'UTC' }
/**
 * Without a zone suffix these parse as local time, as the clock below does, so both shift together
 * with the machine's zone.
 */
const relative = (timestamp: string) => ({ timestamp, relativeByDays: true })

test.each<[ComponentProps<typeof TimestampDisplay>, string]>([
  [inUTC, '6 Jul 2025, 14:03:09'],
  [{ ...inUTC, showTime: false }, '6 Jul 2025'],
  [{ ...inUTC, showDate: false, timeShift: 3600, locale: 'en-US' }, '03:03:09 PM'],
  [relative('2025-07-19T23:30'), 'yesterday'],
  [relative('2025-07-24T12:00'), 'in 4 days'],
  [relative('2025-07-14T12:00'), 'last week'],
  [relative('2025-05-31T12:00'), '2 months ago'],
  [relative('2026-01-01T12:00'), 'next year'],
  [{ timestamp: 'soon' }, ''],
])('%j reads "%s"', (props, text) => {
  // At half past midnight, 23:30 is only an hour ago and yet on another calendar day.
  vi.setSystemTime('2025-07-20T00:30')
  // `Intl` may put a no-break space before "PM", while the expected texts have plain ones.
  expect(render(<TimestampDisplay {...props} />).container.textContent.replace(/\s/g, ' ')).toBe(
    text,
  )
})
