/*
 * Attaches listeners to the web contents that exist and to those created later, and turns their
 * events into log records. Failed loads, hangs and preload errors go to the main log whatever the
 * page's address. Console lines are filtered first: the page has to be on this machine, and the
 * line has to be a playback health line unless console logging is enabled. A record's source is
 * built from the page's id and its address at the time of the event.
 */
import { app, type WebContents, webContents } from 'electron'
import type { LogLevel } from '../../shared/ipc/logging.ts'
import { isPlaybackHealthLine } from '../../shared/logPrefixes.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig } from '../config/store.ts'
import { writeMainLog, writeRendererLog } from './log.ts'
import { errorText } from './logRecord.ts'

const PAGE_LEVELS: Readonly<Record<string, LogLevel>> = {
  debug: 'DEBUG',
  warning: 'WARN',
  error: 'ERROR',
}
/**
 * `URL.hostname` keeps the brackets around an IPv6 address.
 */
const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '[::1]']
const ROUTES_IN_LABEL = ['player', 'player-v2', 'live-timing']
const MAX_LABEL_CHARS = 48
const LOAD_ABORTED = -3

/** Logs what pages can't write themselves: their consoles, failed loads and hangs. */
export function registerWebContentsLogging(): Remover {
  const followed = new Map<number, Remover>()

  function follow(page: WebContents): void {
    const { id } = page
    // A second set of listeners would log the page's events twice.
    if (followed.has(id)) return
    followed.set(id, logPageEvents(page))
    page.once('destroyed', () => followed.delete(id))
  }
  const onCreated = (_event: unknown, page: WebContents) => follow(page)

  webContents.getAllWebContents().forEach(follow)
  app.on('web-contents-created', onCreated)
  return () => {
    app.removeListener('web-contents-created', onCreated)
    joinRemovers(...followed.values())()
  }
}

/** Tells windows apart in the log: the page's name and, for players and timing, its route. */
export function describePageURL(address: string): string {
  const url = URL.parse(address)
  if (!url) return ''
  // For `/main_window/index.html#/player/1?x=2` the name is `main_window`, the fragment
  // `#/player/1` and the route `player`, which gives `main_window#/player/1`. With a route that
  // isn't listed, the name stands alone.
  const segments = url.pathname.split('/').filter(Boolean)
  const name = segments.at(segments.at(-1) === 'index.html' ? -2 : -1) ?? ''
  const [fragment = ''] = url.hash.split('?')
  const [route = ''] = fragment.replace(/^#\/?/, '').split('/')
  return (ROUTES_IN_LABEL.includes(route) ? name + fragment : name).slice(0, MAX_LABEL_CHARS)
}

function logPageEvents(page: WebContents): Remover {
  const log = (level: LogLevel, text: string) => writeMainLog(level, sourceOf(page), text)
  // Adding and removing both go through this array, as a listener can only be removed with the
  // same function object.
  const listeners = Object.entries({
    'console-message': (line: Electron.WebContentsConsoleMessageEventParams) =>
      logConsoleLine(page, line),
    'did-fail-load': (
      _event: unknown,
      code: number,
      description: string,
      address: string,
      isMainFrame: boolean,
    ) => {
      if (code === LOAD_ABORTED) return
      log(isMainFrame ? 'ERROR' : 'WARN', `Failed to load ${address}: ${description} (${code})`)
    },
    'preload-error': (_event: unknown, path: string, error: Error) =>
      log('ERROR', `Preload script failed (${path})\n${errorText(error)}`),
    unresponsive: () => log('WARN', 'Window stopped responding'),
    responsive: () => log('INFO', 'Window is responding again'),
  })

  const emitter: NodeJS.EventEmitter = page
  for (const [event, listener] of listeners) emitter.on(event, listener)
  return () => {
    for (const [event, listener] of listeners) emitter.removeListener(event, listener)
  }
}

function logConsoleLine(
  page: WebContents,
  {
    level: pageLevel,
    message,
    lineNumber,
    sourceId,
  }: Electron.WebContentsConsoleMessageEventParams,
): void {
  const isHealthLine = isPlaybackHealthLine(message)
  // The setting is read for each line, so a change takes effect without registering again.
  const logsConsole = globalConfig.experimentalRendererConsoleLogging === true
  if (!(isHealthLine || logsConsole) || !isOnThisMachine(addressOf(page))) return

  const level = PAGE_LEVELS[pageLevel] ?? 'INFO'
  // With console logging on, a health line goes into both logs.
  if (isHealthLine) writeMainLog(level, sourceOf(page), message)
  if (logsConsole) {
    // A source that can't be parsed as an address is shown as it is, and without a file name the
    // message is logged alone.
    const file = URL.parse(sourceId)?.pathname.split('/').at(-1) ?? sourceId
    writeRendererLog(level, sourceOf(page), file ? `${message} (${file}:${lineNumber})` : message)
  }
}

function sourceOf(page: WebContents): string {
  const label = describePageURL(addressOf(page))
  return label ? `wc${page.id}:${label}` : `wc${page.id}`
}

function addressOf(page: WebContents): string {
  return page.isDestroyed() ? '' : page.getURL()
}

function isOnThisMachine(address: string): boolean {
  const url = URL.parse(address)
  return url !== null && (url.protocol === 'file:' || LOOPBACK_HOSTS.includes(url.hostname))
}
