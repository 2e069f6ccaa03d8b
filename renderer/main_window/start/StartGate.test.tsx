/*
 * Drives the start gate through sign-in, onboarding, update checks and installs, with the update
 * banner standing in for the home page. The update service is faked by offerUpdate and the main
 * process by a table of answers, both set before the gate mounts because its check starts at once.
 * A test then looks at the route reached and at the requests the main process received. A
 * QUIT_AND_INSTALL request means that a restart was asked for, a CHECK_FOR_UPDATES request that a
 * download was.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { Route, Routes } from 'react-router'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import type { ConfigLayer } from '../../../shared/config/config.ts'
import { AnalyticsConsent } from '../../../shared/config/enumerations.ts'
import { AutoUpdaterChannel, type UpdateRelease } from '../../../shared/ipc/autoUpdater.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { WindowChannel } from '../../../shared/ipc/window.ts'
import { ONBOARDED } from '../../../test/support/onboarded.ts'
import {
  currentRoute,
  type PageOptions,
  pressKey,
  queuedEvents,
  renderPage,
} from '../../../test/support/pages.tsx'
import { offerUpdate } from '../../../test/support/updateService.ts'
import { UpdateBanner } from '../../components/updates/UpdateBanner.tsx'
import { StartGate } from './StartGate.tsx'

/**
 * The main process's answer for a release on disk. Its name is the one that the tests offer,
 * 2.1.0.
 */
const UPDATE = { releaseName: '2.1.0', releaseNotes: '', releaseDate: new Date(), updateURL: '' }
const INSTALL_ID = '0b7c5d52-3c1e-4f0a-9a55-6d1f2e3a4b5c'

// The gate records its pass in sessionStorage. A key left by one test would keep the gate of the
// next from installing.
afterEach(() => sessionStorage.clear())

/**
 * Defaults describe a signed-in, onboarded user with one window and nothing downloaded. A test's
 * own config and answers are spread last, so they win.
 */
function openGate({ config, answers, bridge }: PageOptions = {}) {
  return renderPage(
    <Routes>
      <Route path="/" element={<StartGate />} />
      <Route path="/home" element={<UpdateBanner />} />
      <Route path="*" element={null} />
    </Routes>,
    {
      bridge,
      config: { ...ONBOARDED, ...config },
      answers: {
        [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken: 'token' }),
        [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => undefined,
        [AutoUpdaterChannel.QUIT_AND_INSTALL]: () => {},
        [WindowChannel.IS_ALONE]: () => true,
        ...answers,
      },
    },
  )
}

/**
 * Changing the hash and sending popstate makes the router show the gate in the same session, where
 * PASSED_KEY is already set.
 */
