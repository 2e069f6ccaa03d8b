import type { Driver } from '../../../shared/liveTiming/state.ts'

/** First and last name in the order that the driver uses; empty when the feed has neither. */
export function driverName(driver: Driver | undefined): string {
  const names = [driver?.FirstName, driver?.LastName].filter(Boolean)
  return (driver?.NameFormat === 'LastNameIsPrimary' ? names.toReversed() : names).join(' ')
}

/** The three-letter code, or "#" and the racing number for a car that has none. */
export function driverCode(driver: Driver | undefined, driverNumber: string): string {
  return driver?.Tla || `#${driverNumber}`
}
