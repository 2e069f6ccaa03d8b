/*
 * Follows three windows through subscribing, a change of the selection and leaving, with Electron
 * replaced by a fake.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  F1DriverSelectionChannel as Channel,
  defaultF1DriverSelection,
} from '../../shared/ipc/f1DriverSelection.ts'
import { ask, openPage } from '../../test/support/fakeElectron.ts'
import { registerF1DriverSelectionIPCHandlers } from './driverSelection.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

test('a window follows the selection from subscribing until it leaves', async () => {
  onTestFinished(registerF1DriverSelectionIPCHandlers())
  const [timing, map, closed] = [openPage(), openPage(), openPage()]
  const selection = { selectionMode: 'filter', selectedDrivers: ['44'] } as const
  await ask(closed, Channel.SUBSCRIBE)
  closed.close()

  await ask(map, Channel.SUBSCRIBE)
  await ask(timing, Channel.SET, selection)
  await ask(map, Channel.UNSUBSCRIBE)
  await ask(timing, Channel.SET, defaultF1DriverSelection)
  // The first entry is the answer to subscribing, the second the change. The return to the default
  // came after the map had left, so it must not appear a second time.
  expect(map.webContents.received(Channel.PUBLISH)).toEqual([defaultF1DriverSelection, selection])
})
