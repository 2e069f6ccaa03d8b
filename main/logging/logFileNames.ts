const LOG_FILE_NAME = /^(?:main|renderer)-(\d{4}-\d{2}-\d{2})\.\d\.log$/
const DAY_MS = 86_400_000

/** The local calendar day, as "2025-07-06". */
export function localDateKey(date: Date): string {
  return localWallClock(date).slice(0, 10)
}

/** The local time in ISO 8601 form, without an offset. */
export function localWallClock(date: Date): string {
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, -1)
}

export function logFileName(prefix: string, dayKey: string, part: number): string {
  return `${prefix}-${dayKey}.${part}.log`
}

/** The log files of either family whose day lies more than `retentionDays` before `dayKey`. */
export function expiredLogFileNames(
  names: readonly string[],
  dayKey: string,
  retentionDays: number,
): string[] {
  const oldestKept = Date.parse(dayKey) - retentionDays * DAY_MS
  return names.filter((name) => {
    const day = LOG_FILE_NAME.exec(name)?.[1]
    return day !== undefined && Date.parse(day) < oldestKept
  })
}
