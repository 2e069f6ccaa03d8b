/** "1 window" or "3 windows". */
export function countOf(count: number, singular: string, plural = `${singular}s`): string {
  return `${count} ${count === 1 ? singular : plural}`
}

export function zeroPad(value: number | string, digits = 2): string {
  return String(value).padStart(digits, '0')
}

/** "1:02:03", or "02:03" under an hour. A fraction of a second is dropped. */
export function formatClockTime(totalSeconds: number): string {
  const seconds = Math.floor(totalSeconds)
  const hours = Math.floor(seconds / 3600)
  const rest = `${zeroPad(Math.floor(seconds / 60) % 60)}:${zeroPad(seconds % 60)}`
  return hours > 0 ? `${hours}:${rest}` : rest
}
