/*
 * Feeds RadioGate synthetic sound block by block and checks what it reports and how loud its
 * output ends up. Table rows go through `play`, which chains passages into one gate so that the
 * state left by one carries into the next. The detector input stays empty, so the gate correlates
 * the full input instead. The last test counts meter records and checks disposal.
 */
import { expect, test } from 'vitest'
import { RadioGate } from './RadioGate.ts'
import type { RadioGateOptions, RadioGateReport } from './radioGateProtocol.ts'

type Signal = (frame: number) => readonly number[]
type Passage = readonly [signal: Signal, seconds: number]

const SAMPLE_RATE = 44_100
const BLOCK = 128

/**
 * Pseudo-random but repeatable: the same frame and seed give the same sample, between -0.05 and
 * 0.05. Different seeds give the two channels noise that hardly correlates.
 */
const hiss = (frame: number, seed: number) => 0.05 * ((43_758.5453 * Math.sin(frame * seed)) % 1)
const speech = (frame: number) => 0.3 * Math.sin((2 * Math.PI * 700 * frame) / SAMPLE_RATE)
const noise: Signal = (frame) => [hiss(frame, 12.9898), hiss(frame, 78.233)]
const voice: Signal = (frame) => noise(frame).map((sample) => sample + speech(frame))
const mono: Signal = (frame) => [speech(frame), speech(frame)]
const oneChannel: Signal = (frame) => [hiss(frame, 12.9898)]
const silence: Signal = () => [0, 0]
const scaled =
  (signal: Signal, factor: number): Signal =>
  (frame) =>
    signal(frame).map((sample) => sample * factor)

/** Returns what the gate reported, and by how much it scaled the last sample that wasn't 0. */
function play(passages: readonly Passage[], options: Partial<RadioGateOptions> = {}) {
  const reports: string[] = []
  // With `openEvents` on, the constructor itself reports the initial state, which is why each
  // expected list starts with 'closed'.
  const gate = new RadioGate(SAMPLE_RATE, { openEvents: true, ...options }, (report) => {
    reports.push(report.type === 'open' ? (report.open ? 'open' : 'closed') : String(report.type))
  })
  const output = [new Float32Array(BLOCK), new Float32Array(BLOCK)] as const
  let gain = 1
  for (const [signal, seconds] of passages) {
    // Frames restart at 0 for each passage, and a started block is played whole: 0.2 s is 8820
    // frames, so 69 blocks.
    for (let start = 0; start < seconds * SAMPLE_RATE; start += BLOCK) {
      const frames = Array.from({ length: BLOCK }, (_, index) => signal(start + index))
      const input = signal(0).map((_, channel) =>
        Float32Array.from(frames, (frame) => frame[channel] ?? 0),
      )
      gate.process(input, [], output)
      const last = input.at(-1)?.at(-1)
      // The gain ramp reaches its target on a block's last sample, so this quotient is the gate's
      // current gain. A last sample of 0 is skipped, as it can't be divided by.
      if (last) gain = Number(output[1].at(-1)) / last
    }
  }
  return { reports: reports.join(), gain: Math.round(gain * 100) / 100 }
}

// biome-ignore format: a table
test.each<[name: string, passages: Passage[], options: Partial<RadioGateOptions>, reports: string, gain: number]>([
  ['noise alone is turned down', [[noise, 2]], {}, 'closed', 0.1],
  ['a voice in noise opens it', [[noise, 2], [voice, 0.2]], {}, 'closed,open', 1],
  ['it closes after the voice', [[voice, 0.2], [noise, 3]], { closedGain: 0.35 }, 'closed,open,closed', 0.35],
  ['a short pause in speech leaves it open', [[voice, 0.2], [noise, 0.4], [voice, 0.1]], {}, 'closed,open', 1],
  ['silence leaves it open', [[voice, 0.2], [scaled(noise, 0.001), 1], [silence, 3]], { openRho: 0.3 }, 'closed,open', 1],
  ['a whisper below the floor is silence', [[scaled(voice, 0.002), 2]], {}, 'closed', 0.1],
  ['the floor follows the volume', [[scaled(voice, 0.002), 2]], { inputVolume: 0.01 }, 'closed,open', 1],
  ['mono is not reported early', [[mono, 44]], {}, 'closed,open', 1],
  ['mono is reported once', [[mono, 49]], {}, 'closed,open,mono', 1],
  ['one channel passes unchanged', [[oneChannel, 1]], {}, 'closed', 1],
  ['in bypass the volume stays', [[noise, 2]], { bypass: true }, 'closed', 1],
  ['settings that are no numbers fall back', [[noise, 2]], { closedGain: Number.NaN }, 'closed', 0.1],
])('%s', (_name, passages, options, reports, gain) => {
  expect(play(passages, options)).toEqual({ reports, gain })
})

test('it meters at the rate asked for, and stops when disposed', () => {
  const reports: RadioGateReport[] = []
  const gate = new RadioGate(12_800, {}, (report) => reports.push(report))
  const block = [new Float32Array(BLOCK), new Float32Array(BLOCK)]
  gate.receive({ type: 'metering', hz: 20 })
  // At 12,800 Hz, 20 records a second means one per 640 frames, or 5 blocks. The first block
  // reports at once, then blocks 6, 11 and so on up to 96, which makes 20.
  for (let count = 0; count < 100; count++) gate.process(block, [], block)
  expect(reports).toHaveLength(20)

  gate.receive({ type: 'dispose' })
  expect(gate.process(block, [], block)).toBe(false)
})
