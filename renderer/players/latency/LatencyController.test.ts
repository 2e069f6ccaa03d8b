/*
 * Runs the latency controller against a fake video element and a fake engine, on fake timers. A
 * test builds a player at a known distance from its target, lets ticks pass or plays the user's
 * part, and then reads the position, the speed, the reported states or the announced seeks. The
 * playhead and the stream's edge don't move by themselves, so the numbers can be worked out by
 * hand. The controller begins to watch for seeks at its first tick, so a test has to let one pass
 * before it sends a seek.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { setClockOffsetMs } from '../../../shared/clockOffset.ts'
import {
  LatencyController,
  type LatencySettings,
  type LatencyState,
  type TrackerSeekEvent,
} from './LatencyController.ts'
import type { PlayerHandle } from './liveLatency.ts'

const TARGET = 30
const EDGE = 300
/**
 * Equals the controller's own interval, so advancing by it runs one round of sleep check, seek
 * watch and steering.
 */
const TICK_MS = 250

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

class FakeVideo extends EventTarget {
  paused = false
  seeking = false
  readyState = 4
  /** No seek leads further. */
  seekableEnd = EDGE
  #currentTime: number
  #playbackRate = 1

  constructor(currentTime: number) {
    super()
    this.#currentTime = currentTime
  }

  get currentTime(): number {
    return this.#currentTime
  }

  /**
   * Cuts a position off at the end, as an element does that knows only an old live edge: with
   * `seekableEnd` at 271, a seek to 274 lands on 271.
   */
  set currentTime(position: number) {
    this.#currentTime = Math.min(position, this.seekableEnd)
  }

  get playbackRate(): number {
    return this.#playbackRate
  }

  set playbackRate(rate: number) {
    this.#playbackRate = rate
    // The event comes after the rate has changed, so a listener reads whatever rate is set by
    // then. Under fake timers it waits until a test advances them.
    setTimeout(() => this.dispatchEvent(new Event('ratechange')))
  }
}

/** A live player that stands `latencyDiff` seconds behind its target; its edge is 4 s old. */
function track(latencyDiff: number, settings?: Partial<LatencySettings>) {
  // A difference of 5 puts the playhead at 300 - 30 - 5 = 265, which is 35 s behind the edge.
  const video = new FakeVideo(EDGE - TARGET - latencyDiff)
  const stream = { isLive: true, isBuffering: false, start: 0, bufferEnd: EDGE }
  // The package holds a player that waits for data at the rate 0, and then gives it the last rate that it knows of.
  let knownRate = 1
  video.addEventListener('ratechange', () => {
    // A rate of 0 is skipped, so the speed from before the wait survives it.
    knownRate = video.playbackRate || knownRate
  })
  const player = Object.assign(new EventTarget(), {
    isDynamic: () => stream.isLive,
    isBuffering: () => stream.isBuffering,
    getPlaybackRate: () => knownRate,
    trickPlay(rate: number) {
      // The engine knows this rate at once, whereas a rate set on the element reaches it only with
      // the event.
      knownRate = rate
      video.playbackRate = rate
    },
    seekRange: () => ({ start: stream.start, end: EDGE }),
    getBufferedInfo: () => ({ total: [{ start: 0, end: stream.bufferEnd }] }),
    // Real-time latency comes out as 304 - currentTime, so it is 4 s more than the latency to the
    // edge, whatever the clock says.
    getPlayheadTimeAsDate: () => new Date(Date.now() - (EDGE + 4 - video.currentTime) * 1000),
  })
  const states: LatencyState[] = []
  const controller = new LatencyController(
    { enabled: true, userDisengaged: false, targetLatency: TARGET },
    {
      getInstance: () => ({ player, video }) as unknown as PlayerHandle,
      getSettings: () => ({
        precision: 0.075,
        seekThreshold: 10,
        seekToCatchUp: true,
        actual: false,
        ...settings,
      }),
      onStateChange: (state) => states.push(state),
    },
  )
  const seeks: TrackerSeekEvent[] = []
  controller.actions.subscribeToTrackerSeeks((event) => seeks.push(event))
  // `start` returns its remover, which stops the interval and the listeners when the test ends.
  onTestFinished(controller.start())

  function seekBy(seconds: number): void {
    video.currentTime += seconds
    // Must be set before the `timeupdate`, or the jump detector would take the new position as its
    // starting point and measure 0 seconds.
    video.seeking = true
    // As from the seek bar, which pauses first.
    video.dispatchEvent(new Event('timeupdate'))
    video.dispatchEvent(new Event('seeking'))
    // Steering skips a video that is seeking, so later ticks would do nothing if this stayed true.
    video.seeking = false
  }
  return { ...controller.actions, player, video, stream, states, seeks, seekBy }
}

