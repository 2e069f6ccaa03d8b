/*
 * Runs the logging modules together on a fake Electron and real files, and compares whole log
 * lines. The tests share the state of the writers and of the recent records: the main log is
 * emptied after each test, but the recent records carry over. The first test starts the console
 * capture, which stays on for the ones after it.
 */
import { once } from 'node:events'
import { readFileSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { PassThrough } from 'node:stream'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { LoggingChannel } from '../../shared/ipc/logging.ts'
import { app, ask, handledChannels, openPage, shell } from '../../test/support/fakeElectron.ts'
import { updateConfig } from '../config/store.ts'
import { forwardStreamToMainLog } from './forwardStream.ts'
import { initLogging } from './initLogging.ts'
import { registerLoggingIPCHandlers } from './ipcHandlers.ts'
import {
  flushLogsSync,
  getMainLogPath,
  getRendererLogPath,
  logConfigOverrides,
  logsDirectory,
  writeMainLog,
} from './log.ts'
import { formatLogTime } from './logRecord.ts'
import { describePageURL, registerWebContentsLogging } from './pageLogging.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

afterEach(() => {
  vi.unstubAllEnvs()
  takeLines(getMainLogPath())
})

/** The lines written since the last call, without their times. */
function takeLines(path: string | undefined): string[] {
  flushLogsSync()
  if (!path) return []
  // The `a+` flag creates a missing file, so neither the read nor the removal fails. The writer
  // makes the file anew with its next append.
  const text = readFileSync(path, { encoding: 'utf8', flag: 'a+' })
  rmSync(path)
  return text
    .split('\n')
    .slice(0, -1)
    .map((line) => line.replace(/^\d{4}-\S+ /, ''))
}

test('the console and crashes reach the main log, without colours or secrets', () => {
  initLogging()
  // The second call must change nothing; a console wrapped twice would double the lines compared
  // below.
  initLogging()
  expect(takeLines(getMainLogPath())[1]).toMatch(/^INFO {2}session {6}Ravelton 2\.12\.0 started /)

  // `red` fills the `%s`, the object is added at the end and the colour codes are removed. The
  // second line gets an indent of four spaces, which marks it as part of the same record.
  console.warn('\x1b[31m%s\x1b[0m\nsecond line', 'red', { f1rvAPISecret: 'abc' })
  console.debug('x'.repeat(16_001))
  // `migrations` is left out of the summary, so this counts as no change.
  logConfigOverrides({ migrations: ['a'] })
  logConfigOverrides({
    f1rvAPISecret: 'two words',
    devMode: true,
    installId: 'abc',
    clearKeys: { abc: 'def' },
    f1tvOverrideHeaders: { all: { cookie: 'abc' } },
  })
  app.emit(
    'child-process-gone',
    {},
    { type: 'Utility', serviceName: 'lt-engine', reason: 'crashed', exitCode: 9 },
  )

  expect(takeLines(getMainLogPath())).toEqual([
    'WARN  main         red',
    "    second line { f1rvAPISecret: '[redacted]' }",
    `DEBUG main         ${'x'.repeat(16_000)} [truncated 1 chars]`,
    'INFO  config       No settings changed from their defaults',
    'INFO  config       Settings changed from their defaults: {"f1rvAPISecret":"[redacted]","devMode":true,"installId":"REDACTED","clearKeys":"REDACTED","f1tvOverrideHeaders":"REDACTED"}',
    'ERROR main         Child process gone: Utility (lt-engine) reason=crashed exitCode=9',
  ])
})

test.each([
  ['UTC', '2025-01-01T01:02:03.004+00:00'],
  ['America/St_Johns', '2024-12-31T21:32:03.004-03:30'],
  ['Asia/Kathmandu', '2025-01-01T06:47:03.004+05:45'],
])('times are local in %s', (zone, expected) => {
  // St. John's is 210 minutes behind UTC in January, so 01:02 becomes 21:32 of the day before and
  // the offset is written as -03:30.
  vi.stubEnv('TZ', zone)
  expect(formatLogTime(new Date('2025-01-01T01:02:03.004Z'))).toBe(expected)
})

test("a child's output is logged line by line, whatever the chunks", async () => {
  const stream = new PassThrough()
  forwardStreamToMainLog(stream, 'INFO', 'lt-engine')
  // Single bytes split the `é` in two, and the stream's decoding must join it again. The blank
  // line is dropped, and `last`, which has no newline, is logged when the stream ends.
  for (const byte of Buffer.from('Pérez\n \nlast')) stream.write(Uint8Array.of(byte))
  await once(stream.end(), 'end')

  expect(takeLines(getMainLogPath())).toEqual([
    'INFO  lt-engine    Pérez',
    'INFO  lt-engine    last',
  ])
})

test("pages' consoles are logged on request, their health lines always, other sites' never", async () => {
  // This page is open before the registration and the foreign one comes after it, so both ways of
  // finding pages are tested.
  const player = openPage('/player/1?x=2').webContents
  onTestFinished(registerWebContentsLogging())
  const foreign = openPage('https://other.example/').webContents
  const source = `wc${player.id}:main_window#/player/1`
  function say(message: string): void {
    const line = { message, level: 'warning', lineNumber: 7, sourceId: 'http://localhost/a/b.js' }
    for (const page of [player, foreign]) page.emit('console-message', line)
  }

  say('unheard')
  say('[playback-health] stalled')
  player.emit('did-fail-load', {}, -3, 'ERR_ABORTED', 'http://a/', true)
  foreign.emit('did-fail-load', {}, -105, 'ERR_NAME_NOT_RESOLVED', 'http://a/', false)
  await updateConfig({ experimentalRendererConsoleLogging: true })
  say('heard')

  // `heard` isn't a health line, so it is expected in the renderer log alone.
  expect(takeLines(getMainLogPath())).toEqual([
    `WARN  ${source} [playback-health] stalled`,
    `WARN  ${`wc${foreign.id}`.padEnd(12)} Failed to load http://a/: ERR_NAME_NOT_RESOLVED (-105)`,
  ])
  expect(takeLines(getRendererLogPath())).toEqual([`WARN  ${source} heard (b.js:7)`])
})

// `index.html` gives way to the name of its folder, and only the listed routes are added to that
// name.
test.each([
  ['http://localhost/main_window/index.html#/live-timing', 'main_window#/live-timing'],
  ['http://localhost/main_window#/settings', 'main_window'],
  ['', ''],
])('the page %j is labelled %j', (address, label) => {
  expect(describePageURL(address)).toBe(label)
})

test('pages get the recent problems, the list of log files and the current one revealed', async () => {
  const remove = registerLoggingIPCHandlers()
  const page = openPage()
  writeMainLog('WARN', 'main', '[clock] off by a second')
  writeMainLog('INFO', 'main', 'no problem')
  // One more than the cap of 20, so `problem 0` is pushed out. The clock warning has a place of
  // its own and stays.
  const problems = Array.from({ length: 21 }, (_, index) => `problem ${index}`)
  for (const problem of problems) writeMainLog('ERROR', 'main', problem)
  for (const name of ['a.log', 'notes.txt']) writeFileSync(join(logsDirectory, name), '')

  const recent = await ask(page, LoggingChannel.GET_RECENT)
  // Revealing flushes the queue, so the current file exists when the next request lists the
  // folder.
  const shown = await ask(page, LoggingChannel.REVEAL)
  const { files } = await ask(page, LoggingChannel.GET_INFO)

  // Records of earlier tests may still stand in front, so only the last 21 are compared: one clock
  // line and 20 problems.
  expect(recent.slice(-21).map(({ message }) => message)).toEqual([
    '[clock] off by a second',
    ...problems.slice(1),
  ])
  expect(shell.showItemInFolder).toHaveBeenCalledWith(getMainLogPath())
  expect(files.map(({ name }) => name)).toEqual([basename(shown), 'a.log'])
  remove()
  expect(handledChannels()).toEqual([])
})
