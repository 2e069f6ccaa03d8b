/*
 * Runs the content screens against faked services and a faked main process. The show helper
 * replaces fetch and window.open, mounts a screen at a route and returns the means to look at what
 * was requested or opened. A test changes an answer midway by assigning to its services object or
 * to a variable that a service reads, and the next request picks it up. Timers and globals are
 * restored after each test, so that none leaks into the next.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { Route, Routes } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { PlayerType } from '../../shared/config/enumerations.ts'
import type { F1TVContentContainer, F1TVContentMetadata } from '../../shared/f1tv/contentModel.ts'
import { F1TVAuthChannel } from '../../shared/ipc/f1tvAuth.ts'
import { type ListedSetupWindow, SetupManagerChannel } from '../../shared/ipc/setupManager.ts'
import { UtilsChannel } from '../../shared/ipc/utils.ts'
import { pressKey, queuedEvents, renderPage } from '../../test/support/pages.tsx'
import { AccountProvider } from '../components/accounts/accountDescriptors.ts'
import { useAccountActions } from '../components/accounts/useAccountActions.ts'
import { SearchResultsPage } from './SearchResultsPage.tsx'
import { ContentListPage, MyListPage, StreamList } from './screens.ts'

// What the weekend's well-formed catalogue can't show: missing fields, and answers that change.

type Services = Record<string, (init?: RequestInit) => object>

/**
 * The envelope in which the services wrap their containers. A row carries a second one of its own
 * under retrieveItems.
 */
const list = (...containers: object[]) => ({ resultCode: 'OK', resultObj: { containers } })
const row = (layout: string, ...items: F1TVContentContainer[]) => ({
  layout,
  retrieveItems: list(...items),
})
const video = (title: string, more?: F1TVContentMetadata) => ({
  metadata: { title, contentType: 'VIDEO', ...more },
})
/**
 * A function and not a constant, because the body of a Response can be read only once and each
 * request needs a fresh one.
 */
const refusal = () => new Response('down', { status: 503 })
/**
 * Gives undefined when the text stands outside any link, which is how the tests recognise a card
 * that leads nowhere.
 */
const linkOf = (text: string) => screen.getByText(text).closest('a')?.getAttribute('href')

