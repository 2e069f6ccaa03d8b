/*
 * Exercises the sync hook in both directions with a live window: a player's sync must become a
 * delay command, and the "s" key must send the window's own latency to the players. `open` builds
 * the window with a fixed time, a recorded `command` and canned answers for the sync channels; the
 * tests then emit syncs or press the key and compare what went out.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setClockOffsetMs } from '../../../shared/clockOffset.ts'
import type { Config } from '../../../shared/config/config.ts'
import { SyncManagerChannel } from '../../../shared/ipc/syncManager.ts'
import { type EngineView, emptyEngineView } from '../../../shared/liveTiming/engineView.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { pressKey, renderPage } from '../../../test/support/pages.tsx'
import { f1rv } from '../../bridge/bridge.ts'
import { useTimingSync } from './useTimingSync.ts'

const { LIVE_SYNC, SUBSCRIBE, SYNC } = SyncManagerChannel
const NOW = 1_800_000_000_000
const WITH_OFFSETS = { sync_offsets: { sync_offsets: [{ streamData: {}, diff: 1 }] } }

function LiveWindow({ view }: { view: EngineView }) {
  useTimingSync('live', view)
  return (
    <>
      <input type="range" />
      <input type="text" />
    </>
  )
}

/** A window with a delay of 20 s on a feed that is 0.7 s late, on a machine whose clock is 3 s slow. */
async function open(reply?: SyncData, config?: Partial<Config>, buffering = false) {
  // Without fake timers this changes only `Date`, so real timers and promises go on as usual.
  vi.setSystemTime(NOW)
  setClockOffsetMs(3000)
  onTestFinished(() => {
    setClockOffsetMs(0)
    vi.useRealTimers()
  })
  const running = { paused: false, speed: 1, systemTime: NOW, startTime: 0 }
  // The corrected time is `NOW + 3000` and the clock stands 20,700 ms before it: the delay of
  // 20,000 ms plus 700 ms of lateness. That is the latency of 20.7 s that the tests below expect.
  const view: EngineView = {
    ...emptyEngineView(),
    state: { SessionInfo: { Key: 34, Meeting: { Key: 12 } } },
    status: { mode: 'live', connected: true, buffering },
    delay: 20_000,
    clock: { ...running, mode: 'live', offset: NOW + 3000 - 20_700 },
  }
  const command = vi.fn()
  const { main } = await renderPage(<LiveWindow view={view} />, {
    config,
    bridge: { ltEngine: { ...f1rv.ltEngine, command } },
    answers: { [SUBSCRIBE]: () => {}, [LIVE_SYNC]: () => reply },
  })
  return { main, getDelays: () => command.mock.calls.map(([{ delayMs }]) => delayMs) }
}

// The player is 25 s late. With the correction, the feed's own 0.7 s is taken off, 25,000 − 700 =
// 24,300 ms; without it, the whole 25 s become the delay.
test.each([
  [true, 24_300],
  [false, 25_000],
])("with drift correction %s, a player's sync sets a delay of %i ms", async (isOn, delayMs) => {
  const config = { experimentalLiveSyncCorrectLiveTimingDrift: isOn }
  const { main, getDelays } = await open(undefined, config)
  main.emit(SYNC, { playbackData: { currentTime: 5 }, isLive: true, liveLatency: 25 })
  // The window's own sync comes back to it too.
  main.emit(SYNC, { playbackData: { isLive: true }, isLive: true, liveLatency: 20.7 })
  // A single entry shows that the second sync led to no command.
  expect(getDelays()).toEqual([delayMs])
})

// After the name come the answer to the sync, whether the feed buffers, the latencies sent and
// whether the notice shows. A sync goes out even where the answer holds no offsets, but then no
// success is claimed.
test.each<[string, SyncData | undefined, boolean, number[], boolean]>([
  ['leads with its real latency', WITH_OFFSETS, false, [20.7], true],
  ['claims nothing without a document', undefined, false, [20.7], false],
  ['claims nothing without offsets', { session_start: '1' }, false, [20.7], false],
  ['sends nothing while its feed buffers', WITH_OFFSETS, true, [], false],
])('on "s" the window %s', async (_name, reply, buffering, latencies, hasNotice) => {
  const { main } = await open(reply, {}, buffering)
  await act(async () => void pressKey('KeyS'))
  expect(main.requests(LIVE_SYNC).map(([, , latency]) => latency)).toEqual(latencies)
  expect(screen.queryByText('Synced players to live timing') !== null).toBe(hasNotice)
})

test('"s" leads while a slider has the focus, but not from a text field', async () => {
  const { main } = await open(WITH_OFFSETS)
  async function countSyncsAfterKeyIn(role: string): Promise<number> {
    const key = { key: 's', code: 'KeyS' }
    await act(async () => {
      fireEvent.keyDown(screen.getByRole(role), key)
      fireEvent.keyUp(screen.getByRole(role), key)
    })
    return main.requests(LIVE_SYNC).length
  }
  // The count covers all syncs since the window opened, so the text field must come first: after
  // the slider, it would read 1 without having sent anything.
  expect(await countSyncsAfterKeyIn('textbox')).toBe(0)
  expect(await countSyncsAfterKeyIn('slider')).toBe(1)
})
