/*
 * Opens the troubleshooting page against a weekend that can be made to misbehave, and checks what
 * its rows, its copied report and its submitted diagnostics say. A typical test causes one trouble
 * through `weekend.control` or a changed sign-in, re-runs the checks with the R key and reads the
 * row with `rowText`. One application and one page serve all tests, so `afterEach` and
 * `changeSignIn` put the weekend and the account back.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { readClipboardPicture } from '../support/clipboard.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { waitFor } from '../support/waitFor.ts'

/** Their outcomes depend on the machine that runs the test. */
const MACHINE_CHECKS =
  /^(system_resources|system_uptime|system_clock_accuracy|recent_logs|streaming_software)$/

let weekend: Weekend
let app: App
let page: Page

const button = (name: string) => page.getByRole('button', { name, exact: true })
const rowText = (title: string) =>
  page
    .getByRole('listitem')
    .filter({ has: page.getByText(title, { exact: true }) })
    .textContent()

async function waitForChecks(): Promise<void> {
  // The row must be there first: a page without a list has no busy rows either, and the count
  // would be 0 at once.
  await page.getByText('Widevine CDM version').waitFor()
  await expect.poll(() => page.locator('li[aria-busy=true]').count(), { timeout: 40_000 }).toBe(0)
}

/** Costs nothing when an earlier test has left the page open. */
async function openChecks(): Promise<void> {
  await app.goTo('/troubleshooting')
  await waitForChecks()
}

async function signInAs(account: keyof Weekend['accounts']): Promise<void> {
  await page.evaluate(
    ({ login, password }) => window.f1rv.f1tvAuth.signInWithCredentials(login, password),
    weekend.accounts[account],
  )
}

/** The next test starts with the usual account again. */
function changeSignIn(change: () => Promise<unknown>): Promise<unknown> {
  // Registered before the change, so the usual account returns even when the change or the test
  // fails.
  onTestFinished(() => signInAs('premium'))
  return change()
}

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startSignedInApp({ weekend })
  page = app.mainPage
})
afterEach(async () => {
  await weekend.control.clearFaults()
  await weekend.control.blockPlayback()
  await weekend.control.setTimeSkew(0)
  await weekend.control.changeAccount('premium', { status: 'active' })
  await weekend.control.setLocation('NL', 'NLD')
})
afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

test('on a healthy weekend only Widevine fails, and the copied report holds nothing private', async () => {
  await openChecks()
  await page.keyboard.press('c')
  await page.getByText('Diagnostics copied to clipboard').waitFor()

  // An empty clipboard becomes undefined, which makes `waitFor` try again.
  const text = await waitFor('the report', () =>
    page.evaluate(async () => (await navigator.clipboard.readText()) || undefined),
  )
  // The video results sit one level deeper, so they are lifted out to count and filter all results
  // in one list.
  const { type, video_playback, ...others } = JSON.parse(text)
  const results = Object.entries<{ status: string }>({ ...others, ...video_playback })
  // The count catches a check that is absent from the report, which the filter below would let
  // pass.
  expect([type, results.length]).toEqual(['troubleshooting-report', 29])
  expect(
    results
      .filter(([key, { status }]) => !MACHINE_CHECKS.test(key) && !/success|info/.test(status))
      .map(([key]) => key),
  ).toEqual(['widevine_cdm_version'])

  const { installId } = await page.evaluate(() => window.f1rv.config.get())
  const { lastName, login } = weekend.accounts.premium
  for (const secret of ['eyJ', '.m3u8', installId, lastName, login]) {
    expect(text).not.toContain(secret)
  }

  await page.keyboard.press('s')
  await page.getByText('Screenshot copied to clipboard').waitFor()
  expect((await waitFor('the picture', () => readClipboardPicture(page))).height).toBeGreaterThan(
    1500,
  )
})

test('the playback tokens that the video checks left can be cleared', async () => {
  await openChecks()
  // The page can still be open from an earlier test; the re-run makes the video checks leave their
  // tokens within this one.
  await page.keyboard.press('r')
  await waitForChecks()
  await button('Clear playback tokens').press('Enter')
  await page.getByText('No playback tokens found').waitFor()
})

