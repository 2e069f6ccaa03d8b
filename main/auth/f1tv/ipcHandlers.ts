/*
 * Offers the F1 TV account operations to pages over IPC and to callers in the main process. One
 * object gathers them, and the registration binds each to its channel, so both kinds of caller run
 * the same functions.
 */
import { BrowserWindow } from 'electron'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { joinRemovers, type Remover } from '../../../shared/remover.ts'
import { handleRequest } from '../../ipc/requests.ts'
import {
  getTokens,
  renewTokens,
  signInWithCredentials,
  signInWithToken,
  signOut,
} from './account.ts'
import { signInWithBrowser } from './browserSignIn.ts'
import { readF1TVProfile } from './profile.ts'
import { isSecureCredentialStorageAvailable } from './rememberedLogin.ts'
import { fetchAndCacheF1TVProfile } from './renewal.ts'
import { signIn } from './windowSignIn.ts'

/** What pages can do with the F1 TV account, for callers in the main process too. */
export const f1tvAuthAPI = {
  getTokens,
  renewTokens,
  signOut,
  signIn,
  signInWithBrowser,
  signInWithToken,
  signInWithCredentials,
  isRememberMeAvailable: isSecureCredentialStorageAvailable,
  getProfile: readF1TVProfile,
  refreshProfile: fetchAndCacheF1TVProfile,
}

/**
 * Handlers get the request's event first and the page's own arguments after it. Wrappers are
 * needed where the function takes arguments: passed directly, `renewTokens` would receive the
 * event as `force` and treat it as true. The two sign-ins that need a parent turn the sender into
 * its window, which is null for contents that belong to none. The returned remover joins those of
 * the single handlers.
 */
export function registerF1TVAuthIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(F1TVAuthChannel.GET_TOKENS, f1tvAuthAPI.getTokens),
    handleRequest(F1TVAuthChannel.RENEW_TOKENS, (_caller, force) => f1tvAuthAPI.renewTokens(force)),
    handleRequest(F1TVAuthChannel.SIGN_OUT, f1tvAuthAPI.signOut),
    handleRequest(F1TVAuthChannel.SIGN_IN, ({ sender }) =>
      f1tvAuthAPI.signIn(BrowserWindow.fromWebContents(sender)),
    ),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_CHROME, ({ sender }) =>
      f1tvAuthAPI.signInWithBrowser(BrowserWindow.fromWebContents(sender)),
    ),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_TOKEN, (_caller, token) =>
      f1tvAuthAPI.signInWithToken(token),
    ),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS, (_caller, ...args) =>
      f1tvAuthAPI.signInWithCredentials(...args),
    ),
    handleRequest(F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE, f1tvAuthAPI.isRememberMeAvailable),
    handleRequest(F1TVAuthChannel.GET_PROFILE, f1tvAuthAPI.getProfile),
    handleRequest(F1TVAuthChannel.REFRESH_PROFILE, f1tvAuthAPI.refreshProfile),
  )
}
