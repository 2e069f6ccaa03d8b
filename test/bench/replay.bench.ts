import { fork } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { type Benchmark, measureInTurns, median } from '../support/benchmark.ts'
import { readRecordedRace } from './replay/archiveFiles.ts'

const FRAME_MS = 17

export const measure: Benchmark = async () => {
  const files = await readRecordedRace()
  const slowestSeeksMs: number[] = []

  /** A process of its own each time, so that neither side inherits a heap or warm code. */
  async function run(script: string): Promise<number> {
    const child = fork(join(import.meta.dirname, 'replay', script), { serialization: 'advanced' })
    child.send(files)
    const [{ loadMs, slowestSeekMs }] = await once(child, 'message')
    if (slowestSeekMs !== undefined) slowestSeeksMs.push(slowestSeekMs)
    return loadMs
  }

  const loading = await measureInTurns(
    5,
    () => run('loadAndSeek.ts'),
    () => run('parseOnly.ts'),
  )
  return [
    {
      subject: 'loading a recorded race, download left out',
      against: 'inflating, parsing and keeping the same bytes',
      ...loading,
      unit: 'ms',
      aimBelow: 1.3,
    },
    {
      subject: 'the slowest of 500 seeks, from the tick to the folded state',
      measured: median(slowestSeeksMs),
      against: 'one frame',
      baseline: FRAME_MS,
      unit: 'ms',
      aimBelow: 1,
    },
  ]
}