// Up to the precision of 0.075 the rate is 1, below 0.5 s the step is 0.1, and from there it is
// 0.2. Past the threshold of 10 each second adds 0.02: 12 gives 0.2 + 2 * 0.02 = 0.24. At 100 the
// sum would be 2, so the cap of 0.5 applies.
test.each([
  [0.05, 1],
  [0.3, 1.1],
  [-0.3, 0.9],
  [5, 1.2],
  [10, 1.2],
  [12, 1.24],
  [-12, 0.76],
  [100, 1.5],
])('%f s behind the target, a player that may not seek runs at %f', (latencyDiff, rate) => {
  // Starting 7 s behind brings the rate to 1.2 first, so the case within the precision shows a
  // return to 1 and not just an untouched rate.
  const { video } = track(7, { seekToCatchUp: false })
  vi.advanceTimersByTime(TICK_MS)
  video.currentTime = EDGE - TARGET - latencyDiff
  vi.advanceTimersByTime(TICK_MS)
  expect(video.playbackRate).toBeCloseTo(rate)
})

// Without the preparation, a difference of 5 would set the rate to 1.2 in this one tick.
test.each<[string, (tracked: ReturnType<typeof track>) => unknown]>([
  ['is paused', ({ video }) => Object.assign(video, { paused: true })],
  ['is buffering', ({ stream }) => Object.assign(stream, { isBuffering: true })],
  ['plays a recording', ({ stream }) => Object.assign(stream, { isLive: false })],
  ['has no target', ({ setTargetLatency }) => setTargetLatency(0)],
])('a player that %s is left alone', (_name, prepare) => {
  const tracked = track(5)
  prepare(tracked)
  vi.advanceTimersByTime(TICK_MS)
  expect(tracked.video).toMatchObject({ playbackRate: 1, currentTime: EDGE - TARGET - 5 })
})

// The playhead starts at 258. With the buffer ending at 260, the goal of 270 isn't buffered and
// the lead of 2 s is added. By real time the latency is 46, so the goal is 258 + 46 - 30 = 274.
test.each<[string, bufferEnd: number, actual: boolean, position: number]>([
  ['within the buffer', EDGE, false, EDGE - TARGET],
  ['2 s further where it has to fetch first', EDGE - 40, false, EDGE - TARGET + 2],
  ['by real time', EDGE, true, EDGE - TARGET + 4],
])('a large difference is sought once: %s', (_name, bufferEnd, actual, position) => {
  const { video, stream, seeks } = track(12, { actual })
  stream.bufferEnd = bufferEnd
  // Further ticks show that the seek isn't repeated: what is left afterwards, at most 2 s, is a
  // matter for the speed.
  vi.advanceTimersByTime(3 * TICK_MS)
  expect(video.currentTime).toBe(position)
  expect(seeks).toEqual([{ seeked: true, latencyDiff: actual ? 16 : 12 }])
})

