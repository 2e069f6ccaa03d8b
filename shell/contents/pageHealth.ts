/*
 * Turns a page's log output and its silence into events on its contents. `reportConsole` brings
 * three protocol events into one "console-message" form. `reportResponsiveness` sends a command,
 * waits for its answer and only then plans the next, so a stuck page is reported once, not at each
 * interval.
 */
import type { EventEmitter } from 'node:events'
import { describeException, type Protocol, type ProtocolSession } from '../browser/protocol.ts'
import { emitEvent } from '../events.ts'

const LEVELS = ['debug', 'info', 'warning', 'error']
const LEVEL_BY_KIND: Record<string, string> = { verbose: 'debug', assert: 'error' }
const PING_INTERVAL_MS = 5000
const UNRESPONSIVE_AFTER_MS = 15_000

/** Emits "console-message" for what a page logs, what it throws and what Chromium says of it. */
export function reportConsole(page: ProtocolSession, contents: EventEmitter): void {
  function report(kind: string, message: string, at?: { url?: string; lineNumber?: number }): void {
    // "warning" stays as it is and gives number 2; "log" is in neither table and becomes "info",
    // number 1.
    const level = LEVELS.includes(kind) ? kind : (LEVEL_BY_KIND[kind] ?? 'info')
    // The protocol counts lines from 0: 41 becomes 42, and a missing place becomes 0.
    const lineNumber = (at?.lineNumber ?? -1) + 1
    const sourceId = at?.url ?? ''
    const details = { level, message, lineNumber, sourceId }
    emitEvent(
      contents,
      'console-message',
      details,
      LEVELS.indexOf(level),
      message,
      lineNumber,
      sourceId,
    )
  }

  page.on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
    report(type, args.map(describeValue).join(' '), stackTrace?.callFrames[0])
  })
  page.on('Runtime.exceptionThrown', ({ exceptionDetails }) => {
    report('error', `Uncaught ${describeException(exceptionDetails)}`, exceptionDetails)
  })
  page.on('Log.entryAdded', ({ entry }) => {
    if (entry.source !== 'network') report(entry.level, entry.text, entry)
  })
  page.post('Log.enable')
}

/** Emits "unresponsive" and "responsive" until the page has gone. */
export function reportResponsiveness(
  page: ProtocolSession,
  contents: EventEmitter & { isCrashed(): boolean },
): void {
  let timer = setTimeout(ping, PING_INTERVAL_MS)
  page.once('detached', () => clearTimeout(timer))

  async function ping(): Promise<void> {
    let wasStuck = false
    // `timer` holds either the wait for the next ping or this deadline, so the one handler for
    // "detached" can clear whichever is running.
    timer = setTimeout(() => {
      wasStuck = !contents.isCrashed()
      if (wasStuck) contents.emit('unresponsive')
    }, UNRESPONSIVE_AFTER_MS)
    // Any answer will do. This command also frees the logged objects, which Chromium would keep for us.
    await page.send('Runtime.discardConsoleEntries').catch(() => {})
    // A detached page also ends the wait above; without this return the pings would go on for a
    // page that has gone.
    if (page.isDetached) return
    clearTimeout(timer)
    timer = setTimeout(ping, PING_INTERVAL_MS)
    if (wasStuck) contents.emit('responsive')
  }
}

function describeValue({ value, description }: Protocol.Runtime.RemoteObject): string {
  return description ?? String(value)
}
