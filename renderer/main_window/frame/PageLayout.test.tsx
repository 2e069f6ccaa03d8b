/*
 * Renders the page frame and checks it as a user meets it: selected entries, the series name, the
 * search box, pasted links and the request to sign in again. The search tests type into the field
 * and submit it, then look at the route, at the windows opened or at the requests that reached the
 * main process. Network answers come from a stubbed `fetch`, which is put back when the test ends.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { DeepLinkChannel } from '../../../shared/ipc/deepLink.ts'
import { F1TVAuthChannel } from '../../../shared/ipc/f1tvAuth.ts'
import { services } from '../../../shared/services.ts'
import { currentRoute, renderPage } from '../../../test/support/pages.tsx'
import { PageLayout } from './PageLayout.tsx'
// Loaded ahead, so that no test waits for its code.
import './SignInAgainDialog.tsx'

const HOUR_SECONDS = 3600

/**
 * Sets the whole text in one change, so the search box sees no partial input. The returned field
 * can be submitted directly, because the event bubbles up to the form.
 */
function type(text: string): HTMLElement {
  const field = screen.getByPlaceholderText('Search or open link...')
  fireEvent.change(field, { target: { value: text } })
  return field
}

/**
 * Gives a function, so the expiry counts from the moment the token is asked for. `exp` is in
 * seconds, hence the division by 1000.
 */
const tokenFor = (lifeSeconds: number) => () => ({
  subscriptionToken: 'token',
  subscriptionTokenPayload: { exp: Date.now() / 1000 + lifeSeconds },
})

// The second row covers a route below an entry's own, the third a page that belongs to no entry.
test.each([
  ['/home', 'F1', ['Dashboard']],
  ['/F1/Videos/12', 'F1', ['Videos']],
  ['/page/3950', 'F1', []],
  ['/indycar/onboards', 'IndyCar', ['Onboards']],
])('at %s the frame shows %s and selects %j', async (route, series, selected) => {
  const { container } = await renderPage(<PageLayout />, { route })
  const current = [...container.querySelectorAll('[aria-current=page]')]

  expect(current.map(({ textContent }) => textContent)).toEqual(selected)
  expect(screen.getByTitle('Switch racing series').textContent).toBe(`Ravelton for ${series}`)
  expect(screen.queryByLabelText('Go back') === null).toBe(route === '/home')
})

test('the link to the test stream keeps the whole address', async () => {
  await renderPage(<PageLayout />, { config: { environment: 'development' } })
  const link = screen.getByRole<HTMLAnchorElement>('link', { name: 'Test live stream' })
  // The address is encoded within the link's hash, so it is decoded before the comparison.
  expect(decodeURIComponent(link.hash)).toBe(`#/play/${services.dashTestStream}`)
})

test('the search box searches on Enter, and runs commands as they are typed', async () => {
  const { main } = await renderPage(<PageLayout />, { route: '/search?q=spa&year=1998' })
  screen.getByDisplayValue('spa')

  // The trailing space makes this an ordinary search, since commands must match exactly.
  // Submitting replaces `q` and keeps `year`.
  fireEvent.submit(type('/ts '))
  await waitFor(() => expect(currentRoute()).toBe('/search?q=%2Fts+&year=1998'))
  // No submit follows: the change alone has to run the command.
  type('/ts')
  await waitFor(() => expect(currentRoute()).toBe('/troubleshooting/discord'))
  type('/zaviriz')
  await screen.findByText('Developer mode enabled')
  expect(main.config).toMatchObject({ environment: 'development', devMode: true })
})

test.each([
  ['ravo://app/home', { deepLinks: ['ravo://app/home'], windows: [] }],
  ['https://ravelton.example/docs', { deepLinks: [], windows: ['https://ravelton.example/docs'] }],
  ['javascript:steal()', { deepLinks: [], windows: [] }],
])('a short link to %s opens %j', async (destination, opened) => {
  const open = vi.fn()
  vi.stubGlobal('open', open)
  vi.stubGlobal('fetch', async () => ({ ok: true, json: async () => ({ destination }) }))
  onTestFinished(() => void vi.unstubAllGlobals())
  const { main } = await renderPage(<PageLayout />, {
    answers: { [DeepLinkChannel.OPEN_URL]: () => {} },
  })

  const field = type('go.ravelton.example/x')
  // The async `act` lets the promises of the request settle before the results are read.
  await act(async () => fireEvent.submit(field))
  // The app's own scheme goes to the main process, a web address to a new window, and a script
  // address to neither.
  expect({
    deepLinks: main.requests(DeepLinkChannel.OPEN_URL).flat(),
    windows: open.mock.calls.map(([address]) => address),
  }).toEqual(opened)
})

