/*
 * Measures how fast the timing engine loads, seeks and catches up in a recorded race. Child
 * processes do the work and report times: one script drives the engine, the other only inflates
 * and parses the same bytes. The comparison of loading has to run first, since its engine runs
 * also fill the list from which the other three results take their medians.
 */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { ENGINE_EXEC_ARGV } from '../../shared/liveTiming/engineProtocol.ts'
import { type Benchmark, measureInTurns, median } from '../support/benchmark.ts'
import { readRecordedRace } from './replay/archiveFiles.ts'

const FRAME_MS = 17
const HALF_A_TICK_MS = 50

export const measure: Benchmark = async () => {
  const files = await readRecordedRace()
  const engineRuns: Record<'slowestSeekMs' | 'catchUpMs' | 'longestTurnMs', number>[] = []

  /** A process of its own each time, so that neither side inherits a heap or warm code. */
  async function run(script: string, execArgv: readonly string[] = []): Promise<number> {
    // The default JSON serialization would not bring a Map of byte arrays across intact.
    const child = fork(join(import.meta.dirname, 'replay', script), {
      serialization: 'advanced',
      execArgv: [...execArgv],
    })
    child.send(files)
    const [{ loadMs, ...others }] = await once(child, 'message')
    // Only the engine's script reports seeks. The parsing script sends a line count instead, and
    // its runs stay out of the list.
    if ('slowestSeekMs' in others) engineRuns.push(others)
    return loadMs
  }

  const loading = await measureInTurns(
    5,
    () => run('loadAndSeek.ts', ENGINE_EXEC_ARGV),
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
      measured: median(engineRuns.map(({ slowestSeekMs }) => slowestSeekMs)),
      against: 'one frame',
      baseline: FRAME_MS,
      unit: 'ms',
      aimBelow: 1,
    },
    {
      subject: "catching up the whole race's telemetry, with the circuit",
      measured: median(engineRuns.map(({ catchUpMs }) => catchUpMs)),
      against: 'inflating, parsing and keeping the same bytes',
      baseline: loading.baseline,
      unit: 'ms',
      aimBelow: 1,
    },
    {
      subject: 'its longest turn',
      measured: median(engineRuns.map(({ longestTurnMs }) => longestTurnMs)),
      against: 'half a tick',
      baseline: HALF_A_TICK_MS,
      unit: 'ms',
      aimBelow: 1,
    },
  ]
}
