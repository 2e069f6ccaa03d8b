/*
 * Feeds the monitor made-up samples and events on a simulated clock and compares the formatted
 * lines with the expected ones. Each step changes only what its case is about, on top of a healthy
 * sample that advances by itself. The table covers single events, and the last test the periodic
 * summary.
 */
import { expect, test } from 'vitest'
import { formatPlaybackHealthEvent, formatPlaybackHealthSummary } from './healthLines.ts'
import type { PlaybackHealthEvent, PlaybackSample } from './healthRecords.ts'
import { PlaybackHealthMonitor } from './PlaybackHealthMonitor.ts'

type Step =
  | Partial<PlaybackSample>
  | ((monitor: PlaybackHealthMonitor, wallMs: number) => PlaybackHealthEvent[])

/**
 * In seconds, so the row that adds 0.05 moves the mapping from 07.250 to 07.300.
 */
const MAPPING = Date.parse('2026-07-05T14:03:07.250Z') / 1000
const PREFIX = '[playback-health] 1025 MAIN: '

/** Plays one healthy sample and then the steps, each sample a second after the last. */
function run(steps: readonly Step[], windowMs?: number): string[] {
  const monitor = new PlaybackHealthMonitor(windowMs)
  const lines: string[] = []
  let second = 0
  // The empty step in front gives the monitor a healthy sample at 7000 ms to compare the first
  // real step with.
  for (const step of [{}, ...steps]) {
    const wallMs = 7000 + 1000 * second
    // Function steps run 100 ms after the last sample, at 7100 for the first, and don't advance
    // `second`. Several in a row share that time.
    const { events, summary } =
      typeof step === 'function'
        ? { events: step(monitor, wallMs - 900), summary: undefined }
        : monitor.addSample({ ...healthySample(second++), wallMs, ...step })
    lines.push(...events.map((event) => formatPlaybackHealthEvent('1025 MAIN', event)))
    if (summary) lines.push(formatPlaybackHealthSummary('1025 MAIN', summary))
  }
  return lines.map((line) => line.replace(PREFIX, ''))
}

/**
 * Playhead and frame counts grow with `second`; the rest stands still. One dropped frame in 25
 * each second gives the summary's 2/50 (4%).
 */
function healthySample(second: number): Omit<PlaybackSample, 'wallMs'> {
  return {
    currentTime: 500 + second,
    playbackRate: 1,
    paused: false,
    seeking: false,
    buffering: false,
    latency: 30.2,
    latencySource: 'pdt',
    pdtLatency: 30.2,
    edgeLatency: 24,
    seekRangeStart: 230,
    seekRangeEnd: 524,
    pdtMapping: MAPPING,
    targetLatency: 30,
    trackerEnabled: true,
    bufferAhead: 8,
    droppedFrames: 40 + second,
    totalFrames: 900 + 25 * second,
    height: 720,
    codec: 'avc1',
    frameRate: 25,
    clockOffsetMs: -120,
  }
}

/**
 * The buffer decides the kind of stall: 2 s is reported as a decoder stall, while 0.4 s counts as
 * a network one in the summary.
 */
const waiting =
  (bufferAhead: number): Step =>
  (monitor, now) =>
    monitor.recordWaiting(now, bufferAhead)
const seek =
  (diff: number): Step =>
  (monitor, now) =>
    monitor.recordTrackerSeek(now, diff)
/**
 * An absolute position in place of 500 + second. As the first step, 500.8 means 0.8 s played in
 * one second, the speed 0.80 of the expected lines.
 */
const at = (currentTime: number): Step => ({ currentTime })

// biome-ignore format: a table
test.each<[name: string, steps: Step[], lines: string[]]>([
  ['one slow second is no stall', [at(500.8), at(501.8)], []],
  ['a slow run is one stall', [at(500.8), at(501.6), at(502.4)],
    ['decoder stall (media clock lagging), rate 1.00, speed 0.80, buffer 8.0s, dropped 2, latency 30.2']],
  ['waiting after a slow second is a stall at once', [at(500.8), waiting(2)],
    ['decoder stall (waiting with media buffered), rate 1.00, speed 0.80, buffer 2.0s, latency 30.2']],
  ['waiting after which the playhead keeps up is none', [waiting(2), {}, {}], []],
  ['waiting after which it stands is confirmed', [waiting(2), at(500.1), at(500.2)],
    ['decoder stall (waiting with media buffered), rate 1.00, speed 0.10, buffer 2.0s, latency 30.2']],
  ['a seek of the tracker cancels that', [waiting(2), seek(-1.2), at(500.1), at(500.2)],
    ['tracker seek -1.2s (latency 30.2, target 30.0)']],
  ['the clock offset counts from 50 ms', [{ clockOffsetMs: -71 }, { clockOffsetMs: -21 }],
    ['clock offset changed -71ms -> -21ms, latency 30.2 -> 30.2']],
  ['a latency jump that the playhead explains is no split', [{ currentTime: 498, pdtLatency: 33.2 }], []],
  ['any other is', [{ pdtLatency: 33.2 }],
    ['latency split, pdt +3.00s edge +0.00s, pdt mapping 14:03:07.250Z -> 14:03:07.250Z, playhead 501.00, seek range 230.00-524.00']],
  ['a moved mapping is reported in place of its split', [{ pdtLatency: 33.2, pdtMapping: MAPPING + 0.05 }],
    ['pdt mapping moved +0.050s, 14:03:07.250Z -> 14:03:07.300Z, playhead 501.00']],
])('%s', (_name, steps, lines) => {
  // Whole lists are compared, so a surplus line fails too. In the offset row, -120 to -71 is 49 ms
  // and silent, and -71 to -21 is 50 ms and reported. In the row that the playhead explains, 498
  // is 3 s behind the expected 501, just as much as the latency grew.
  expect(run(steps)).toEqual(lines)
})

test('a summary covers its own window only', () => {
  // Samples come at 7000 to 11000 ms, so windows of 2000 ms end at 9000 and 11000. The stall and
  // both seeks fall at 7100, and the second summary must count none of them.
  const lines = run([waiting(0.4), seek(0.5), seek(0), {}, { pdtLatency: 30.9 }, {}, {}], 2000)
  expect(lines.slice(1)).toEqual([
    'latency pdt 30.9 (30.2-30.9) edge 24.0 (24.0-24.0) target 30.0 (tracker on pdt), rate <1 0s =1 2s >1 0s, speed 1.00 (min 1.00, slow 0s), dropped 2/50 (4%), stalls 0 decode 1 network, tracker seeks 2 (+0.5s +0.0s), refused seeks 0, latency splits 0, pdt mapping changes 0, 720p avc1 25fps, buffer 8.0s, clock offset -120ms (0 changes)',
    expect.stringContaining('stalls 0 decode 0 network, tracker seeks 0,'),
  ])
})
