/*
 * Tests the sign-in window against a fake Electron and test account services, without real pages.
 * Each test starts a sign-in, plays the browser by emitting redirects on the window's contents,
 * and checks the outcome, the window and the dialogs.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { services } from '../../../shared/services.ts'
import { startAccountServices } from '../../../test/support/accountServices.ts'
import { BrowserWindow, dialog, openPage, shell } from '../../../test/support/fakeElectron.ts'
import { signIn } from './windowSignIn.ts'

vi.mock('electron', () => import('../../../test/support/fakeElectron.ts'))

const { countRequests } = await startAccountServices()
beforeEach(() => void vi.clearAllMocks())

/**
 * The window can be looked up right after the call because `signIn` creates it before its first
 * await. It is undefined when the sign-in fails earlier.
 */
function openSignIn() {
  const parent = openPage()
  const outcome = signIn(parent)
  const authWindow = BrowserWindow.getAllWindows().find((opened) => opened !== parent)

  /** Whether the navigation was let through. */
  function navigate(url: string): boolean {
    const preventDefault = vi.fn()
    authWindow?.webContents.emit('will-redirect', { url, isMainFrame: true, preventDefault })
    return preventDefault.mock.calls.length === 0
  }
  return { parent, authWindow, outcome, navigate }
}

test("the account site's pages open outside, files nowhere, and closing the window ends quietly", async () => {
  const { authWindow, outcome, navigate } = openSignIn()
  const registration = `${services.accountSite}/#/en/register`
  // The provider's address passes although it has a code, since only the account site's origin is
  // watched.
  expect([navigate(`${services.identityIssuer}/help?code=1`), navigate(registration)]).toEqual([
    true,
    false,
  ])
  expect(shell.openExternal.mock.calls).toEqual([[registration]])

  authWindow?.webContents.windowOpenHandler?.({ url: 'file:///etc/passwd' })
  // Still on the authorize page, so the file wasn't loaded in this window either.
  expect(authWindow?.webContents.getURL()).toContain('/as/authorize')

  authWindow?.close()
  expect(await outcome).toBe(false)
  expect(dialog.showMessageBox).not.toHaveBeenCalled()
})

test('a code that comes with another state is never exchanged', async () => {
  const { parent, authWindow, outcome, navigate } = openSignIn()
  navigate(`${services.accountSite}/?code=planted&state=other`)

  expect([await outcome, authWindow?.isDestroyed()]).toEqual([false, true])
  // The state is compared before the code is used, so the identity service sees no request at all.
  expect(await countRequests({ service: 'identity' })).toBe(0)
  expect(dialog.showMessageBox).toHaveBeenCalledWith(
    parent,
    expect.objectContaining({ type: 'error', message: "Couldn't finish signing in" }),
  )
})

test('without a client id no window opens, and the user is told what is missing', async () => {
  const { identityClientId } = services
  // `services` is shared by the tests, and this restores it even when an assertion fails.
  onTestFinished(() => void Object.assign(services, { identityClientId }))
  Object.assign(services, { identityClientId: undefined })
  const { parent, authWindow, outcome } = openSignIn()

  expect([await outcome, authWindow]).toEqual([false, undefined])
  expect(dialog.showMessageBox).toHaveBeenCalledWith(
    parent,
    expect.objectContaining({ detail: expect.stringContaining('identityClientId') }),
  )
})
