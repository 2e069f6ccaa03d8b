/*
 * Follows watch party links through the real router and handlers, against services started for the
 * test, and checks the stored key pair, the dialogs and the player window. Only Electron, the
 * local server and the content client are faked. Each test begins without keys and with the
 * configuration pointing at the started service, where the parties are created as well.
 */
import { afterAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import {
  BrowserWindow,
  dialog,
  LOCAL_PAGE,
  net,
  shownErrors,
} from '../../test/support/fakeElectron.ts'
import { startWeekend } from '../../weekend/weekend.ts'
import { setRawConfig } from '../config/store.ts'
import { getContentDetails } from '../f1tv/contentClient.ts'
import { allowMainWindow } from '../navigation/mainWindow.ts'
import {
  getWatchPartyKeyPair,
  setWatchPartyPrivateKey,
  setWatchPartyPublicKey,
} from '../watchParty/keyPair.ts'
import { routeDeepLink } from './router.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
vi.mock('../server/localServer.ts', () => ({
  startServer: async () => ({ mainWindowUrl: LOCAL_PAGE }),
}))
vi.mock('../f1tv/contentClient.ts', () => ({ getContentDetails: vi.fn() }))

/**
 * Awaited at the top level, since the hook below needs the endpoint before the first test.
 */
const { services, control, stop } = await startWeekend()
afterAll(stop)

allowMainWindow()
beforeEach(async () => {
  vi.clearAllMocks()
  // The keys aren't part of the configuration that is reset below, so a pair left by one test
  // would reach the next.
  setWatchPartyPublicKey(undefined)
  setWatchPartyPrivateKey(undefined)
  await setRawConfig({ f1rvAPIEndpoint: services.f1rvAPIEndpoint })
})

test('a join link asks, and opens what the party is watching', async () => {
  vi.mocked(getContentDetails).mockResolvedValue({
    contentDetails: { metadata: { contentId: 81 } },
  })
  // The title's 100 lines are cut to five, "Pit wall" and four empty ones, which is why the
  // question shows four line breaks.
  const { joinLink, publicKey } = await control.createWatchParty({
    title: `Pit wall${'\n'.repeat(99)}`,
    contentId: 81,
  })

  dialog.showMessageBox.mockResolvedValueOnce({ response: 1 })
  await routeDeepLink(joinLink)
  expect(dialog.showMessageBox).toHaveBeenCalledWith(
    expect.objectContaining({ message: "Do you want to join the 'Pit wall\n\n\n\n' watch party?" }),
  )
  expect(getWatchPartyKeyPair()).toEqual({})

  // The declined answer was good for one dialog only, so the same link now goes through.
  await routeDeepLink(joinLink)
  expect(getWatchPartyKeyPair()).toEqual({ watchPartyPublicKey: publicKey })
  const addresses = BrowserWindow.getAllWindows().map(({ webContents }) => webContents.getURL())
  expect(addresses).toContain(`${LOCAL_PAGE}#/player/81`)
})

test('a host stays the host of their own party, and is a guest of any other', async () => {
  const [own, other] = [await control.createWatchParty(), await control.createWatchParty()]
  // The host pattern wants at least one character for the private key, and nothing follows the
  // last slash here.
  await routeDeepLink(`ravelton://watch-party/host/${own.publicKey}/`)
  expect(getWatchPartyKeyPair()).toEqual({})

  await routeDeepLink(own.hostLink)
  // Joining the party one already hosts must not cost the private key.
  await routeDeepLink(own.joinLink)
  expect(getWatchPartyKeyPair()).toEqual({
    watchPartyPublicKey: own.publicKey,
    watchPartyPrivateKey: own.privateKey,
  })

  // Another party's public key replaces the own one, and the private key has to go with it, as it
  // belongs to the old party.
  await routeDeepLink(other.joinLink)
  expect(getWatchPartyKeyPair()).toEqual({ watchPartyPublicKey: other.publicKey })
})

test('a join link that fails says why, also when the service never answers', async () => {
  await routeDeepLink('ravelton://watch-party/join/unknown')

  // A promise that never settles plays the silent service, for one request only.
  vi.spyOn(net, 'fetch').mockReturnValueOnce(new Promise(() => {}))
  // Faked only now, because the first link still needs a real answer from the service.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Not awaited yet: the time limit passes only when the next line moves the clock by 10,000 ms,
  // so waiting here would hang.
  const joining = routeDeepLink('ravelton://watch-party/join/silent')
  await vi.advanceTimersByTimeAsync(10_000)
  await joining

  expect(shownErrors()).toEqual([
    ["Couldn't join the watch party", 'Failed to get watch party: Not Found'],
    ["Couldn't join the watch party", "The service didn't answer within 10 seconds"],
  ])
  expect(getWatchPartyKeyPair()).toEqual({})
})
