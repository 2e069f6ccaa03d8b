import { zeroPad } from '../text.ts'

/** The seconds of "1:23.456" or "59.001"; not a number for any other text. */
export function parseLapTime(text: string): number {
  const pieces = text.split(/[:.]/).map(Number)
  const [milliseconds = NaN, seconds = NaN, minutes = 0] = pieces.reverse()
  return 60 * minutes + seconds + milliseconds / 1000
}

/** 83.456 gives "1:23.456". */
export function formatLapTime(seconds: number): string {
  const totalMs = Math.round(seconds * 1000)
  const wholeSeconds = zeroPad(Math.floor(totalMs / 1000) % 60)
  const milliseconds = zeroPad(totalMs % 1000, 3)
  return `${Math.floor(totalMs / 60_000)}:${wholeSeconds}.${milliseconds}`
}

/** The seconds of "+1.234" or "+1:02.345"; nothing for a gap in laps ("1L") or any other text. */
export function parseGap(text: string | undefined): number | undefined {
  const match = text ? /^\+?(?:(\d+):)?(\d+)\.(\d+)$/.exec(text) : null
  if (!match) return undefined
  return 60 * Number(match[1] ?? 0) + Number(match[2]) + Number(match[3]) / 1000
}

/** The signed seconds of "01:00:00" or "-05:00:00". */
export function parseGmtOffset(text: string): number {
  const [, sign, digits = text] = /([+-])([\d:]+)/.exec(text) ?? []
  const [hours = 0, minutes = 0, seconds = 0] = digits.split(/[:.]/).map(Number)
  return (sign === '-' ? -1 : 1) * (3600 * hours + 60 * minutes + seconds)
}

export function parseSpeed(text: string | undefined): number {
  return text ? Number.parseInt(text, 10) : 0
}

/** The feed clears a value by sending an empty text. */
export function castEmptyString<Value>(value: Value): Value | undefined {
  return value === '' ? undefined : value
}