test('a pasted link shows its wait, and counts only until the user does something else', async () => {
  const open = vi.fn()
  // Each request leaves its resolver here, so the test decides when and in which order the answers
  // arrive.
  const answers: (() => void)[] = []
  const video = { resultCode: 'OK', resultObj: { containers: [{ metadata: { contentId: 7 } }] } }
  vi.stubGlobal('open', open)
  vi.stubGlobal(
    'fetch',
    () => new Promise((done) => answers.push(() => done(Response.json(video)))),
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  await renderPage(<PageLayout />, { answers: { [F1TVAuthChannel.GET_TOKENS]: () => ({}) } })

  async function paste(path: string): Promise<void> {
    // Counting from the requests made so far shows that this paste sent one of its own.
    const asked = answers.length
    fireEvent.submit(type(`${services.streaming}${path}`))
    await waitFor(() => expect(answers).toHaveLength(asked + 1))
    screen.getByLabelText('Opening link')
  }

  await paste('/page/493/archive')
  // The search abandons the first link, so its wait ends at once, and the answer released
  // afterwards must open nothing.
  fireEvent.submit(type('monza'))
  await waitFor(() => expect(screen.queryByLabelText('Opening link')).toBeNull())
  await act(async () => answers[0]?.())

  await paste('/detail/7/race')
  // The same link again replaces the first wait. Both requests are answered, yet only one window
  // may open.
  await paste('/detail/7/race')
  for (const answer of answers.slice(1)) answer()
  await waitFor(() => expect(screen.queryByLabelText('Opening link')).toBeNull())
  expect(currentRoute()).toBe('/search?q=monza')
  // The 7 is the `contentId` in the stubbed answer. The route still shows the search, as the video
  // opened in a window of its own.
  expect(open.mock.calls).toEqual([['#/player/7', '_blank']])
})

// An answer that refuses the video gives one notice, a failed connection gives none.
test.each<[outcome: string, answer: () => Promise<Response>, notices: number]>([
  ['refused', async () => Response.json({ resultCode: 'KO' }), 1],
  ['out of reach', () => Promise.reject(new TypeError('Failed to fetch')), 0],
])('a pasted video that is %s gives its notice or none', async (_outcome, answer, notices) => {
  vi.stubGlobal('fetch', answer)
  onTestFinished(() => void vi.unstubAllGlobals())
  await renderPage(<PageLayout />, { answers: { [F1TVAuthChannel.GET_TOKENS]: () => ({}) } })

  fireEvent.submit(type(`${services.streaming}/detail/7/race`))
  screen.getByLabelText('Opening link')
  await waitFor(() => expect(screen.queryByLabelText('Opening link')).toBeNull())
  // Flushes pending updates, so that a notice arriving just after the wait would still be counted.
  await act(async () => {})
  expect(screen.queryAllByText('Failed to load video from URL')).toHaveLength(notices)
})

test('a token with less than 3 hours left asks for a sign-in, until it has more', async () => {
  const { main } = await renderPage(<PageLayout />, {
    answers: {
      [F1TVAuthChannel.GET_TOKENS]: tokenFor(3 * HOUR_SECONDS - 60),
      [F1TVAuthChannel.SIGN_IN]: () => true,
    },
  })
  await screen.findByText('Your token has expired')

  // Replaced before the click, so that the tokens read after the sign-in are the longer-lived
  // ones. The limit of 10,800 seconds lies between the two lives of 10,740 and 10,860.
  main.answer({ [F1TVAuthChannel.GET_TOKENS]: tokenFor(3 * HOUR_SECONDS + 60) })
  fireEvent.click(screen.getByText('Sign in using Ravelton'))
  await waitFor(() => expect(main.config.accountSetupCompleted).toBe(true))
  expect(screen.queryByText('Your token has expired')).toBeNull()
})
