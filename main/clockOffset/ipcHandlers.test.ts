import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getClockOffsetMs, setClockOffsetMs } from '../../shared/clockOffset.ts'
import { ClockOffsetChannel } from '../../shared/ipc/clockOffset.ts'
import { handledChannels, net, openPage, userDataDir } from '../../test/support/fakeElectron.ts'
import { setRawConfig } from '../config/store.ts'
import { registerClockOffsetIPCHandlers } from './ipcHandlers.ts'
import { loadStoredClockOffset, saveStoredClockOffset } from './storedOffset.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const HOUR_MS = 3_600_000

/** Absent while the time service is down. */
let skewMs: number | undefined
let lines: string[]

beforeEach(async () => {
  await setRawConfig({})
  await rm(join(userDataDir, 'clock-offset.json'), { force: true })
  setClockOffsetMs(0)
  skewMs = undefined
  lines = []
  vi.useFakeTimers({
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  })
  vi.spyOn(net, 'fetch').mockImplementation(async () =>
    skewMs === undefined
      ? new Response('', { status: 503 })
      : Response.json({ now: new Date(Date.now() + skewMs) }),
  )
  for (const level of ['info', 'warn'] as const) {
    vi.spyOn(console, level).mockImplementation((line) => void lines.push(line))
  }
})

afterEach(() => {
  expect([handledChannels(), vi.getTimerCount()]).toEqual([[], 0])
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Files are real, and the faked clock must stand still while they are read and written. */
async function until(isDone: () => unknown): Promise<void> {
  while (!(await isDone())) await new Promise(setImmediate)
}

const count = (text: string) => lines.filter((line) => line.includes(text)).length

test('windows hear of an offset when it changes, and of 0 once the correction is switched off', async () => {
  const { webContents } = openPage()
  skewMs = -1500
  const stop = registerClockOffsetIPCHandlers()
  await until(loadStoredClockOffset)
  expect(lines).toEqual(['[clock] system clock is 1.5s fast (offset -1500ms, round trip 0ms)'])

  await vi.advanceTimersByTimeAsync(900_000)
  await until(async () => (await loadStoredClockOffset())?.measuredAt === Date.now() - 1500)
  await setRawConfig({ correctClockSkew: false })

  expect(webContents.received(ClockOffsetChannel.CHANGE)).toEqual([-1500, 0])
  stop()
})

test('a start without the service tries five times, then leaves it to the schedule', async () => {
  const stop = registerClockOffsetIPCHandlers()
  for (const [index, waitMs] of [0, 5000, 15_000, 45_000, 120_000].entries()) {
    await vi.advanceTimersByTimeAsync(waitMs)
    await until(
      () => count('could not measure') === index + 1 && vi.getTimerCount() === (index < 4 ? 2 : 1),
    )
  }
  expect(count('no clock offset after 5 attempts')).toBe(1)

  skewMs = 40
  await vi.advanceTimersByTimeAsync(900_000 - 185_000)
  await until(loadStoredClockOffset)
  expect(lines.at(-1)).toContain('matches real time (offset 40ms')
  stop()
})

test.each<[ageHours: number, offsetMs: number, line: string]>([
  [3, 2000, 'using the last known offset (2000ms, measured 3h ago)'],
  [7 * 24, 2000, 'measured 7d ago'],
  [8 * 24, 0, 'too old to trust'],
  [-1, 0, 'too old to trust'],
])('a stored offset of %i hours starts the process at %i ms', async (ageHours, offsetMs, line) => {
  await saveStoredClockOffset({
    offsetMs: 2000,
    measuredAt: Date.now() + 2000 - ageHours * HOUR_MS,
  })
  const stop = registerClockOffsetIPCHandlers()
  await until(() => count('could not measure'))

  expect([getClockOffsetMs(), lines[0]]).toEqual([offsetMs, expect.stringContaining(line)])
  stop()
})
