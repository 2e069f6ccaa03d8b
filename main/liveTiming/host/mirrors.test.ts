import { expect, test, vi } from 'vitest'
import { LiveTimingChannel } from '../../../shared/ipc/liveTiming.ts'
import { UniversalLiveTimingChannel } from '../../../shared/ipc/universalLiveTiming.ts'
import type { LiveTimingClock, SeriesClock } from '../../../shared/liveTiming/clock.ts'
import { ask, openPage } from '../../../test/support/fakeElectron.ts'
import { connectPage, engine, startHost } from '../../../test/support/hostRig.ts'
import { patchAt } from '../../../test/support/patches.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
const clock = { mode: 'replay', offset: 1 } as SeriesClock
const legacyClock = { trackTime: 2 } as LiveTimingClock
const state = { LapCount: { CurrentLap: 2 } }

async function startReplay() {
  await (await connectPage()).command({ type: 'start-replay', sessionPath: 'race', config })
  engine.takeCommands()
  await engine.emit({ type: 'load-progress', phase: 'download', fraction: 0 })
}

async function playReplay() {
  await startReplay()
  await engine.emit(
    { type: 'snapshot', epoch: 0, state: { LapCount: { CurrentLap: 1 } } },
    { type: 'clock', clock, legacyClock },
    { type: 'delay', delayMs: 3 },
    { type: 'status', status: { connected: true, buffering: false } },
    { type: 'delta', epoch: 0, patches: [patchAt(1, 'LapCount', state.LapCount)] },
  )
}

test.each([true, false])('the active timing is known with the engine setting %s', async (isOn) => {
  await startHost({ experimentalLiveTimingEngine: isOn })
  const active = await import('../activeTiming.ts')
  const read = async () => [
    active.getActiveF1LiveTimingState(),
    active.getActiveF1LiveTimingClock(),
    await ask(openPage(), LiveTimingChannel.STATUS),
  ]
  expect(await read()).toEqual([undefined, undefined, false])
  await playReplay()
  expect(await read()).toEqual([state, legacyClock, true])
})

test('turning the engine setting off fills the older relay without waiting for an event', async () => {
  await startHost({ experimentalLiveTimingEngine: true })
  const { updateConfig } = await import('../../config/store.ts')
  await playReplay()
  const page = openPage()
  expect(await ask(page, LiveTimingChannel.GET_DELAY)).toBeUndefined()

  await updateConfig({ experimentalLiveTimingEngine: false })
  await ask(page, LiveTimingChannel.SUBSCRIBE, ['LapCount'])
  expect(page.webContents.received(LiveTimingChannel.STATE)).toEqual([state])
  expect(await ask(page, LiveTimingChannel.GET_DELAY)).toBe(3)
})

test('readers of the universal store follow a feed, and lose a topic that the next one lacks', async () => {
  await startHost()
  const page = openPage()
  await ask(page, UniversalLiveTimingChannel.SUBSCRIBE, 'f1', ['LapCount'])
  const latest = (suffix = '') =>
    page.webContents.received(`universal-lt:publish:f1${suffix}`).at(-1)
  await playReplay()
  expect([latest(), latest(':clock'), latest(':delay')]).toEqual([state, clock, 3])

  await startReplay()
  await engine.emit({ type: 'snapshot', epoch: 0, state: { TrackStatus: { Status: '1' } } })
  expect(latest()).toStrictEqual({ LapCount: undefined })
})
