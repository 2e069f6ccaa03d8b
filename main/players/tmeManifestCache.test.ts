/*
 * Drives the manifest cache through its IPC channels from two fake pages, with the clock set by
 * hand, to show that entries are shared, kept apart by their key and dropped after a day.
 */
import { expect, test, vi } from 'vitest'
import { TMEManifestCacheChannel } from '../../shared/ipc/tmeManifestCache.ts'
import { ask, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { registerTMEManifestCacheIPCHandlers } from './tmeManifestCache.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

const HOUR_MS = 3_600_000
const { GET, GET_ALL, RESET, SET } = TMEManifestCacheChannel

test('windows share a manifest by content, stream type and video type for a day', async () => {
  const remove = registerTMEManifestCacheIPCHandlers()
  const [first, second] = [openPage(), openPage()]
  const [early, late] = [{ channel: 'early' }, { channel: 'late' }]

  vi.setSystemTime(0)
  await ask(first, SET, '1000', 'DASH', early, '')
  await ask(first, SET, '1000', 'HLS', early)
  vi.setSystemTime(23 * HOUR_MS)
  // Stored at hour 23, so it lives until hour 47 and outlasts the first two.
  await ask(first, SET, '1000', 'DASH', late, 'meetingSession')
  expect(await ask(second, GET, '1000', 'DASH')).toEqual(early)

  // The boundary itself: expiresAt now equals the clock, and that already counts as expired.
  vi.setSystemTime(24 * HOUR_MS)
  expect(await ask(second, GET, '1000', 'DASH')).toBeUndefined()
  // No GET has asked for the HLS entry since it expired, so the listing has to drop it by itself.
  expect(await ask(second, GET_ALL)).toEqual({ '1000:DASH:meetingSession': late })

  await ask(second, RESET)
  expect(await ask(first, GET_ALL)).toEqual({})
  remove()
  expect(handledChannels()).toEqual([])
})