test.each<[string, (tracked: ReturnType<typeof track>) => unknown, position: number]>([
  ['seeks to its target as soon as its element lets it', () => {}, 274],
  ['stays if the user had paused it', ({ video }) => Object.assign(video, { paused: true }), 269],
  ['stays if the user had moved it back', ({ seekBy }) => seekBy(-40), 229],
])('after a sleep, a player %s', (_name, prepare, position) => {
  // At 269 the real-time latency is 35. That difference of 5 is below the normal threshold of 10,
  // so a seek can come only from the lower threshold of 1 after a sleep.
  const tracked = track(1, { actual: true })
  const { video } = tracked
  vi.advanceTimersByTime(TICK_MS)
  prepare(tracked)
  // Moves the clock without firing timers, so the next tick finds a gap of 6250 ms, above the 5000
  // that count as a sleep.
  vi.setSystemTime(Date.now() + 6000)
  // The seek to 274 stops at 271, more than the tolerated second short. It counts as failed, and
  // the controller stays ready to try again.
  video.seekableEnd = 271
  vi.advanceTimersByTime(TICK_MS)
  // After its wait for data, the package brings the last speed back.
  Object.assign(video, { paused: false, playbackRate: 1.2, seekableEnd: EDGE })
  vi.advanceTimersByTime(2 * TICK_MS)
  expect(video.currentTime).toBe(position)
})

test("a target outside the stream's window moves nothing, ends the catching up and is reported", () => {
  const { video, stream, seeks, setTargetLatency } = track(-5)
  // The window now starts at 265, while a target of 40 would need position 260. The difference of
  // -15 is past the threshold, so a seek is tried and refused, and the rate of 0.8 from the first
  // tick is reset before the report.
  stream.start = EDGE - 35
  vi.advanceTimersByTime(TICK_MS)
  setTargetLatency(40)
  vi.advanceTimersByTime(TICK_MS)
  expect(video).toMatchObject({ currentTime: EDGE - 25, playbackRate: 1 })
  expect(seeks).toEqual([
    {
      seeked: false,
      latencyDiff: -15,
      latency: 25,
      targetLatency: 40,
      playbackRate: 1,
      seekRange: { start: 265, end: EDGE },
    },
  ])
})

test("the user's seek of a second or more ends the tracking until the return to live", () => {
  const { video, states, seekBy, returnToLive, getLiveLatency } = track(5)
  vi.advanceTimersByTime(TICK_MS)
  seekBy(-0.5)
  expect(states).toEqual([])

  seekBy(-60)
  vi.advanceTimersByTime(TICK_MS)
  expect(states.at(-1)).toMatchObject({ enabled: false, userDisengaged: true })
  // The playhead started 35 s behind the edge, and both seeks together add 60.5.
  expect([video.playbackRate, getLiveLatency()]).toEqual([1, TARGET + 65.5])

  returnToLive()
  expect(states.at(-1)).toMatchObject({ enabled: true, userDisengaged: false })
  expect(getLiveLatency(true)).toBe(TARGET)
})

test('a player that loses its target while catching up goes on at the normal speed', () => {
  const { video, setTargetLatency } = track(5)
  vi.advanceTimersByTime(TICK_MS)
  setTargetLatency(0)
  vi.advanceTimersByTime(TICK_MS)
  expect(video.playbackRate).toBe(1)
})

test('a speed that the user has chosen stays until the return to live', () => {
  // The return to live aims by real time. Measured to the edge, the player would then be 4 s too
  // near and the next tick would slow it to 0.8, not leave it at 1.
  const { video, states, returnToLive } = track(5, { actual: true })
  vi.advanceTimersByTime(TICK_MS)
  video.playbackRate = 1.5
  vi.advanceTimersByTime(2 * TICK_MS)
  expect(states.at(-1)).toMatchObject({ enabled: false, userDisengaged: true })
  expect(video.playbackRate).toBe(1.5)

  returnToLive()
  // Turning the tracking on adopts the 1.5 as the controller's own rate. Otherwise the first tick
  // would take it for a new choice and disengage again.
  vi.advanceTimersByTime(2 * TICK_MS)
  expect(states.at(-1)).toMatchObject({ enabled: true, userDisengaged: false })
  expect(video.playbackRate).toBe(1)
})

