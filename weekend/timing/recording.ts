import { createHash, randomUUID } from 'node:crypto'
import { glob, mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import { FEED_LEAD_MS, type Session } from '../session/calendar.ts'
import { type Feed, type FeedOptions, prepareFeed } from '../session/feed/feed.ts'
import { TOPICS, type Topic } from '../session/feed/messages.ts'
import { DEFAULT_SEED } from '../session/plans.ts'
import { runInTurns, type Steps } from '../session/steps.ts'
import { clockText } from '../session/texts.ts'

const BYTE_ORDER_MARK = '\uFEFF'
const CACHE_LIFETIME_MS = 24 * 3_600_000

const WEEKEND_DIRECTORY = resolve(import.meta.dirname, '..')
const DEFAULT_CACHE_DIRECTORY = resolve(WEEKEND_DIRECTORY, '../.local/weekend/recordings')

/** The archive files of one session. Each is written once, and then kept on disk for other runs. */
export class Recording {
  readonly #session: Session
  readonly #seed: number
  readonly #cacheDirectory: string
  readonly #options: FeedOptions
  readonly #files = new Map<Topic, Promise<Buffer>>()
  #folder: Promise<string> | undefined
  #feed: Promise<Feed> | undefined

  constructor(
    session: Session,
    seed = DEFAULT_SEED,
    cacheDirectory = DEFAULT_CACHE_DIRECTORY,
    options: FeedOptions = {},
  ) {
    this.#session = session
    this.#seed = seed
    this.#cacheDirectory = cacheDirectory
    this.#options = options
  }

  /** A topic that the session doesn't have gives a file without lines. */
  getFile(topic: Topic): Promise<Buffer> {
    const file = this.#files.get(topic) ?? this.#readOrWrite(topic)
    this.#files.set(topic, file)
    return file
  }

  /** The text of every file, byte order mark included, by its name. */
  async getTexts(): Promise<Record<string, string>> {
    const texts = TOPICS.map(async (topic) => [
      fileNameOf(topic),
      String(await this.getFile(topic)),
    ])
    return Object.fromEntries(await Promise.all(texts))
  }

  async #readOrWrite(topic: Topic): Promise<Buffer> {
    this.#folder ??= this.#prepareFolder()
    const file = join(await this.#folder, fileNameOf(topic))
    const kept = await readFile(file).catch(() => undefined)
    if (kept) return kept

    const content = await this.#write(topic)
    // Weekends side by side write the same bytes, and each sees a whole file or none.
    const draft = `${file}.${randomUUID()}`
    await writeFile(draft, content)
      .then(() => rename(draft, file))
      .catch((error) => console.warn('[weekend] could not keep an archive file:', error))
    return content
  }

  async #write(topic: Topic): Promise<Buffer> {
    this.#feed ??= prepareFeed(
      this.#session,
      this.#seed,
      (ms) => this.#session.startTs + ms,
      this.#options,
    )
    return runInTurns(writeLines(await this.#feed, topic))
  }

  /** Named after all that the files depend on, the code included, so that none is ever stale. */
  async #prepareFolder(): Promise<string> {
    const hash = createHash('sha256').update(
      JSON.stringify([this.#session, this.#seed, this.#options]),
    )
    const sources = glob(['session/**/*.ts', 'timing/recording.ts'], { cwd: WEEKEND_DIRECTORY })
    for (const source of (await Array.fromAsync(sources)).sort()) {
      hash.update(await readFile(join(WEEKEND_DIRECTORY, source)))
    }
    const folder = join(this.#cacheDirectory, hash.digest('hex').slice(0, 20))
    if (await mkdir(folder, { recursive: true })) await removeOldFolders(this.#cacheDirectory)
    return folder
  }
}

export function fileNameOf(topic: Topic): string {
  return `${topic}.jsonStream`
}

function* writeLines(feed: Feed, topic: Topic): Steps<Buffer> {
  const lines = [BYTE_ORDER_MARK]
  for (const { atMs, data } of feed.ofTopic(topic)) {
    lines.push(`${clockText(atMs + FEED_LEAD_MS)}${JSON.stringify(data)}\r\n`)
    yield
  }
  return Buffer.from(lines.join(''))
}

async function removeOldFolders(directory: string): Promise<void> {
  for (const name of await readdir(directory)) {
    const folder = join(directory, name)
    // Another weekend may have removed it just now.
    const stats = await stat(folder).catch(() => undefined)
    if (stats && Date.now() - stats.mtimeMs > CACHE_LIFETIME_MS) {
      await rm(folder, { recursive: true, force: true })
    }
  }
}
