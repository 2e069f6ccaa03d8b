/*
 * Follows the API secret from the settings into the secret store, with a fake Electron and the
 * real config store. After each change it compares three places: the page's answer, the raw config
 * and the global config.
 */
import { expect, test, vi } from 'vitest'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { ask, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { globalConfig, readRawConfig, setRawConfig, updateConfig } from '../config/store.ts'
import { registerAPISecretIPCHandlers } from './apiSecret.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

test('the secret leaves the settings whenever it turns up there, and outlasts their reset', async () => {
  const page = openPage()
  // The order matters: the answer to the page waits for a move under way, so the two reads after
  // it see the settled config.
  const readState = async () => [
    await ask(page, ConfigChannel.API_SECRET_GET),
    await readRawConfig(),
    globalConfig.f1rvAPISecret,
  ]

  // Set before the handlers exist, so this one is moved by the registration itself, and the later
  // ones by the change listener.
  await setRawConfig({ f1rvAPISecret: 'first', units: 'imperial' })
  const remove = registerAPISecretIPCHandlers()
  expect(await readState()).toEqual(['first', { units: 'imperial' }, undefined])

  // Two changes in a row queue two moves, and the later secret has to win.
  await updateConfig({ f1rvAPISecret: 'second' })
  await updateConfig({ f1rvAPISecret: 'third' })
  expect(await readState()).toEqual(['third', { units: 'imperial' }, undefined])

  await setRawConfig({})
  expect(await readState()).toEqual(['third', {}, undefined])
  remove()
  expect(handledChannels()).toEqual([])
})
