/*
 * Runs the whole application in a test page, with a bridge that plays the main process, and checks
 * behaviour that crosses screens: theme, clock offset, shortcuts, link clicks, the settings dialog
 * and page views. The tests start through `openWindow`, which takes a route and the bridge's
 * answers. They then push changes through `main` or act on the page, and read the result from the
 * DOM, the route or the queue of analytics events. Where the order of events matters, a test holds
 * an answer back in a promise and releases it itself.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { SWRConfig } from 'swr'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getClockOffsetMs } from '../../shared/clockOffset.ts'
import { AnalyticsConsent, ColorTheme } from '../../shared/config/enumerations.ts'
import { ClockOffsetChannel } from '../../shared/ipc/clockOffset.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { services } from '../../shared/services.ts'
import {
  currentRoute,
  installBridge,
  type PageOptions,
  pressKey,
  queuedEvents,
} from '../../test/support/pages.tsx'
import { offerUpdate } from '../../test/support/updateService.ts'
import { AppRoot } from './AppRoot.tsx'

/**
 * The bridge has to be in place before the render, because `AppRoot` reads `window.f1rv` while it
 * renders and again in its effects. The new Map gives each window an empty SWR cache, so no answer
 * is carried over from an earlier test.
 */
async function openWindow(options: PageOptions) {
  const main = installBridge(options)
  const { container } = await act(async () =>
    render(
      <SWRConfig value={{ provider: () => new Map() }}>
        <AppRoot />
      </SWRConfig>,
    ),
  )
  return { main, container }
}

test('the page follows the theme, and loses its screen with the gate of its route', async () => {
  const { main, container } = await openWindow({ route: '/fiawec' })
  await waitFor(() => expect(currentRoute()).toBe('/fiawec/plus'))
  await waitFor(() => expect(container.textContent).not.toBe(''))
  expect(getComputedStyle(document.body).backgroundColor).toBe('#121212')

  // Both expectations follow without a wait, so the new theme and the closed route have to reach
  // the page within this one change.
  main.changeConfig({ colorTheme: ColorTheme.LIGHT, experimentalWECEnabled: false })
  expect(getComputedStyle(document.body).backgroundColor).toBe('#fff')
  expect(container.textContent).toBe('')
})

test('a pushed clock offset wins over the slower answer to the first request', async () => {
  // Left open until the test resolves it, which fixes the order: the push comes first and the
  // answer second.
  const answer = Promise.withResolvers<number>()
  const { main } = await openWindow({
    route: '/nowhere',
    answers: { [ClockOffsetChannel.GET]: () => answer.promise },
  })
  main.emit(ClockOffsetChannel.CHANGE, -1500)
  // The answer of 200 arrives after the pushed -1500. `followClockOffset` stopped wanting the
  // answer at the push, so the offset stays at -1500.
  await act(async () => answer.resolve(200))
  expect(getClockOffsetMs()).toBe(-1500)
})

test.each([
  ['/nowhere', true],
  ['/player-v3/1', false],
  ['/nowhere/video/1', false],
])('at %s, ctrl+comma opens the settings: %s; ctrl+shift+s always does', async (route, opens) => {
  await openWindow({ route })
  expect(pressKey('Comma', { ctrlKey: true })).toBe(opens)
  // A French keyboard.
  expect(pressKey('KeyM', { key: ',', ctrlKey: true })).toBe(opens)
  // Unlike ctrl+comma, this shortcut has to work at the two routes that refuse the other one as
  // well.
  expect(pressKey('KeyS', { ctrlKey: true, shiftKey: true })).toBe(true)
  await screen.findByRole('dialog', {}, { timeout: 20_000 })
})

test('a double click on a link opens one window', async () => {
  await openWindow({ route: '/nowhere' })
  // The link sits directly in the body, outside the React tree, and is still covered because the
  // click listener is on the document.
  const link = Object.assign(document.createElement('a'), { href: 'about:blank', target: '_blank' })
  document.body.append(link)
  onTestFinished(() => link.remove())
  // `fireEvent.click` returns false once a handler has called `preventDefault`. The click with
  // detail 1 passes and the one with detail 2 is stopped.
  expect([1, 2].map((detail) => fireEvent.click(link, { detail }))).toEqual([true, false])
})

