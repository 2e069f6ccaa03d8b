/*
 * Checks which running processes are reported as streaming or capture software, by sending the
 * request that a page would send. The processes and their processor load come from the mocks find
 * and pidusage, while the matching and the table of software are real.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type RunningProcess, StreamerModeChannel } from '../../shared/ipc/streamerMode.ts'
import { ask, openPage } from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'
import { registerStreamerModeIPCHandlers } from './streamerProcesses.ts'

const { find, pidusage } = vi.hoisted(() => ({ find: vi.fn(), pidusage: vi.fn() }))
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('find-process', () => ({ default: find }))
vi.mock('pidusage', () => ({ default: pidusage }))

// The remover that this returns is run by Vitest after each test, so the next one can register the
// same channel again.
beforeEach(registerStreamerModeIPCHandlers)

const detect = () => ask(openPage(), StreamerModeChannel.GET_STREAMER_PROCESSES)

// "OBS64.EXE" becomes a candidate in any letter case, but is reported only if its command line has
// the exact "obs64.exe".
test.each<[platform: NodeJS.Platform, running: Partial<RunningProcess>, expected?: string]>([
  ['linux', { name: 'obs', cmd: '/usr/bin/obs --minimize-to-tray' }, 'OBS'],
  ['linux', { name: 'vim', bin: '/home/jobs/vim', cmd: 'vim obs.txt' }],
  ['linux', { name: 'obs', pid: process.pid }],
  ['linux', { name: 'bebo.exe' }],
  ['win32', { name: 'obs64.exe' }, 'OBS'],
  ['win32', { name: 'OBS64.EXE', cmd: 'OBS64.EXE' }],
  ['win32', { name: 'OBS64.EXE', cmd: 'C:\\Apps\\obs64.exe' }, 'OBS'],
  ['win32', { name: 'obs.exe', bin: 'C:\\Apps\\obs\\obs.exe' }, 'OBS'],
  ['win32', { name: 'bebo.exe', cmd: 'C:\\Users\\jobs\\bebo.exe' }, 'Bebo'],
  [
    'darwin',
    { name: 'Twitch Studio', bin: '/Applications/Twitch Studio.app/Contents/MacOS/Twitch' },
    'Twitch Studio',
  ],
  ['darwin', { name: 'du', bin: '/usr/bin/du', cmd: 'du /Applications/OBS.app' }],
  ['darwin', { name: 'screencaptureui' }, 'Screen Capture'],
])('on %s, %o is reported as %s', async (platform, running, expected) => {
  pretendProcess({ platform })
  // The made-up pid can't be our own; a row that gives process.pid overrides it.
  find.mockResolvedValue([{ pid: -7, ppid: 1, ...running }])

  const { detected, streamerProcesses } = await detect()

  expect(streamerProcesses.map(({ streamerSoftware }) => streamerSoftware.name)).toEqual(
    expected ? [expected] : [],
  )
  expect(detected).toBe(expected !== undefined)
})

test('screen mirroring counts from 5 percent of a processor, and not when that is unknown', async () => {
  pretendProcess({ platform: 'darwin' })
  // The processes are measured one after another, so -3 gets 3 percent, -5 gets 5, and -9 the
  // error, which counts as 0.
  find.mockResolvedValue([-3, -5, -9].map((pid) => ({ pid, name: 'AirPlayXPCHelper' })))
  pidusage
    .mockResolvedValueOnce({ cpu: 3 })
    .mockResolvedValueOnce({ cpu: 5 })
    .mockRejectedValueOnce(new Error('No matching pid found'))

  expect((await detect()).streamerProcesses).toMatchObject([{ process: { pid: -5 } }])
})
