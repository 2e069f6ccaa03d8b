import { join } from 'node:path'
import { app } from 'electron'
import type { ConfigLayer } from '../../shared/config/config.ts'
import type { LogLevel, LogRecord } from '../../shared/ipc/logging.ts'
import { redactReportFields } from '../../shared/redaction/redactReport.ts'
import { LogWriter } from './LogWriter.ts'
import { createLogRecord, formatLogRecord } from './logRecord.ts'
import { RecentLogBuffer } from './RecentLogBuffer.ts'

export const logsDirectory = join(app.getPath('userData'), 'logs')

/** The console as it is before `initLogging`: what is said here doesn't come back into the log. */
export const plainConsole = { warn: console.warn, error: console.error }

// A writer touches the disk only with its first record.
const mainWriter = createWriter('main')
const rendererWriter = createWriter('renderer')
const recentRecords = new RecentLogBuffer()

/** For records of another source than "main"; the main process's own simply go to the console. */
export function writeMainLog(level: LogLevel, source: string, message: string): void {
  const record = createLogRecord(level, source, message)
  mainWriter.write(formatLogRecord(record))
  recentRecords.offer(record)
}

export function writeRendererLog(level: LogLevel, source: string, message: string): void {
  rendererWriter.write(formatLogRecord(createLogRecord(level, source, message)))
}

export function logConfigOverrides({ migrations: _applied, ...changed }: ConfigLayer): void {
  const summary =
    Object.keys(changed).length === 0
      ? 'No settings changed from their defaults'
      : `Settings changed from their defaults: ${JSON.stringify(redactReportFields(changed))}`
  writeMainLog('INFO', 'config', summary)
}

export function flushLogsSync(): void {
  mainWriter.flushSync()
  rendererWriter.flushSync()
}

export function getMainLogPath(): string | undefined {
  return mainWriter.filePath
}

export function getRendererLogPath(): string | undefined {
  return rendererWriter.filePath
}

export function getRecentMainLogRecords(): LogRecord[] {
  return recentRecords.list()
}

function createWriter(prefix: string): LogWriter {
  return new LogWriter({
    directory: logsDirectory,
    prefix,
    onError: (text, error) => plainConsole.error(`[logging] ${text}`, error),
  })
}
