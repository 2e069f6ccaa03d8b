/*
 * Sends a request, a one-way message and the close button's message from pages at different
 * addresses, and counts which handlers run. The address decides about the first two, while the
 * close message must always get through.
 */
import { expect, test, vi } from 'vitest'
import { AppInfoChannel } from '../../shared/ipc/appInfo.ts'
import { AuthWindowChannel } from '../../shared/ipc/authWindow.ts'
import { ScreenshotChannel } from '../../shared/ipc/screenshot.ts'
import { joinRemovers } from '../../shared/remover.ts'
import {
  ask,
  handledChannels,
  LOCAL_PAGE,
  openPage,
  post,
} from '../../test/support/fakeElectron.ts'
import { handlePost, handleRequest } from './requests.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// Some refused addresses come close to a local one: a host that merely begins with "localhost", or
// the whole local address within another site's path.
test.each([
  [`${LOCAL_PAGE}#/home`, true],
  ['http://localhost:10102/main_window', false],
  ['http://localhost.other.example:10101/main_window', false],
  [`https://other.example/${LOCAL_PAGE}`, false],
  ['about:blank', false],
])('a page at %s is heard: %s; its close button always is', async (address, isHeard) => {
  const [onRequest, onReady, onClose] = [vi.fn(() => '1.0.0'), vi.fn(), vi.fn()]
  const remove = joinRemovers(
    handleRequest(AppInfoChannel.GET_VERSION, onRequest),
    handlePost(ScreenshotChannel.READY, onReady),
    handlePost(AuthWindowChannel.CLOSE, onClose),
  )
  const page = openPage(address)

  // A refused request rejects, so its message takes the place of the answer and can be compared
  // below.
  const answer = await ask(page, AppInfoChannel.GET_VERSION).catch(({ message }) => message)
  post(page, ScreenshotChannel.READY, 'id')
  post(page, AuthWindowChannel.CLOSE)
  remove()

  expect(answer).toBe(isHeard ? '1.0.0' : `"app:get-version" answers only Ravelton's own pages`)
  expect([onRequest, onReady, onClose].map(({ mock }) => mock.calls.length)).toEqual(
    isHeard ? [1, 1, 1] : [0, 0, 1],
  )
  // After `remove`, no channel may still have a handler.
  expect(handledChannels()).toEqual([])
})
