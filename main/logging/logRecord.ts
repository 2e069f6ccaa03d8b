import { formatWithOptions } from 'node:util'
import type { LogLevel, LogRecord } from '../../shared/ipc/logging.ts'
import { redactLogText } from '../../shared/redaction/redactLogText.ts'
import { localWallClock } from './logFileNames.ts'

const MAX_RECORD_CHARS = 16_000

// biome-ignore lint/suspicious/noControlCharactersInRegex: a terminal's sequences begin with one
const ANSI_SEQUENCE = /\x1b\[[\d;?]*[ -/]*[@-~]/g

/** A record that is fit to be written and kept: without colours, redacted, of bounded length. */
export function createLogRecord(level: LogLevel, source: string, message: string): LogRecord {
  return {
    timestamp: formatLogTime(new Date()),
    level,
    source: cleanText(source),
    // Cut last: half a token would no longer be recognised as one.
    message: truncate(cleanText(message), MAX_RECORD_CHARS),
  }
}

export function formatLogRecord({ timestamp, level, source, message }: LogRecord): string {
  const body = message.replace(/\n$/, '').replaceAll('\n', '\n    ')
  return `${timestamp} ${level.padEnd(5)} ${source.padEnd(12)} ${body}\n`
}

export function formatLogTime(date: Date): string {
  const minutesEast = -date.getTimezoneOffset()
  const offset = new Date(Math.abs(minutesEast) * 60_000).toISOString().slice(11, 16)
  return `${localWallClock(date)}${minutesEast < 0 ? '-' : '+'}${offset}`
}

export function formatLogArguments(args: readonly unknown[]): string {
  return formatWithOptions({ depth: 4, maxStringLength: 4000, colors: false }, ...args)
}

export function errorText(value: unknown): string {
  if (!(value instanceof Error)) return formatLogArguments([value])
  return value.stack || `${value.name}: ${value.message}`
}

export function truncate(text: string, maxChars: number): string {
  if (text.length <= maxChars) return text
  return `${text.slice(0, maxChars)} [truncated ${text.length - maxChars} chars]`
}

function cleanText(text: string): string {
  return redactLogText(text.replace(ANSI_SEQUENCE, ''))
}
