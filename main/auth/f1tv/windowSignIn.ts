/*
 * Signs the user in through the identity provider's pages in a separate window and stores the
 * resulting token. The window loads an authorize address built from a fresh PKCE pair, a listener
 * catches the navigation back to the account site, and the code found there is exchanged for a
 * token that goes to `signInWithToken`. Closing the window races against that path and ends it
 * with false. The exported function around it announces a success and turns a failed attempt into
 * a dialog and false.
 */
import { type BrowserWindow, dialog, type MessageBoxOptions, shell } from 'electron'
import { withDeadline } from '../../../shared/deadline.ts'
import { invariant } from '../../../shared/invariant.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { announceInMainProcess } from '../../ipc/events.ts'
import { mainWindow } from '../../mainWindowHolder.ts'
import {
  ACCOUNT_REQUEST_TIMEOUT_MS,
  failureCode,
  UNREACHABLE_MESSAGE,
  UnansweredError,
} from '../accountRequest.ts'
import { createAuthWindow, loadInAuthWindow } from '../authWindow.ts'
import {
  buildAuthorizeUrl,
  createPkcePair,
  exchangeF1IdentityCode,
  F1_IDENTITY,
  parseResumeLocation,
} from '../identity/authorization.ts'
import { IDENTITY_FAILED } from '../identity/request.ts'
import { signInWithToken } from './account.ts'
import { F1TV_PARTITION, getF1TVSession } from './cookies.ts'
import { SUBSCRIPTION_NOT_ACTIVE } from './failures.ts'
import { tidySignInPages } from './signInPages.ts'

const LOAD_ABORTED = -3

const FAILED_DIALOG: MessageBoxOptions = {
  type: 'error',
  message: "Couldn't finish signing in",
  detail: "F1's sign-in didn't complete. Try again, or use the email and password option instead.",
}

export const NOT_ACTIVE_DIALOG: MessageBoxOptions = {
  type: 'warning',
  message: 'No active F1 TV subscription',
  detail:
    "You're signed in to your F1 account, but it doesn't have an active F1 TV subscription. Ravelton needs one to play F1 TV.",
}

/** Signs in on the identity provider's own pages. Tells the user by itself when that fails. */
export async function signIn(requester: BrowserWindow | null): Promise<boolean> {
  const parent = requester ?? mainWindow
  invariant(parent, 'Failed to get main window from event sender')
  try {
    if (!(await signInInWindow(parent))) return false
    announceInMainProcess(F1TVAuthChannel.SIGNED_IN)
    return true
  } catch (error) {
    console.warn(`[f1tv-auth] window sign-in failed: ${failureCode(error)}`)
    const options = describeFailure(error)
    // The parent may have been closed during the sign-in, and a destroyed window can't own a
    // dialog. The dialog isn't awaited, so the caller gets its answer before the user dismisses
    // it.
    void (parent.isDestroyed()
      ? dialog.showMessageBox(options)
      : dialog.showMessageBox(parent, options))
    return false
  }
}

/** False when the user closes the window first. However it ends, the window is gone. */
async function signInInWindow(parent: BrowserWindow): Promise<boolean> {
  const pair = createPkcePair()
  const authorizeUrl = buildAuthorizeUrl(pair)
  const authWindow = createAuthWindow({
    parent,
    partition: F1TV_PARTITION,
    width: 560,
    height: 480,
  })
  // Resolves instead of rejecting, so that closing the window counts as a choice and shows no
  // dialog.
  const closed = new Promise<undefined>((resolve) =>
    authWindow.once('closed', () => resolve(undefined)),
  )

  async function fetchToken(): Promise<string> {
    const resumeAddress = waitForResumeAddress(authWindow)
    // A user whom the provider still knows is sent back without seeing a page.
    await Promise.race([resumeAddress, waitForFirstPage(authWindow)])
    // Once a page has appeared there is no deadline, so the user can take any time over the form.
    // An answer whose state differs from the pair's yields no code, and nothing is exchanged.
    const resume = parseResumeLocation(await resumeAddress, pair.state)
    if (resume.kind !== 'code') throw new IPCError('The sign-in gave no code', resume.kind)
    return exchangeF1IdentityCode(getF1TVSession(), resume.code, pair.verifier)
  }

  try {
    tidySignInPages(authWindow.webContents)
    // Must come before the load: `fetchToken` runs up to its first await right here, which
    // attaches the navigation listeners. Attached later, they could miss a redirect that comes at
    // once.
    const outcome = Promise.race([fetchToken(), closed])
    loadInAuthWindow(authWindow, authorizeUrl)
    const token = await outcome
    return token !== undefined && (await signInWithToken(token))
  } finally {
    if (!authWindow.isDestroyed()) authWindow.close()
  }
}

/** Fails where the user would be left looking at an empty window. */
function waitForFirstPage({ webContents }: BrowserWindow): Promise<void> {
  const arrival = new Promise<void>((resolve, reject) => {
    webContents.once('did-navigate', () => resolve())
    webContents.on('did-fail-load', (_event, code, description, _url, isMainFrame) => {
      // An aborted load isn't a failure: cancelling a navigation, as `watch` does, is reported
      // this way too.
      if (isMainFrame && code !== LOAD_ABORTED) reject(new Error(description))
    })
  })
  // A failed load and a passed deadline end in the same error, whose message the dialog shows.
  return withDeadline(ACCOUNT_REQUEST_TIMEOUT_MS, () => arrival).catch(() => {
    throw new UnansweredError(UNREACHABLE_MESSAGE, IDENTITY_FAILED)
  })
}

/** The provider ends by leading to the account site. Its other pages, such as registration, open outside. */
function waitForResumeAddress({ webContents }: BrowserWindow): Promise<string> {
  return new Promise((resolve) => {
    function watch(navigation: Electron.Event<{ url: string; isMainFrame: boolean }>): void {
      const url = URL.parse(navigation.url)
      if (!navigation.isMainFrame || url?.origin !== F1_IDENTITY.accountOrigin) return
      // Cancelled in both cases, so the account site never replaces the provider's page in this
      // window. An address with `?code=…` or `?error=…` ends the wait, while `/#/en/register` has
      // neither and goes to the user's browser.
      navigation.preventDefault()
      if (url.searchParams.has('code') || url.searchParams.has('error')) resolve(url.href)
      else void shell.openExternal(url.href)
    }
    // Two events are needed: one covers navigation that the page starts, such as a clicked link,
    // the other redirects by the server.
    webContents.on('will-navigate', watch)
    webContents.on('will-redirect', watch)
  })
}

function describeFailure(error: unknown): MessageBoxOptions {
  // Tested first because this error carries its own text for the user; other failures are told
  // apart by their code.
  if (error instanceof UnansweredError) return { ...FAILED_DIALOG, detail: error.message }
  return failureCode(error) === SUBSCRIPTION_NOT_ACTIVE ? NOT_ACTIVE_DIALOG : FAILED_DIALOG
}
