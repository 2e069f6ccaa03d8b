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

export function registerF1TVAuthIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(F1TVAuthChannel.GET_TOKENS, getTokens),
    handleRequest(F1TVAuthChannel.RENEW_TOKENS, (_caller, force) => renewTokens(force)),
    handleRequest(F1TVAuthChannel.SIGN_OUT, signOut),
    handleRequest(F1TVAuthChannel.SIGN_IN, ({ sender }) =>
      signIn(BrowserWindow.fromWebContents(sender)),
    ),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_CHROME, ({ sender }) =>
      signInWithBrowser(BrowserWindow.fromWebContents(sender)),
    ),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_TOKEN, (_caller, token) => signInWithToken(token)),
    handleRequest(F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS, (_caller, ...args) =>
      signInWithCredentials(...args),
    ),
    handleRequest(F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE, isSecureCredentialStorageAvailable),
    handleRequest(F1TVAuthChannel.GET_PROFILE, readF1TVProfile),
    handleRequest(F1TVAuthChannel.REFRESH_PROFILE, fetchAndCacheF1TVProfile),
  )
}
