/*
 * Runs the log writer against a real temporary directory and compares the names and contents of
 * the files it leaves. Files are limited to four bytes by default, so a few letters are enough to
 * start the next one. The date comes from the variable `today`, which a test can move on.
 */
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LogWriter, type LogWriterOptions } from './LogWriter.ts'

let directory: string
let today: Date

beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'ravelton-logs-'))
  // Months count from 0, so this is 10 July, a minute before midnight.
  today = new Date(2025, 6, 10, 23, 59)
})
afterEach(() => rmSync(directory, { recursive: true }))

function createWriter(options: Partial<LogWriterOptions> = {}) {
  return new LogWriter({
    directory,
    prefix: 'main',
    maxBytesPerFile: 4,
    // Reads the variable at each call, so a new date also reaches writers that already exist.
    now: () => today,
    ...options,
  })
}

function writeAll(writer: LogWriter, ...texts: string[]): void {
  for (const text of texts) writer.write(text)
  // Writes out what is still queued, so the files can be read straight afterwards.
  writer.flushSync()
}

const files = () =>
  Object.fromEntries(
    readdirSync(directory).map((name) => [name, readFileSync(join(directory, name), 'utf8')]),
  )

test('a day fills five files, says so once and goes on the next day', () => {
  const writer = createWriter()
  // The limit counts bytes, not characters: `é` takes two in UTF-8 and fills the first file
  // together with `aa`. Each four-letter text then takes a file of its own.
  writeAll(writer, 'aa', 'é', 'bbbb', 'cccc', 'dddd', 'eeee', 'lost', 'lost')
  // A new writer on the same day finds all five files full, and adds neither its text nor a second
  // notice.
  writeAll(createWriter(), 'lost')
  today = new Date(2025, 6, 11)
  writeAll(writer, 'next')

  expect(files()).toEqual({
    'main-2025-07-10.0.log': 'aaé',
    'main-2025-07-10.1.log': 'bbbb',
    'main-2025-07-10.2.log': 'cccc',
    'main-2025-07-10.3.log': 'dddd',
    'main-2025-07-10.4.log':
      'eeee--- Logging for 2025-07-10 stopped here: it filled 5 files of 0 MB. It resumes tomorrow. ---\n',
    'main-2025-07-11.0.log': 'next',
  })
})

test.skipIf(process.platform === 'win32')("a log file is its user's alone", async () => {
  const modeOf = (name: string) => statSync(join(directory, name)).mode & 0o777
  const writer = createWriter({ flushIntervalMs: 1 })
  writer.write('aaaa')
  // The first record is written by the timer and the second by `flushSync`, so both ways of
  // creating a file are checked.
  await expect.poll(files, { timeout: 10_000 }).not.toEqual({})
  writeAll(writer, 'bbbb')
  expect(Object.keys(files()).map(modeOf)).toEqual([0o600, 0o600])
})

test('a restart goes on in the first file with room, and sweeps only old log files', async () => {
  writeAll(createWriter(), 'aaaa', 'b')
  for (const name of [
    'renderer-2025-07-02.0.log',
    'main-2025-07-03.0.log',
    'notes-2020-01-01.0.log',
  ]) {
    writeFileSync(join(directory, name), 'old')
  }
  // The first file is full, so the new writer goes on in the second, after the `b`. With the date
  // at 10 July, the file from 2 July goes, though its prefix is another, and the one from 3 July
  // stays.
  writeAll(createWriter(), 'c')

  await expect.poll(files, { timeout: 10_000 }).toEqual({
    'main-2025-07-03.0.log': 'old',
    'main-2025-07-10.0.log': 'aaaa',
    'main-2025-07-10.1.log': 'bc',
    'notes-2020-01-01.0.log': 'old',
  })
})

test.each([
  ['the interval has passed', { flushIntervalMs: 10 }],
  ['enough is queued', { flushIntervalMs: 600_000, maxQueuedBytes: 2 }],
])('records are appended in order once %s', async (_name, options) => {
  // In the second case the interval is far longer than the poll's timeout, so only the queue limit
  // can cause the write in time.
  const writer = createWriter(options)
  for (const text of 'abcd') writer.write(text)
  await expect.poll(files, { timeout: 10_000 }).toEqual({ 'main-2025-07-10.0.log': 'abcd' })
})

test('five failures in a row silence the writer for good; the first and the last are reported', () => {
  const onError = vi.fn()
  const writer = createWriter({ onError, maxBytesPerFile: 1_000_000 })
  const path = join(directory, 'main-2025-07-10.0.log')
  // A directory in the place of the log file makes each write fail until it is removed again.
  const failTimes = (count: number) => {
    rmSync(path, { force: true })
    mkdirSync(path)
    for (let index = 0; index < count; index++) writeAll(writer, 'x')
    rmSync(path, { recursive: true })
  }

  failTimes(4)
  // A write that succeeds starts the count of failures afresh; otherwise the next failure would
  // already be the fifth.
  writeAll(writer, 'works')
  expect(Object.values(files())).toEqual(['works'])
  failTimes(5)
  writeAll(writer, 'silent')

  expect(files()).toEqual({})
  // One report for the first of the four failures, then two for the first and the last of the
  // five.
  expect(onError).toHaveBeenCalledTimes(3)
})
