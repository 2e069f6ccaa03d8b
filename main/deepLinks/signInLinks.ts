/*
 * Signs the user in to F1 TV from a link, which either hands over a nonce for the browser
 * handshake or carries the cookies from which a token is read. The code here checks what the link
 * brings, asks before another account replaces the current one, and reports failures; the sign-in
 * itself is left to the auth module. Once that module announces a delivered sign-in, the main
 * window is brought up, reloaded and followed by a message.
 */
import {
  DeliveryError,
  isAnotherSubscriberSignedIn,
  readDeliveredToken,
  setNonce,
  showSignInFailure,
  signInWithDeliveredToken,
} from '../auth/f1tv/deliveredSignIn.ts'
import { mainWindow } from '../mainWindowHolder.ts'
import { showMainWindow } from '../navigation/mainWindow.ts'
import { showError, showMessageBox } from '../windows/messageBox.ts'
import { confirm } from './confirm.ts'

export function handleF1TVSignInByHandshake(link: URL): void {
  const nonce = link.searchParams.get('nonce')
  if (nonce) {
    setNonce(nonce)
  } else {
    console.error('[f1tv-auth] No nonce found in URL')
    showError('Failed to sign in', 'Browser handshake failed')
  }
}

export async function handleF1TVSignInByCookie(link: URL): Promise<void> {
  const cookieText = link.searchParams.get('cookies')
  if (!cookieText) {
    console.error('[f1tv-auth] No cookies found in URL')
    return showSignInFailure('no cookies found')
  }
  try {
    const token = readDeliveredToken(cookieText)
    // The question appears only if somebody else is signed in; declining it leaves the token
    // unused.
    if ((await isAnotherSubscriberSignedIn(token)) && !(await confirmOtherAccount())) return
    await signInWithDeliveredToken(token)
  } catch (error) {
    // Delivery errors can show themselves to the user. Anything else goes on to the router, which
    // only logs it.
    if (!(error instanceof DeliveryError)) throw error
    console.error(`[f1tv-auth] ${error.message}`)
    error.show()
  }
}

/** Shows the account that a browser has handed over, by handshake or by link. Never fails. */
export async function showDeliveredSignIn(): Promise<void> {
  try {
    // Has to come first: without a main window the reload below would silently do nothing.
    await showMainWindow()
    mainWindow?.webContents.reload()
    await showMessageBox({
      type: 'info',
      title: "You're successfully signed in",
      message: "You've succesfully signed in using your F1TV® account.",
    })
  } catch (error) {
    console.error('[f1tv-auth] could not show the new sign-in:', error)
  }
}

/** Any web page can open such a link. */
function confirmOtherAccount(): Promise<boolean> {
  return confirm({
    title: 'Switch F1 TV account?',
    message: 'A link wants to sign you in with another F1 TV account. Do you want to switch?',
    detail: "Your current account will be signed out. If you didn't ask for this, choose Cancel.",
    confirmLabel: 'Switch account',
  })
}