async function passGateAgain(): Promise<void> {
  await act(async () => {
    location.hash = '/'
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await waitFor(() => expect(currentRoute()).toBe('/home'))
}

// Without a token the gate leads to sign-in whatever the config says. The middle rows each leave
// one onboarding step open, and the last has none left.
test.each<[route: string, config: ConfigLayer, token?: string]>([
  ['/f1tv/sign_in', {}],
  ['/onboarding/analytics', { analyticsConsent: AnalyticsConsent.PENDING }, 'token'],
  ['/onboarding/tutorial', { onboardingTutorialCompleted: false }, 'token'],
  ['/onboarding/pre-check', { onboardingPrecheckCompleted: false }, 'token'],
  ['/home', {}, 'token'],
])('without an update the gate leads to %s', async (route, config, subscriptionToken) => {
  offerUpdate()
  await openGate({
    config,
    answers: { [F1TVAuthChannel.GET_TOKENS]: () => ({ subscriptionToken }) },
  })
  await waitFor(() => expect(currentRoute()).toBe(route))
})

// Both rows have an install ID in their config, but it is sent as a header just when consent was
// granted.
test.each([
  [AnalyticsConsent.GRANTED, { 'x-rv-install-id': INSTALL_ID }],
  [AnalyticsConsent.DENIED, {}],
])('a check that fails holds nobody up (consent %s)', async (analyticsConsent, identity) => {
  const fetch = offerUpdate().mockResolvedValue(new Response('', { status: 503 }))
  await openGate({
    config: { analyticsConsent, installId: INSTALL_ID, updateChannel: 'beta' },
    bridge: { platform: 'darwin', arch: 'arm64' },
  })
  await waitFor(() => expect(currentRoute()).toBe('/home'))

  // The address is put together from platform, architecture, running version and channel, here
  // darwin_arm64, 2.0.0 and beta.
  expect(fetch.mock.calls[0]).toEqual([
    new URL('https://api.ravelton.example/api/v1/releases/update/darwin_arm64/2.0.0?channel=beta'),
    {
      headers: { 'x-rv-version': '2.0.0', ...identity },
      cache: 'no-store',
      signal: expect.any(AbortSignal),
    },
  ])
})

test('a check that never answers can be skipped after 10 s', async () => {
  // The fake clock has to be in place before the gate renders, or its timers would run on the real
  // one.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  offerUpdate(new Promise<never>(() => {}))
  await openGate()

  // 9,900 ms and then 100 ms add up to the gate's 10,000 ms delay. Comparing the whole body's text
  // before that proves that no skip button is there yet.
  await act(() => vi.advanceTimersByTimeAsync(9_900))
  expect(document.body.textContent).toBe('Checking for updates...')
  await act(() => vi.advanceTimersByTimeAsync(100))
  fireEvent.click(screen.getByText('Skip checking for updates'))
  expect([currentRoute(), queuedEvents('skip_update')]).toEqual(['/home', [{}]])
})

test('a check without an answer counts as failed after 20 s', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  offerUpdate(new Promise<never>(() => {}))
  await openGate()
  // Nobody clicks here: the gate moves on by itself once the check stops counting as running.
  await act(() => vi.advanceTimersByTimeAsync(20_000))
  expect(currentRoute()).toBe('/home')
})

test('a release that is downloaded already is installed without another download', async () => {
  offerUpdate({ name: '2.1.0' })
  const { main } = await openGate({
    answers: { [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => UPDATE },
  })

  // The downloaded release is found first, so the restart is requested without a
  // CHECK_FOR_UPDATES.
  await waitFor(() => expect(main.requests(AutoUpdaterChannel.QUIT_AND_INSTALL)).toHaveLength(1))
  expect(main.requests(AutoUpdaterChannel.CHECK_FOR_UPDATES)).toEqual([])
})

// No download is requested here, so the automatic install ends in hasFailed and the gate shows its
// manual choice. The campaign in the link tells the gate's button from the banner's.
test('where updates cannot install themselves, gate and banner offer the download page', async () => {
  offerUpdate({ name: '2.1.0' })
  const { main } = await openGate()
  const downloadPage = () => screen.getByText('Download update').getAttribute('href')

  const carryOn = await screen.findByText('Continue with outdated version')
  expect(downloadPage()).toContain('/download?utm_source=app&utm_campaign=pre-launch-update')
  fireEvent.click(carryOn)

  await screen.findByText(/You currently have version v2.0.0 installed, but 2.1.0 is available/)
  expect(downloadPage()).toContain('utm_campaign=update-banner')
  expect(main.requests(AutoUpdaterChannel.CHECK_FOR_UPDATES)).toEqual([])
})

test('after a skip the download never quits the application; the banner offers that', async () => {
  offerUpdate({ name: '2.1.0' })
  // Held open by hand, so that the skip falls in the middle of the download.
  const download = Promise.withResolvers<UpdateRelease>()
  const { main } = await openGate({
    bridge: { platform: 'win32' },
    answers: { [AutoUpdaterChannel.CHECK_FOR_UPDATES]: () => download.promise },
  })
  await screen.findByText('Installing update...')
  // Skipping unmounts the gate, which clears isAwaited in useAutomaticInstall while its download
  // goes on.
  pressKey('KeyS', { shiftKey: true })
  await screen.findByText('Update and restart')

  // The release has to count as downloaded before the promise resolves, since the banner and the
  // second pass ask for it afterwards.
  main.answer({ [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => UPDATE })
  await act(async () => download.resolve(UPDATE))
  // The event is tracked before isAwaited is looked at, so it is queued even after a skip.
  expect(queuedEvents('update_downloaded')).toHaveLength(1)

  await passGateAgain()
  expect(main.requests(AutoUpdaterChannel.QUIT_AND_INSTALL)).toEqual([])

  fireEvent.click(await screen.findByText('Update and restart'))
  await waitFor(() => expect(main.requests(AutoUpdaterChannel.QUIT_AND_INSTALL)).toHaveLength(1))
})

test('after a skip during the check, the banner asks for itself and has the release downloaded', async () => {
  // Just the first request, the gate's, stays unanswered. The banner's own request then gets the
  // release.
  offerUpdate({ name: '2.1.0' }).mockReturnValueOnce(new Promise(() => {}))
  const { main } = await openGate({
    bridge: { platform: 'win32' },
    answers: { [AutoUpdaterChannel.CHECK_FOR_UPDATES]: () => UPDATE },
  })
  pressKey('KeyS', { shiftKey: true })
  await screen.findByText('Update and restart')
  expect(main.requests(AutoUpdaterChannel.CHECK_FOR_UPDATES)).toHaveLength(1)
})

test.each([
  ['from the start', 0],
  ['since the download', 1],
])('with other windows open %s, the release is left to the banner', async (_name, aloneCount) => {
  offerUpdate({ name: '2.1.0' })
  // The call under way is already counted. With 0 the first question is answered no, before any
  // download; with 1 the first is answered yes and the second, after the download, no.
  const isAlone = vi.fn(() => isAlone.mock.calls.length <= aloneCount)
  const { main } = await openGate({
    bridge: { platform: 'win32' },
    answers: {
      [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => UPDATE,
      [WindowChannel.IS_ALONE]: isAlone,
    },
  })
  await screen.findByText('Update and restart')
  expect(main.requests(AutoUpdaterChannel.QUIT_AND_INSTALL)).toEqual([])
})

test("a release that appears after the start isn't installed by coming through the gate again", async () => {
  // The gate's check gets a 204, meaning no release, so it lets the user through and marks the
  // pass. The banner's later check finds 2.1.0.
  offerUpdate({ name: '2.1.0' }).mockResolvedValueOnce(new Response(null, { status: 204 }))
  const { main } = await openGate({
    bridge: { platform: 'win32' },
    answers: { [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => UPDATE },
  })
  await screen.findByText('Update and restart')

  // The second gate has an offer and a downloaded release at hand, but PASSED_KEY keeps it from
  // using them.
  await passGateAgain()
  expect(main.requests(AutoUpdaterChannel.QUIT_AND_INSTALL)).toEqual([])
})