/** Shows the screen before services that answer by a word of the address. */
async function show(element: ReactNode, route: string, services: Services) {
  const addresses: string[] = []
  const open = vi.fn()
  vi.stubGlobal('open', open)
  vi.stubGlobal('fetch', async (url: string | URL, init?: RequestInit) => {
    addresses.push(String(url))
    // The first service whose word occurs in the address answers, and an address that fits none
    // gets an empty object. The lookup happens at each request, so a service replaced later takes
    // effect.
    const body =
      Object.entries(services).find(([word]) => String(url).includes(word))?.[1](init) ?? {}
    // A ready Response keeps its own status, such as 503; any other object is sent as JSON with
    // status 200.
    return body instanceof Response ? body : Response.json(body)
  })
  // The same element stands under all three paths, so a screen finds its pageId or contentId in
  // the route, and screens without either fall under the last.
  const { main } = await renderPage(
    <Routes>
      {['/page/:pageId', '/content/:contentId', '*'].map((path) => (
        <Route key={path} path={path} element={element} />
      ))}
    </Routes>,
    {
      route,
      config: { playerType: PlayerType.OPEN },
      answers: {
        // The expiry of a token is counted in seconds, and 2 ** 40 of them lie thousands of years
        // ahead, so it can't run out during a test.
        [F1TVAuthChannel.GET_TOKENS]: () => ({
          entitlementToken: 'token',
          subscriptionTokenPayload: { SubscribedProduct: 'PREMIUM', exp: 2 ** 40 },
        }),
        [SetupManagerChannel.GET_WINDOWS]: () => [],
        [UtilsChannel.COPY_TO_CLIPBOARD]: () => {},
      },
    },
  )
  // Filters the addresses at the time of the call, so it counts the requests made up to then.
  return { main, open, askedFor: (word: string) => addresses.filter((one) => one.includes(word)) }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('cards describe their item and lead to it, or nowhere when it has no id', async () => {
  const replay = { contentSubtype: 'RACE_HIGHLIGHTS', uiDuration: '00:05:03', entitlement: 'Pro' }
  const meeting = {
    contentId: 9,
    title: 'Italy',
    longDescription: 'Italian GP',
    contentType: 'BUNDLE',
    contentSubtype: 'MEETING',
  }
  // Race has a zero duration and so shows no subtitle, even though it has on-board cameras.
  const items = list(
    video('Race', { contentId: 1, uiDuration: '00:00:00', emfAttributes: { OBC: true } }),
    video('Clip', { contentId: 'a/b', ...replay }),
    video('Lost'),
    { metadata: null },
    {
      metadata: {
        ...meeting,
        emfAttributes: { PageID: 5, MeetingKey: 12, Championship_Meeting_Ordinal: '7' },
      },
    },
    {
      metadata: { title: 'Archive', contentType: 'LAUNCHER' },
      actions: [{ href: '/page/1234/x' }],
    },
    { metadata: { title: 'Nowhere', contentType: 'LAUNCHER' }, actions: [{ href: '/page' }] },
    { metadata: { title: 'Only words' }, actions: [{ targetType: 'FREE_TEXT' }] },
  )
  const { main } = await show(<MyListPage />, '/f1tv/my_list', { MYLIST: () => items })
  await screen.findByText('Race')

  // The slash in the id 'a/b' must arrive as %2F, or it would split the route into one segment
  // more.
  expect(['Race', 'Clip', 'Lost', 'Italian GP', 'Nowhere'].map(linkOf)).toEqual([
    '#/content/1',
    '#/player-v2/a%2Fb',
    undefined,
    '#/page/5',
    undefined,
  ])
  // Splitting '/page/1234/x' at the slashes puts 1234 at index 2, where the launcher's page id is
  // read.
  expect(screen.getByRole('main').querySelector('a[href="#/page/1234"]')).not.toBeNull()
  expect(
    ['Race', 'Clip', 'Italian GP'].map(
      (title) => screen.getByText(title).closest('a')?.textContent,
    ),
  ).toEqual(['Race', 'Clip05:03RACE HIGHLIGHTSPro', 'Italian GPRound 07Italy'])
  expect(screen.queryByText('Only words')).toBeNull()

  fireEvent.contextMenu(screen.getByText('Italian GP'))
  expect(main.requests(UtilsChannel.COPY_TO_CLIPBOARD)).toEqual([
    ['{"contentId":9,"pageId":5,"meetingKey":12}'],
  ])
})

test('a change of My List counts only once the service has taken it', async () => {
  let items = list(video('Race', { contentId: 1 }))
  const services: Services = { USERSELECTIONS: () => items, LISTS: refusal }
  const { askedFor } = await show(<MyListPage />, '/f1tv/my_list', services)

  fireEvent.click(await screen.findByLabelText('Remove from your list'))
  // Waits until the refused request has gone out; replacing the service earlier could let the
  // first click succeed.
  await waitFor(() => expect(askedFor('LISTS')).toHaveLength(1))
  // The list empties only on a DELETE, so the text for an empty list proves both the method and
  // the reading anew.
  services.LISTS = (init) => {
    if (init?.method === 'DELETE') items = list()
    return {}
  }
  // The label still has to say 'Remove' here, which shows that the refusal left the card as it
  // was.
  fireEvent.click(screen.getByLabelText('Remove from your list'))

  await screen.findByText('No content in your list')
  // One event for two clicks: the refused change must not be tracked.
  await waitFor(() =>
    expect(queuedEvents('feature_interaction')).toEqual([
      { feature: 'content_item.my_list_mutation', value: 'DELETE', content_id: 1 },
    ]),
  )
})

function SearchWithSignOut() {
  const { signOut } = useAccountActions()
  return (
    <>
      <SearchResultsPage />
      <button type="button" onClick={() => signOut(AccountProvider.F1TV)}>
        Leave
      </button>
    </>
  )
}

test("a sign-out takes the marks of the user's list off the cards", async () => {
  const race = video('Race', { contentId: 1 })
  const { main } = await show(<SearchWithSignOut />, '/search?q=race', {
    PAGE: () => list(row('hero', race)),
    MYLIST: () => list(race),
  })
  await screen.findByLabelText('Remove from your list')

  // Set before the click, since signing out asks for these answers. MYLIST goes on returning the
  // race, so the mark can vanish only through the sign-out.
  main.answer({ [F1TVAuthChannel.SIGN_OUT]: () => true, [F1TVAuthChannel.GET_TOKENS]: () => ({}) })
  fireEvent.click(screen.getByText('Leave'))
  await screen.findByLabelText('Add to your list')
})

test('a page says why it has nothing to show, at first and after a failed refresh', async () => {
  const services: Services = { PAGE: refusal }
  await show(<ContentListPage />, '/page/5', services)
  await screen.findByText(/^Something went wrong: Failed to get content for page 5/)
  expect(screen.queryByLabelText('Loading')).toBeNull()

  // The second container has neither items nor metadata and must not keep the hero row from
  // showing.
  services.PAGE = () => list(row('hero', video('Race')), { layout: 'plain' })
  pressKey('KeyR')
  await screen.findByText('Featured Videos')

  services.PAGE = refusal
  pressKey('KeyR')
  await screen.findByText(/^Something went wrong: Failed to get content for page 5/)
  // After a failed refresh the earlier content stays mounted but hidden, with the error in its
  // place.
  expect(screen.getByText('Featured Videos').closest('[hidden]')).not.toBeNull()
})

test('a page is back within a minute of the end of a long outage', async () => {
  vi.useFakeTimers()
  const services: Services = { PAGE: refusal }
  await show(<ContentListPage />, '/page/5', services)
  // Half an hour of refusals gives a growing retry delay time to build up far beyond a minute.
  await act(() => vi.advanceTimersByTimeAsync(30 * 60_000))

  services.PAGE = () => list(row('hero', video('Race')))
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  // Read at once instead of waited for, so the row has to be there when the minute ends.
  screen.getByText('Featured Videos')
})

test('a schedule without keys and ids asks for nothing and opens nothing', async () => {
  const meeting = {
    metadata: { season: 2025, emfAttributes: { MeetingKey: 1, Global_Meeting_Name: 'Monza' } },
  }
  // The replay has no contentId, so its button must be disabled and a right click on it must open
  // nothing. The warm-up has one and accounts for the single window opened.
  const events = [
    video('Race Replay', { emfAttributes: {} }),
    video('WEEKEND WARM-UP', { contentId: 3, emfAttributes: {} }),
  ]
  const { askedFor, open } = await show(<ContentListPage />, '/page/395', {
    PAGE: () => list(row('gp_banner', meeting), row('schedule', { events })),
    '/season/2025': () => ({
      meetings: [
        { meeting_key: '1' },
        { meeting_data: { season: 2025, name: 'Baku' } },
        { meeting_data: { season: 2025, name: 'Austin' } },
      ],
    }),
  })
  await screen.findByText('Race')
  screen.getByText('Weekend Warm-Up')
  expect(screen.getByRole('button', { name: 'Watch replay' })).toHaveProperty('disabled', true)
  fireEvent.contextMenu(screen.getByRole('link', { name: 'Watch replay' }))
  expect(open.mock.calls).toEqual([['#/player/3', '_blank']])

  fireEvent.click(await screen.findByLabelText('Next Grand Prix'))
  screen.getByText('2025 Baku')
  fireEvent.click(screen.getByLabelText('Next Grand Prix'))
  screen.getByText('2025 Austin')
  screen.getByText('Weekend Warm-Up')
  expect(screen.getByLabelText('Next Grand Prix')).toHaveProperty('disabled', true)
  // Lets pending promises settle, so that a request set off by the last step would be counted
  // below.
  await act(async () => {})
  // Only the first meeting has a key, so stepping on to Baku and Austin must not add a request.
  expect(askedFor('/meetings/')).toHaveLength(1)
  expect(askedFor('/PAGE/').filter((address) => !address.includes('/395/'))).toEqual([])
})

test('a query that is too short is not sent', async () => {
  const { askedFor } = await show(<SearchResultsPage />, '/search?q=ab', {})
  screen.getByText('Search Results for: "ab"')
  // Besides sending no request, the page must show neither a loading sign nor an alert.
  expect([
    askedFor('/R/ENG/'),
    screen.queryByLabelText('Loading'),
    screen.queryByRole('alert'),
  ]).toEqual([[], null, null])
})

const FEEDS = {
  contentId: 7,
  additionalStreams: [{ title: 'DATA', type: 'additional', channelId: 2 }],
}

test('a session without keys lists its feeds, marks the open ones and asks the maker nothing', async () => {
  const { main, open, askedFor } = await show(<StreamList />, '/content/7', {
    VIDEO: () => list({ metadata: FEEDS }),
  })
  fireEvent.contextMenu(await screen.findByText('Data Channel'))
  expect(open.mock.calls).toEqual([['#/player/7/2', '_blank']])

  // The window's id is the text '7' while the feeds carry the number 7, and the two must match.
  // The second round has the same channel under another id, so the chip must go away again.
  for (const [contentId, chips] of [
    ['7', 1],
    ['8', 0],
  ] as const) {
    const state = { streamData: { contentId, type: 'additional', channelId: 2 } }
    main.answer({
      [SetupManagerChannel.GET_WINDOWS]: () => [
        { type: 'f1tv.player', state } as ListedSetupWindow,
      ],
    })
    // The event makes the page ask for the windows again, so the new answer has to be in place
    // before it.
    main.emit(SetupManagerChannel.WINDOWS_CHANGED)
    await waitFor(() => expect(screen.queryAllByText('Open')).toHaveLength(chips))
  }
  expect(askedFor('/meetings/')).toEqual([])
})

test.each([
  ['a session', 'Open setup', StreamList, '/content/7', 'VIDEO'],
  ['a catalogue page', 'Set up F1 TV Account', ContentListPage, '/page/5', 'PAGE'],
])('a dialog stays open over %s whose refresh fails', async (_name, opener, Page, route, word) => {
  // Lets the faked clock run along with real time, without which the waiting queries could stall.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  const services: Services = { [word]: () => list({ metadata: FEEDS }) }
  const { main } = await show(<Page />, route, services)
  async function refresh(): Promise<void> {
    // Moves past the span in which SWR by default merges repeated requests; the online event then
    // makes it read again.
    await act(() => vi.advanceTimersByTimeAsync(5000))
    act(() => void window.dispatchEvent(new Event('online')))
  }

  // Without tokens the catalogue page offers the account set-up, whose dialog the second case
  // opens.
  main.answer({
    [SetupManagerChannel.SETUPS_GET]: () => [],
    [F1TVAuthChannel.GET_TOKENS]: () => ({}),
  })
  await refresh()
  const button = await screen.findByText(opener)
  fireEvent.click(button)
  await screen.findByRole('dialog')

  services[word] = refusal
  await refresh()
  await screen.findByText(/^Something went wrong/)
  // The button is hidden with the rest of the content. The role query on the next line skips
  // hidden elements, so the dialog must stand outside that part.
  expect(button.closest('[hidden]')).not.toBeNull()
  screen.getByRole('dialog')
})

test('a double click on "Open all" opens each feed once', async () => {
  const { open } = await show(<StreamList />, '/content/7', {
    VIDEO: () => list({ metadata: FEEDS }),
  })
  const button = await screen.findByText('Open all')
  vi.useFakeTimers()
  // Browsers count the clicks in detail, so a double click arrives as one event with 1 and another
  // with 2.
  for (const detail of [1, 2]) fireEvent.click(button, { detail })
  // Runs whatever the clicks have put off, so that a second round of windows would show up in the
  // count.
  vi.runOnlyPendingTimers()
  expect(open.mock.calls).toEqual([['#/player-v2/7/2', '_blank']])
})

test('announced live timing is asked for again once it is due, also after refusals, and the tick is kept', async () => {
  // Only the date and the intervals are faked; setTimeout goes on in real time.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  // A start 100 seconds ahead is announced as 'in 2 minutes'.
  const start = new Date(Date.now() + 100_000)
  const live = {
    ...FEEDS,
    contentSubtype: 'LIVE',
    meetingKey: 'a/b',
    emfAttributes: { MeetingSessionKey: 4 },
  }
  // Each request takes one refusal from the front, and once the queue is empty the regular answer
  // returns.
  const refusals: Response[] = []
  const { askedFor } = await show(<StreamList />, '/content/7', {
    VIDEO: () => list({ metadata: live }),
    '/meetings/a%2Fb/sessions/4': () =>
      refusals.shift() ?? {
        live_timing_available: Date.now() > start.getTime(),
        live_timing_availability_start: start,
        live_timing_availability_end: start,
      },
  })
  await screen.findByText('in 2 minutes')
  // Ticked while the timing is still to come, so that the last line can tell whether the tick
  // outlives the refreshes.
  fireEvent.click(screen.getByRole('checkbox', { name: 'Live Timing' }))

  await act(() => vi.advanceTimersByTimeAsync(99_000))
  // One second before the start there has been only the first request, so nothing is polled ahead
  // of time.
  expect(askedFor('/sessions/')).toHaveLength(1)
  refusals.push(...[503, 429].map((status) => Response.json({ error: 'busy' }, { status })))
  await act(() => vi.advanceTimersByTimeAsync(2000))
  // Each second gets its own act, so that React can handle an answer and set its next timer before
  // the clock moves on.
  for (let second = 0; second < 4; second++) await act(() => vi.advanceTimersByTimeAsync(1000))
  // An empty queue proves that both refusals were received, and that the page asked again after
  // each.
  expect(refusals).toEqual([])
  await screen.findByText(/^View real-time car telemetry/)
  expect(screen.getByRole('checkbox', { name: 'Live Timing' })).toHaveProperty('checked', true)
})