// Each cause is a function because the table is built before `beforeAll` has set `weekend` and
// `page`. The skew of -150,000 ms puts the weekend's clock 2.5 minutes back, so the machine's own
// appears 2.5 minutes fast.
test.each<[trouble: string, cause: () => Promise<unknown>, title: string, finding: RegExp]>([
  [
    'a skewed clock',
    () => weekend.control.setTimeSkew(-150_000),
    'System clock accuracy',
    /2\.5 minutes fast/,
  ],
  [
    'another country',
    () => weekend.control.setLocation('GB', 'GBR'),
    'Session token country validity',
    /doesn't match your session location.*sign out/is,
  ],
  [
    'a VPN',
    () => weekend.control.blockPlayback('vpn'),
    'Video playback for 2023 season, F1TV Pro',
    /detected usage of a VPN/,
  ],
  [
    'an embargo',
    () => weekend.control.blockPlayback('embargo'),
    'Video playback for 2023 season, F1TV Pro',
    /wait until after midnight/,
  ],
  [
    'a refused manifest',
    () =>
      weekend.control.addFault({ service: 'video', type: 'refuse', status: 403, body: 'Go away' }),
    'Video playback for 2023 season, F1TV Pro',
    /HTTP Error: Forbidden \(403\): Go away/,
  ],
  [
    'a refused service',
    () =>
      weekend.control.addFault({
        service: 'maker',
        path: '/releases/latest',
        type: 'refuse',
        status: 503,
      }),
    'Ravelton version',
    /Unable to retrieve latest release/,
  ],
  [
    'an inactive subscription',
    () => weekend.control.changeAccount('premium', { status: 'inactive' }),
    'Video playback for 2023 season, F1TV Pro',
    /Failed to retrieve playback URL: Content from the VOD package cannot be viewed/,
  ],
  [
    "a partner's account",
    () => changeSignIn(() => signInAs('partner')),
    'Subscription provider',
    /through Viaplay \(Netherlands\)/,
  ],
  [
    'signing out',
    () => changeSignIn(() => page.evaluate(() => window.f1rv.f1tvAuth.signOut())),
    'Subscription provider',
    /No subscription token found/,
  ],
])('a re-run finds %s', async (_trouble, cause, title, finding) => {
  // The checks have finished before the trouble starts, so it is up to the re-run to find it.
  await openChecks()
  await cause()
  await page.keyboard.press('r')
  await expect.poll(() => rowText(title)).toMatch(finding)
  // Lets the other checks end before `afterEach` lifts the trouble, so that none runs on into the
  // next test.
  await waitForChecks()
})

test.runIf(process.platform === 'linux')('a re-run finds a process named "obs"', async () => {
  // The script prints only after it has taken the name, so its first output tells that the checks
  // can look for it; the interval keeps it alive until it is killed.
  const script = "process.title = 'obs'; console.log('named'); setInterval(() => {}, 1000)"
  const obs = spawn(process.execPath, ['-e', script])
  onTestFinished(() => void obs.kill())
  await once(obs.stdout, 'data')
  await openChecks()
  await page.keyboard.press('r')
  await expect.poll(() => rowText('Streaming/screen capture software')).toMatch(/detected OBS/)
})

test('a typed code sends fresh results once, although one service stays silent', async () => {
  await weekend.control.addFault({ service: 'sportAPI', path: '/whereami', type: 'stall' })
  await app.goTo('/troubleshooting/discord')
  // The keys go to whatever has the focus, so typing has to wait for the first box.
  await page.getByLabel('Digit 1 of OTP').and(page.locator(':focus')).waitFor()
  // The dash and the space don't count: the service knows the code as the nine characters
  // K7R2SD9CC.
  await page.keyboard.type('K7R-2SD 9CC\n')
  await page.getByText('Diagnostics submitted successfully').waitFor({ timeout: 60_000 })

  // A late answer replaces the failure in the list, but isn't sent.
  await weekend.control.clearFaults()
  await button('Details').press('Enter')
  await page.getByText('Your current location matches your session location').waitFor()
  // An array must match in length as well, so one entry proves that the diagnostics were sent
  // once.
  expect(await weekend.control.getDiagnostics('K7R2SD9CC')).toMatchObject([
    {
      account_status: { status: 'success', loading: false },
      session_token_country: {
        status: 'error',
        loading: false,
        details: 'Failed to determine your current location',
      },
    },
  ])
})

test("a link with a code asks first, and the service's refusal is shown", async () => {
  // Not awaited, because the call may stay open until the dialog is answered further down; the
  // `catch` keeps a rejection from counting as unhandled.
  void page
    .evaluate(() =>
      window.f1rv.deepLink.openURL('ravelton://app/troubleshooting/discord/NO_TICKET'),
    )
    .catch(() => {})
  const question = await app.waitForDialog()
  expect(question.detail).toContain('NO_TICKET')
  await question.choose('Send diagnostics')
  await page.getByText('Error while submitting diagnostics: No ticket has this code').waitFor()
})
