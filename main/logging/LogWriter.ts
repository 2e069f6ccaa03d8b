/*
 * Collects log text in memory and appends it to dated files, going on to the next part when one is
 * full and to a new day's first part when the local date changes. A write picks its file first,
 * which may flush and roll, and then queues the text; a timer or a full queue starts the
 * asynchronous append. The queue belongs to the current file, so it is emptied before that file
 * changes. Whoever is about to exit needs `flushSync`, as the timer doesn't keep the process
 * alive.
 */
import { appendFileSync, mkdirSync, statSync } from 'node:fs'
import { appendFile, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { expiredLogFileNames, localDateKey, logFileName } from './logFileNames.ts'

export const LOG_RETENTION_DAYS = 7

const MEBIBYTE = 1024 * 1024
/**
 * Parts 0 to 4 of 20 MiB each come to about 100 MiB a day for one prefix with the default size.
 */
const PARTS_PER_DAY = 5
const FAILURES_UNTIL_DISABLED = 5
const WRITE_FAILURE = 'Could not write to the log file'
/** Other users of the machine can't read a file that is created with this mode. */
const OWNER_ONLY = { mode: 0o600 }

const DEFAULT_OPTIONS = {
  maxBytesPerFile: 20 * MEBIBYTE,
  retentionDays: LOG_RETENTION_DAYS,
  flushIntervalMs: 500,
  /** With this much queued, the append doesn't wait for the interval. */
  maxQueuedBytes: 256 * 1024,
  onError: (_text: string, _error: unknown): void => {},
  now: () => new Date(),
}

export type LogWriterOptions = Readonly<
  { directory: string; prefix: string } & Partial<typeof DEFAULT_OPTIONS>
>

interface LogFile {
  readonly dayKey: string
  readonly part: number
  readonly path: string
  /** Queued ones included. */
  bytes: number
}

/** Writes one family of log files: a few capped parts a day, appended to in batches. */
export class LogWriter {
  private readonly options: Required<LogWriterOptions>
  private file?: LogFile
  private isDayCapped = false
  private queued = ''
  private queuedBytes = 0
  private isAppending = false
  private failureCount = 0
  private isDisabled = false
  private flushTimer?: NodeJS.Timeout

  constructor(options: LogWriterOptions) {
    this.options = { ...DEFAULT_OPTIONS, ...options }
  }

  get filePath(): string | undefined {
    return this.file?.path
  }

  write(text: string): void {
    if (this.isDisabled) return
    const bytes = Buffer.byteLength(text)
    const file = this.chooseFile(bytes)
    // Choosing a file may roll, and a failure during the roll can be the one that disables the
    // writer.
    if (!file || this.isDisabled) return

    file.bytes += bytes
    this.queued += text
    this.queuedBytes += bytes
    if (this.queuedBytes >= this.options.maxQueuedBytes) void this.append()
    else this.flushTimer ??= setTimeout(() => this.append(), this.options.flushIntervalMs).unref()
  }

  flushSync(): void {
    const text = this.takeQueued()
    if (!text || !this.file) return
    try {
      appendFileSync(this.file.path, text, OWNER_ONLY)
      this.failureCount = 0
    } catch (error) {
      this.countFailure(WRITE_FAILURE, error)
    }
  }

  /** The file for a record of this size; none once the day's files are full. */
  private chooseFile(bytes: number): LogFile | undefined {
    const dayKey = localDateKey(this.options.now())
    if (dayKey !== this.file?.dayKey) {
      this.roll(dayKey, 0)
      void this.sweep(dayKey)
    } else if (!this.isDayCapped && this.file.bytes + bytes > this.options.maxBytesPerFile) {
      if (this.file.part < PARTS_PER_DAY - 1) this.roll(dayKey, this.file.part + 1)
      else this.stopForToday(dayKey)
    }
    return this.isDayCapped ? undefined : this.file
  }

  /** Goes on in the first part from `firstPart` on that has room; an earlier run may have filled some. */
  private roll(dayKey: string, firstPart: number): void {
    const { directory, prefix, maxBytesPerFile } = this.options
    // What is queued was counted against the old file, so it goes there before `this.file`
    // changes.
    this.flushSync()
    try {
      mkdirSync(directory, { recursive: true })
    } catch (error) {
      this.countFailure('Could not create the log directory', error)
    }
    for (let part = firstPart; part < PARTS_PER_DAY; part++) {
      const path = join(directory, logFileName(prefix, dayKey, part))
      this.file = { dayKey, part, path, bytes: fileSize(path) }
      // If every remaining part is full, the loop ends with the last one as `file` and the day
      // capped. Its day key still matches, so later writes of that day are dropped without another
      // look at the disk.
      this.isDayCapped = this.file.bytes >= maxBytesPerFile
      if (!this.isDayCapped) return
    }
  }

  private stopForToday(dayKey: string): void {
    const megabytes = Math.round(this.options.maxBytesPerFile / MEBIBYTE)
    this.isDayCapped = true
    this.queued += `--- Logging for ${dayKey} stopped here: it filled ${PARTS_PER_DAY} files of ${megabytes} MB. It resumes tomorrow. ---\n`
    this.flushSync()
  }

  private async append(): Promise<void> {
    if (this.isAppending) return
    this.isAppending = true
    // Text that arrives during the await is taken by the next round; a second `append` returns at
    // once meanwhile.
    while (this.queued && this.file) {
      try {
        // Path and text are taken in the same step, so a roll during the await can't send this
        // batch to another file. The batch has left the queue by then and isn't retried if the
        // append fails.
        await appendFile(this.file.path, this.takeQueued(), OWNER_ONLY)
        this.failureCount = 0
      } catch (error) {
        this.countFailure(WRITE_FAILURE, error)
      }
    }
    this.isAppending = false
  }

  private takeQueued(): string {
    const text = this.queued
    clearTimeout(this.flushTimer)
    this.flushTimer = undefined
    this.queued = ''
    this.queuedBytes = 0
    return text
  }

  private countFailure(text: string, error: unknown): void {
    // A successful write sets the count back to 0, so it takes five failures without one in
    // between to disable the writer. The first and the fifth are reported, those between them are
    // silent.
    this.failureCount++
    if (this.failureCount === FAILURES_UNTIL_DISABLED) {
      this.isDisabled = true
      this.takeQueued()
    }
    if ([1, FAILURES_UNTIL_DISABLED].includes(this.failureCount)) this.options.onError(text, error)
  }

  private async sweep(dayKey: string): Promise<void> {
    const { directory, retentionDays } = this.options
    try {
      // With 7 days kept and a day key of 2025-07-10 the limit is 2025-07-03: a file of the 3rd
      // stays, one of the 2nd goes.
      const expired = expiredLogFileNames(await readdir(directory), dayKey, retentionDays)
      for (const name of expired) await rm(join(directory, name), { force: true })
    } catch {
      // What stays is tried again tomorrow.
    }
  }
}

function fileSize(path: string): number {
  try {
    return statSync(path).size
  } catch {
    return 0
  }
}
