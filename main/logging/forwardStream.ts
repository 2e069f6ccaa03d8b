import type { LogLevel } from '../../shared/ipc/logging.ts'
import { writeMainLog } from './log.ts'

/** A line that grows beyond this is logged in pieces. */
const MAX_PENDING_CHARS = 65_536

/** Logs each line of a child process's output, for as long as the stream lasts. */
export function forwardStreamToMainLog(
  stream: NodeJS.ReadableStream | null | undefined,
  level: LogLevel,
  source: string,
  copyTo?: NodeJS.WritableStream,
): void {
  if (!stream) return
  let pending = ''

  function logLine(line: string): void {
    if (line.trim()) writeMainLog(level, source, line)
  }

  stream.setEncoding('utf8')
  stream.on('data', (chunk: string) => {
    try {
      copyTo?.write(chunk)
    } catch {
      // The copy is for whoever watches the terminal; the log still gets the line.
    }
    const lines = (pending + chunk).split('\n')
    pending = lines.pop() ?? ''
    if (pending.length > MAX_PENDING_CHARS) {
      lines.push(pending)
      pending = ''
    }
    lines.forEach(logLine)
  })
  stream.on('end', () => logLine(pending))
}
