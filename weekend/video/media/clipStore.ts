import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readFile, rename, rm } from 'node:fs/promises'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { type Recipe, runFfmpeg } from './ffmpeg.ts'
import { type Clip, splitClip } from './fragments.ts'

/**
 * Makes each clip when it is first asked for, and keeps it in memory and on disk.
 *
 * A file is named after its recipe, so a changed picture never meets an old file, and it is moved
 * into place whole, so weekends that make the same clip at once don't disturb each other.
 */
export class ClipStore {
  readonly #directory: string
  readonly #clips = new Map<string, Promise<Clip>>()
  readonly #stopping = new AbortController()
  readonly #waiting: (() => void)[] = []
  #freeEncoders = Math.max(2, Math.floor(availableParallelism() / 2))

  constructor(directory: string) {
    this.#directory = directory
  }

  /** `name` stands for the recipe, which is only written when the name is new. */
  get(name: string, writeRecipe: () => Recipe): Promise<Clip> {
    let clip = this.#clips.get(name)
    if (!clip) {
      clip = this.#load(writeRecipe())
      this.#clips.set(name, clip)
      clip.catch(() => this.#clips.delete(name))
    }
    return clip
  }

  get isStopped(): boolean {
    return this.#stopping.signal.aborted
  }

  async stop(): Promise<void> {
    this.#stopping.abort()
    await Promise.allSettled(this.#clips.values())
  }

  async #load(recipe: Recipe): Promise<Clip> {
    const hash = createHash('sha256').update(JSON.stringify(recipe)).digest('hex').slice(0, 24)
    const file = join(this.#directory, `${hash}.mp4`)
    if (!existsSync(file)) await this.#inTurn(() => this.#make(recipe, file))
    return splitClip(await readFile(file))
  }

  async #make(recipe: Recipe, file: string): Promise<void> {
    // Another weekend may have made it while this one waited.
    if (existsSync(file)) return
    this.#stopping.signal.throwIfAborted()
    await mkdir(this.#directory, { recursive: true })
    const workshop = await mkdtemp(join(this.#directory, 'making-'))
    try {
      await rename(await runFfmpeg(recipe, workshop, this.#stopping.signal), file)
    } finally {
      await rm(workshop, { recursive: true, force: true })
    }
  }

  async #inTurn(work: () => Promise<void>): Promise<void> {
    if (this.#freeEncoders > 0) this.#freeEncoders--
    else await new Promise<void>((resolve) => this.#waiting.push(resolve))
    try {
      await work()
    } finally {
      const next = this.#waiting.shift()
      if (next) next()
      else this.#freeEncoders++
    }
  }
}