test('a wait for data that begins as the speed changes does not end the tracking', () => {
  const { player, video, states } = track(5)
  vi.advanceTimersByTime(TICK_MS)
  video.currentTime += 4.7
  vi.advanceTimersByTime(TICK_MS)
  // The event for the change to 1.1 is still pending and will now read 0. The engine knows of 1.1
  // only through `trickPlay`; with the rate set on the element alone, it would bring back 1.2,
  // which would pass for the user's choice.
  video.playbackRate = 0
  vi.advanceTimersByTime(TICK_MS / 2)
  video.playbackRate = player.getPlaybackRate()
  vi.advanceTimersByTime(TICK_MS)
  expect(states).toEqual([])
  expect(video.playbackRate).toBe(1.1)
})

test("the actual latency goes by the service's clock, not by this machine's", () => {
  setClockOffsetMs(-1500)
  // The offset is held outside the tracked player, so it has to be reset for the tests that
  // follow.
  onTestFinished(() => setClockOffsetMs(0))
  expect(track(0).getLiveLatency(true)).toBe(TARGET + 4 - 1.5)
})

test.each([
  [true, EDGE - 45],
  [false, EDGE - TARGET],
])('a player that syncs by speed seeks while paused (%s)', (paused, position) => {
  const { video, syncToLatency } = track(0, { syncsBySpeed: true })
  Object.assign(video, { paused })
  syncToLatency(45)
  expect(video.currentTime).toBe(position)
})

// The step moves both latencies, to 93 and 33 in the first case. Those are more than 5 s apart, so
// the return takes 33. In the second, 37 and 33 are close enough to keep 37.
test.each([
  ['what the user wants', 92, 32, 33],
  ['the others, if the sync came from a player near live', 36, 32, 37],
  ['the others, if the timing led the sync', 92, undefined, 93],
])(
  'after a sync and a step, the return to live leads to %s',
  (_name, latency, wanted, expected) => {
    const { syncToLatency, setTargetLatency, returnToLive, getLiveLatency } = track(0)
    syncToLatency(latency, wanted)
    setTargetLatency((target) => target + 1)
    returnToLive()
    expect(getLiveLatency(true)).toBe(expected)
  },
)

test("only the first seek after the tracker's own is taken for its own", () => {
  const { states, seekBy, syncToLatency, getLiveLatency } = track(0)
  vi.advanceTimersByTime(TICK_MS)
  syncToLatency(45)
  // Moves nothing, but delivers the event of the sync's seek, which uses up the controller's
  // memory of it. The clock stands still, so the next seek falls within the same second and still
  // counts as the user's.
  seekBy(0)
  expect([states.at(-1)?.enabled, getLiveLatency()]).toEqual([true, 45])
  seekBy(2)
  expect(states.at(-1)?.enabled).toBe(false)
})

test("the tracker's own seek isn't taken for the user's when its event comes late", () => {
  // Position 296 is 26 s too near the edge, so the first tick seeks to 270. After 2 s the time
  // window has passed, and the event is recognised by its position, 270.2, within a second of that
  // goal.
  const { states, seekBy } = track(-26)
  vi.advanceTimersByTime(TICK_MS)
  vi.advanceTimersByTime(2000)
  seekBy(0.2)
  expect(states).toEqual([])
})

test("the engine's jump over a gap isn't taken for the user's, however wide it is", () => {
  const { player, video, states, seekBy } = track(5)
  vi.advanceTimersByTime(TICK_MS)
  video.currentTime += 1.9
  // Has to come before `seeking`: it moves the detector's starting point, so the jump then
  // measures 0 seconds.
  player.dispatchEvent(new Event('gapjumped'))
  video.dispatchEvent(new Event('seeking'))
  expect(states).toEqual([])
  seekBy(1.9)
  expect(states.at(-1)?.enabled).toBe(false)
})

test("the engine's seek to its starting point isn't taken for the user's", () => {
  const { video, states, seekBy } = track(EDGE - TARGET)
  // The ready state must be low before the first tick, when the detector reads it. Being paused
  // keeps the controller from seeking over the 270 s itself.
  Object.assign(video, { paused: true, readyState: 1 })
  vi.advanceTimersByTime(TICK_MS)
  seekBy(EDGE - 2)
  expect(states).toEqual([])
})
