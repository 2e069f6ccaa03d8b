/*
 * Wraps the console methods so that their output also goes to the main log, listens for crashes of
 * this process and its children, and writes a banner. The log writers queue their text, so crashes
 * and the end of the process each trigger a synchronous flush. Messages about logging itself use
 * the plain console, which `log.ts` saves on import, before the wrapping.
 */
import { release } from 'node:os'
import { app } from 'electron'
import { LOG_RETENTION_DAYS } from './LogWriter.ts'
import { flushLogsSync, logsDirectory, plainConsole, writeMainLog } from './log.ts'
import { errorText, formatLogArguments, formatLogTime } from './logRecord.ts'

const CONSOLE_LEVELS = [
  ['debug', 'DEBUG'],
  ['info', 'INFO'],
  ['log', 'INFO'],
  ['warn', 'WARN'],
  ['error', 'ERROR'],
] as const

let hasStarted = false

/** From here on the console and every crash also reach the log files, until the process ends. */
export function initLogging(): void {
  // A second run would wrap the wrapped console and log each line twice.
  if (hasStarted) return
  hasStarted = true

  // A terminal that has gone away must not end the application.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
  captureConsole()
  captureCrashes()
  app.on('will-quit', flushLogsSync)
  process.on('exit', flushLogsSync)
  writeBanner()
}

function captureConsole(): void {
  for (const [method, level] of CONSOLE_LEVELS) {
    const print = console[method]
    console[method] = (...args: unknown[]) => {
      print(...args)
      try {
        writeMainLog(level, 'main', formatLogArguments(args))
      } catch (error) {
        // `console.error` would come back into this wrapper and could fail again.
        plainConsole.error('[logging] Could not format a log record', error)
      }
    }
  }
}

function captureCrashes(): void {
  // The monitor event only observes; the exception is still handled as it would be without this
  // listener.
  process.on('uncaughtExceptionMonitor', (error, origin) => {
    logCrash(`Uncaught exception (${origin})\n${errorText(error)}`)
  })
  // Having a listener here keeps a rejection from being raised as an uncaught exception. It is
  // printed on the plain console because the wrapped one would log it a second time.
  process.on('unhandledRejection', (reason) => {
    const text = `Unhandled promise rejection\n${errorText(reason)}`
    plainConsole.warn(text)
    writeMainLog('WARN', 'main', text)
  })
  app.on('child-process-gone', (_event, { type, serviceName, reason, exitCode }) => {
    const name = serviceName ? `${type} (${serviceName})` : type
    logCrash(`Child process gone: ${name} reason=${reason} exitCode=${exitCode}`)
  })
  app.on('render-process-gone', (_event, _page, { reason, exitCode }) => {
    logCrash(`Renderer gone: reason=${reason} exitCode=${exitCode}`)
  })
}

function logCrash(text: string): void {
  writeMainLog('ERROR', 'main', text)
  // The process may end before the queue's timer fires, so the record is written out now.
  flushLogsSync()
}

function writeBanner(): void {
  const { electron = 'none', chrome, node } = process.versions
  const lines = [
    '='.repeat(60),
    `Ravelton ${app.getVersion()} started ${formatLogTime(new Date())}`,
    `Electron ${electron}, Chromium ${chrome}, Node ${node}`,
    `${process.platform} ${process.arch} (${release()}), packaged=${app.isPackaged}, pid=${process.pid}`,
    `logs kept for ${LOG_RETENTION_DAYS} days in ${logsDirectory}`,
  ]
  for (const line of lines) writeMainLog('INFO', 'session', line)
}
