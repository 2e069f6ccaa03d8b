/*
 * Answers pages' requests for details of the log folder, for the recent records and for showing
 * the logs in the file manager. File names and sizes are read from the disk at each request, while
 * the current paths and the recent records come from the state behind `log.ts`. The returned
 * remover takes the handlers away again.
 */
import { existsSync } from 'node:fs'
import { mkdir, readdir, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { shell } from 'electron'
import {
  type LogFileEntry,
  type LogFolderInfo,
  LoggingChannel,
  type LogRecord,
} from '../../shared/ipc/logging.ts'
import { notNull } from '../../shared/notNull.ts'
import { redactLogText } from '../../shared/redaction/redactLogText.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { handleRequest } from '../ipc/requests.ts'
import { LOG_RETENTION_DAYS } from './LogWriter.ts'
import {
  flushLogsSync,
  getMainLogPath,
  getRecentMainLogRecords,
  getRendererLogPath,
  logsDirectory,
} from './log.ts'

export function registerLoggingIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(LoggingChannel.GET_INFO, getLogFolderInfo),
    handleRequest(LoggingChannel.REVEAL, revealLogs),
    handleRequest(LoggingChannel.GET_RECENT, () => getRecentMainLogRecords().map(redactRecord)),
  )
}

async function getLogFolderInfo(): Promise<LogFolderInfo> {
  const names = await readdir(logsDirectory).catch(() => [])
  // Descending names put later days and parts first within a family, and `renderer-` files ahead
  // of `main-` ones.
  const logNames = names
    .filter((name) => name.endsWith('.log'))
    .sort()
    .reverse()
  return {
    directory: logsDirectory,
    mainLogPath: getMainLogPath(),
    rendererLogPath: getRendererLogPath(),
    rendererConsoleEnabled: globalConfig.experimentalRendererConsoleLogging,
    retentionDays: LOG_RETENTION_DAYS,
    files: (await Promise.all(logNames.map(describeFile))).filter(notNull),
  }
}

async function describeFile(name: string): Promise<LogFileEntry | undefined> {
  // A file may be deleted between the listing and this call; it then drops out of the list instead
  // of failing the request.
  const found = await stat(join(logsDirectory, name)).catch(() => undefined)
  return found && { name, bytes: found.size, modifiedAt: found.mtime.toISOString() }
}

async function revealLogs(): Promise<string> {
  // The first append creates the current file, so without this flush it might not exist yet.
  flushLogsSync()
  const path = getMainLogPath()
  if (path && existsSync(path)) {
    shell.showItemInFolder(path)
    return path
  }
  // A folder that can't be made is the file manager's to report.
  await mkdir(logsDirectory, { recursive: true }).catch(() => {})
  await shell.openPath(logsDirectory)
  return logsDirectory
}

/**
 * Returns a copy, so the record in the buffer stays as it is.
 */
function redactRecord(record: LogRecord): LogRecord {
  return { ...record, source: redactLogText(record.source), message: redactLogText(record.message) }
}
