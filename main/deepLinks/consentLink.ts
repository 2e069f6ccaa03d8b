import { showMessageBox } from '../windows/messageBox.ts'
import { openExternally } from '../windows/openExternally.ts'
import { readText } from './confirm.ts'

/** Asks the user whether another application may have the signed claims, and sends them to it. */
export async function handleAuthenticationRequest(link: URL): Promise<void> {
  const appName = readText(link, 'app_name').replace(/["']/g, '')
  const returnUrl = URL.parse(link.searchParams.get('return_url') ?? '')
  if (!appName || !returnUrl || !['http:', 'https:'].includes(returnUrl.protocol)) return

  const title = `"${appName}" (${returnUrl.hostname}) wants to know which subscriptions you have`
  const { response } = await showMessageBox({
    type: 'question',
    buttons: ['Allow', 'Deny'],
    defaultId: 0,
    cancelId: 1,
    textWidth: 400,
    title,
    message: `${title}, do you want to allow this?`,
    detail: [
      `This will allow "${appName}" to know which subscriptions you have, and when they expire, along with your pseudonymised user identifier.`,
      `Purpose: ${readText(link, 'purpose')}`,
      'Ravelton will not share any credentials or logins.',
    ].join('\n\n'),
  })
  if (response !== 0) return

  // Loaded only now, so that start-up doesn't read the signing code.
  const { getF1TVSubscriptions } = await import('../api/subscriptionClaims.ts')
  returnUrl.searchParams.set('subscriptions', JSON.stringify(await getF1TVSubscriptions()))
  await openExternally(returnUrl.href)
}
