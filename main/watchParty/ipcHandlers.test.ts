/*
 * Drives the watch party handlers through a fake Electron with two open pages: one sets the keys,
 * the other must receive each change and read the same values back.
 */
import { expect, test, vi } from 'vitest'
import { WatchPartyChannel } from '../../shared/ipc/watchParty.ts'
import { ask, handledChannels, openPage } from '../../test/support/fakeElectron.ts'
import { registerWatchPartyIPCHandlers } from './ipcHandlers.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

test('each key is set by itself, and every window sees every pair', async () => {
  const remove = registerWatchPartyIPCHandlers()
  const [host, player] = [openPage(), openPage()]

  await ask(host, WatchPartyChannel.PUBLIC_KEY_SET, 'party')
  await ask(host, WatchPartyChannel.PRIVATE_KEY_SET, 'mine')
  // Setting the same public key again must keep the private key, so the third broadcast equals the
  // second.
  await ask(host, WatchPartyChannel.PUBLIC_KEY_SET, 'party')

  const pair = { watchPartyPublicKey: 'party', watchPartyPrivateKey: 'mine' }
  expect(player.webContents.received(WatchPartyChannel.CHANGE)).toEqual([
    { watchPartyPublicKey: 'party' },
    pair,
    pair,
  ])
  expect([
    await ask(player, WatchPartyChannel.KEYPAIR_GET),
    await ask(player, WatchPartyChannel.PUBLIC_KEY_GET),
    await ask(player, WatchPartyChannel.PRIVATE_KEY_GET),
  ]).toEqual([pair, 'party', 'mine'])
  // The remover has to take out every handler that the registration added.
  remove()
  expect(handledChannels()).toEqual([])
})
