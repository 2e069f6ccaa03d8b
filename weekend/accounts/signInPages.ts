/*
 * Builds the HTML of two sign-in pages and of a cookie notice. Both sign-in pages embed the same
 * form and script, which collect the fields and call a `signIn` function that each page defines
 * for its own server. The cookie notice is shown in a frame of the identity provider's page and
 * asks to be removed by posting a message to its parent.
 */
import { webPage } from '../frame/webPage.ts'
import { ACCOUNTS } from './accounts.ts'

/**
 * Sent by the identity provider in a refusal, and shown in the form's alert once `post` has thrown
 * it.
 */
export const WRONG_PASSWORD = 'There was a problem with your password or email. Please try again.'

/**
 * The input names become the keys of the credentials that `signIn` receives, so they must match
 * what the servers read. The login and password shown are filled in when the module loads, so a
 * later `changeAccount` does not alter them.
 */
const FORM = `
  <form id="sign-in">
    <h1>Sign in</h1>
    <label>Email address <input name="username" type="email" autocomplete="username" required autofocus></label>
    <label>Password <input name="password" type="password" autocomplete="current-password" required></label>
    <p role="alert" hidden></p>
    <button type="submit">Sign in</button>
    <p><small>On this weekend: ${ACCOUNTS.premium.login}, password ${ACCOUNTS.premium.password}</small></p>
  </form>`

// Each page defines `signIn`, which throws what the user should read.
const FORM_SCRIPT = `
  const form = document.getElementById('sign-in')
  const notice = form.querySelector('[role="alert"]')
  form.addEventListener('submit', (event) => {
    event.preventDefault()
    signIn(Object.fromEntries(new FormData(form))).catch((error) => {
      notice.textContent = error.message
      notice.hidden = false
    })
  })
  async function post(url, headers, body) {
    headers['content-type'] = 'application/json'
    const response = await fetch(url, { method: 'POST', headers, body: JSON.stringify(body) })
    const answer = await response.json()
    if (!response.ok) throw new Error(answer.message ?? answer.error)
    return answer
  }`

interface AuthorizePage {
  /**
   * Written into the script as a global. `signIn` appends `/davinci` to apiRoot and sends
   * accessToken as the bearer of its first call.
   */
  readonly skProps: { apiRoot: string; policyId: string; accessToken: string }
  readonly formState: string
  readonly accountOrigin: string
  readonly consentOrigin: string
}

/**
 * `signIn` starts the flow, submits the credentials with the ids it got back, then fills in the
 * hidden form and submits it. That last step is a real navigation, so the browser can follow the
 * redirect to the account site. The hidden form is reached as `document.forms[1]`, so it must stay
 * the second form on the page, after the one in FORM. The script stands at the end because it
 * looks up the form as soon as it runs.
 */
export function authorizePage(page: AuthorizePage): string {
  return webPage(
    'Sign in',
    `<a class="skip-link" href="#main-content">Skip to content</a>
<nav><span>Sign in</span><a href="${page.accountOrigin}/#/en/register">Register</a></nav>
<main id="main-content" class="login-card">
  <header><small>One account for everything</small></header>
  ${FORM}
  <a href="${page.accountOrigin}/#/en/forgot-password">Forgotten password?</a>
  <footer><small>By signing in you accept the terms of use.</small></footer>
</main>
<footer>A simulated identity provider</footer>
<form id="pingOneDaVinciResponseForm" method="post" hidden>
  <input type="hidden" name="dvResponse" value="">
  <input type="hidden" name="state" value="${page.formState}">
</form>
<iframe title="Cookie consent" src="${page.consentOrigin}/"></iframe>
<script>
  var skProps = ${JSON.stringify(page.skProps, null, 2)}
  var skLoadingProps = {}
  addEventListener('message', ({ data }) => data === 'consent' && document.querySelector('iframe').remove())
  async function signIn(credentials) {
    const flows = skProps.apiRoot + '/davinci'
    const authorization = 'Bearer ' + skProps.accessToken
    const { id, interactionId, connectionId, capabilityName } =
      await post(flows + '/policy/' + skProps.policyId + '/start', { authorization })
    const answer = await post(
      flows + '/connections/' + connectionId + '/capabilities/' + capabilityName,
      { interactionid: interactionId },
      {
        id, interactionId, eventName: 'continue',
        nextEvent: { constructType: 'skEvent', eventName: 'continue', eventType: 'post' },
        parameters: { buttonType: 'form-submit', buttonValue: 'SIGNIN', ...credentials },
      },
    )
    const resume = document.forms[1]
    resume.action = answer.flowResponseUrl
    resume.dvResponse.value = answer.dvResponse
    resume.submit()
  }
  ${FORM_SCRIPT}
</script>`,
  )
}

/**
 * The redirect comes from the query inside the fragment: `#/login?redirect=abc` gives `abc`, and a
 * fragment without a query gives null, which is posted as it is. The empty headers object is there
 * for `post` to add the content type to.
 */
export function accountSitePage(): string {
  return webPage(
    'Your account',
    `<main>${FORM}</main>
<footer>A simulated account site</footer>
<script>
  async function signIn(credentials) {
    const redirect = new URLSearchParams(location.hash.split('?')[1]).get('redirect')
    const { destination } = await post('/sign-in', {}, { ...credentials, redirect })
    location.href = destination
  }
  ${FORM_SCRIPT}
</script>`,
  )
}

/**
 * Both buttons post the same message, so the parent learns that a choice was made but not which
 * one.
 */
export function consentPage(): string {
  const button = (title: string) =>
    `<button title="${title}" style="width: auto; margin: 0" onclick="parent.postMessage('consent', '*')">${title}</button>`
  return webPage(
    'Cookies',
    `<nav style="margin: auto; align-items: center">This site uses cookies.
${button('Accept all')}${button('Essential only cookies')}</nav>`,
  )
}