test('closing the settings of a window that was opened for them leaves their route', async () => {
  offerUpdate()
  // The window starts at the settings route itself, so closing the dialog has to lead to some
  // other route rather than just uncover a page.
  await openWindow({ route: '/settings?section=general' })
  fireEvent.keyDown(await screen.findByRole('dialog', {}, { timeout: 20_000 }), { key: 'Escape' })
  await waitFor(() => expect(currentRoute()).not.toContain('/settings'))
})

test('a page that opens behind the settings closes them', async () => {
  await openWindow({ route: '/nowhere' })
  pressKey('KeyS', { ctrlKey: true, shiftKey: true })
  await screen.findByRole('dialog', {}, { timeout: 20_000 })
  window.location.hash = '/nowhere/else'
  // Sent by hand so that the router reads the changed hash now.
  fireEvent.popState(window)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

test('the settings stay open while the start gate and the sign-in page move on behind them', async () => {
  // The fake clock still advances with real time, so the timeouts of `waitFor` and `findByRole`
  // keep working, while the test can skip a whole second further down.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  // The gate waits for the check only in a window's first pass.
  sessionStorage.clear()
  // While this is unanswered the window stays at `/`, which leaves time to open the settings
  // before anything moves behind them.
  const check = Promise.withResolvers<Response>()
  offerUpdate().mockReturnValue(check.promise)
  await openWindow({
    route: '/',
    answers: {
      // A token exists only while the window is at the sign-in page, so that page finds the user
      // signed in and moves on, while other routes find no token.
      [F1TVAuthChannel.GET_TOKENS]: () =>
        currentRoute() === '/f1tv/sign_in' ? { subscriptionToken: 'token' } : {},
    },
  })
  pressKey('KeyS', { ctrlKey: true, shiftKey: true })
  await screen.findByRole('dialog', {}, { timeout: 20_000 })
  expect(currentRoute()).toBe('/')
  check.resolve(new Response(null, { status: 204 }))
  await waitFor(() => expect(currentRoute()).toBe('/onboarding/analytics'))
  // A dialog that closes fades out first.
  await act(() => vi.advanceTimersByTimeAsync(1000))
  // `getByRole` throws when there is no dialog, so this line is the check itself.
  screen.getByRole('dialog')
})

test('the page view of a stream names neither its address nor its token', async () => {
  await openWindow({ route: '/play/https://cdn.example/hunter2/live.mpd?sig=hunter2' })
  // Both the path and the hash end at `/play`; the stream's address and its `sig` parameter must
  // appear in neither.
  const address = `${location.origin}/play#/play`
  expect(queuedEvents('page_view')).toMatchObject([{ page_path: '/play', page_location: address }])
})

test('page views wait in the queue, and the tag loads once, only after consent', async () => {
  Object.assign(services, { analyticsMeasurementId: 'G-1', analyticsTagLoader: 'about:blank' })
  // `services` is a shared object, so the id would otherwise stay set for later tests.
  onTestFinished(() => void Object.assign(services, { analyticsMeasurementId: undefined }))
  const tags = () => [...document.querySelectorAll('script')].map(({ src }) => src)

  const { main } = await openWindow({ route: '/nowhere?a=1' })
  expect(queuedEvents('page_view')).toMatchObject([
    { page_path: '/nowhere?a=1', page_location: `${location.origin}/nowhere?a=1#/nowhere?a=1` },
  ])
  // A refusal is a config change too, and must not add the script.
  main.changeConfig({ analyticsConsent: AnalyticsConsent.DENIED })
  expect(tags()).toEqual([])

  main.changeConfig({ analyticsConsent: AnalyticsConsent.GRANTED })
  // A further change after consent would show a second script here if the tag were loaded on every
  // config change.
  main.changeConfig({ analyticsUserId: 'another' })
  expect(tags()).toEqual(['about:blank?id=G-1'])
})
