/*
 * Starts the simulated weekend once and tests its streaming service over real HTTP. Pages go
 * through the app's own `mapPageContent`, so the tests see the sections that the app would see.
 * All tests share one server and one default token, so a test that changes the server's behaviour
 * must undo it before it ends.
 */
import { afterAll, expect, test } from 'vitest'
import { TROUBLESHOOTING_CONTENT_ITEMS } from '../../shared/config/troubleshootingContent.ts'
import type { F1TVContentContainer, F1TVPageResponse } from '../../shared/f1tv/contentModel.ts'
import { mapPageContent } from '../../shared/f1tv/pageContent.ts'
import { startWeekend } from '../weekend.ts'

/**
 * Awaited at the top level because the `test.each` table below needs the sessions while the tests
 * are still being collected, which is before any `beforeAll` hook runs.
 */
const { services, control, stop } = await startWeekend()
afterAll(stop)

const { running, recordedRace } = await control.getContent()
const token = await control.issueToken()

const SIDEBAR_PAGES = [395, 10295, 493, 413, 410]
const DEVICE = { 'x-f1-device-info': 'device=web;screen=browser' }

const ask = (path: string, init?: RequestInit) => fetch(services.streaming + path, init)
const read = async (path: string, init?: RequestInit) => (await ask(path, init)).json()

async function readPage(pageId: number, query = '') {
  const answer: F1TVPageResponse = await read(
    `/2.0/R/ENG/WEB_DASH/ALL/PAGE/${pageId}/PREMIUM/2${query}`,
  )
  return mapPageContent(String(pageId), answer)
}

/**
 * Asks as `player_tm`, so a race answers with `tme` and other videos with `url`. The raw response
 * is returned because some tests need its status.
 */
function play(contentId: unknown, { ascendontoken = token, query = '', format = 'WEB_HLS' } = {}) {
  return ask(
    `/3.0/R/ENG/${format}/ALL/CONTENT/PLAY?contentId=${contentId}&player=player_tm${query}`,
    {
      headers: { ...DEVICE, ascendontoken },
    },
  )
}

const titlesOf = (items: readonly F1TVContentContainer[]) =>
  items.map((item) => item.metadata?.title)

test('every link leads to a page, and every video on them plays', async () => {
  const pageIds = new Set(SIDEBAR_PAGES)
  const contentIds = new Set<unknown>(TROUBLESHOOTING_CONTENT_ITEMS.map((item) => item.contentId))
  // A Set's loop also visits what is added while it runs, so newly found pages are walked in turn.
  // A page that is already known isn't added twice, which lets the walk end.
  for (const pageId of pageIds) {
    const page = await readPage(pageId)
    expect(page.content.length + page.schedules.length, `page ${pageId}`).toBeGreaterThan(0)
    // The id is the third part of the link: '/page/395/x' splits into '', 'page', '395' and 'x'. A
    // bundle without a link gives NaN, which is then asked for as a page and shows up in the
    // label.
    for (const { actions } of page.contentBundles)
      pageIds.add(Number(actions?.[0]?.href?.split('/')[2]))
    for (const { metadata } of page.videoContainers) contentIds.add(metadata?.contentId)
  }

  const addresses = new Set<string>()
  for (const contentId of contentIds) {
    const { message, resultObj } = await (await play(contentId)).json()
    // The message is checked, not the status, because a refusal for lack of rights also comes with
    // status 200.
    expect(message, `content ${contentId}`).toBe('200')
    // An answer with a feed manifest has no `url`, so its first feed stands in. The Set makes sure
    // that a stream shared by several videos is fetched once.
    addresses.add(resultObj.url ?? resultObj.tme.feeds[0].url)
  }
  // Without this, a walk that found hardly any videos would still pass.
  expect(contentIds.size).toBeGreaterThan(100)
  for (const url of addresses) expect(await (await fetch(url)).text()).toMatch(/^#EXTM3U/)
})

test("the home page leads with the running session, whose meeting is in the maker's season", async () => {
  const { videoContainers, schedules, gpBanners } = await readPage(395)
  expect(videoContainers[0]?.metadata).toMatchObject({
    contentId: running.contentId,
    contentSubtype: 'LIVE',
  })
  // The fallback to an empty list turns a missing schedule into a failed comparison instead of a
  // TypeError.
  const events = schedules[0]?.retrieveItems?.resultObj?.containers?.[0]?.events ?? []
  expect(events.map(({ metadata }) => metadata?.titleBrief)).toEqual([
    'Practice 1',
    'Qualifying',
    'Race',
  ])

  const banner = gpBanners[0]?.retrieveItems?.resultObj?.containers?.[0]?.metadata
  // The banner comes from the streaming service and the season from another one. Both have to
  // agree on the meeting's key and page id.
  const season = await fetch(`${services.f1rvAPIEndpoint}/api/v1/meetings/season/${banner?.season}`)
  expect((await season.json()).meetings).toContainEqual({
    meeting_key: banner?.emfAttributes?.MeetingKey,
    meeting_data: expect.objectContaining({ f1tv_page_id: banner?.emfAttributes?.PageID }),
  })
})

test('a search finds what has all its words', async () => {
  // The plus signs arrive as spaces. The words differ from the titles in order and case, so
  // neither may matter to the search.
  const found = await readPage(5234, '?search=highlights+MONACO+2024')
  expect(titlesOf(found.videoContainers)).toEqual([
    '2024 Monaco Grand Prix Race Highlights',
    '2024 Monaco Grand Prix Qualifying Highlights',
  ])
  expect((await readPage(5234, '?search=zeppelin')).topContainers).toEqual([])
})

test("a race's details list its feeds, and each plays in the format asked for", async () => {
  const id = running.contentId
  const { resultObj } = await read(
    `/4.0/R/ENG/WEB_HLS/ALL/CONTENT/VIDEO/${id}/PRO/2?contentId=${id}&entitlement=PRO`,
  )
  const { additionalStreams } = resultObj.containers[0].metadata
  expect(additionalStreams).toHaveLength(25)

  // The last stream is an onboard one and not the main channel, so playing it also shows that the
  // video's own feeds are accepted.
  const { channelId, type } = additionalStreams.at(-1)
  const answer = await (
    await play(id, { format: 'WEB_DASH', query: `&channelId=${channelId}` })
  ).json()
  expect([type, answer.resultObj.channelId, answer.resultObj.streamType]).toEqual([
    'obc',
    channelId,
    'SDR_HD_DASH',
  ])
  // `tme` is only there if the running session is a race. A DASH manifest of type "dynamic"
  // describes a live stream.
  expect(await (await fetch(answer.resultObj.tme.feeds.at(-1).url)).text()).toContain(
    'type="dynamic"',
  )
})

test('the recorded race comes with a manifest of all its feeds', async () => {
  const { tme } = (await (await play(recordedRace.contentId)).json()).resultObj
  expect(tme.metadata.content_id).toBe(recordedRace.contentId)
  // Counting distinct addresses shows that no two feeds share one.
  expect(new Set(tme.feeds.map(({ url }: { url: string }) => url)).size).toBe(25)
})

// Each row holds a name, a token order, the content, and the expected status and message. Missing
// rights leave the status at 200 and only change the message, while a bad token gives 401. The
// expired token is 5 × 86,400,000 ms old, which is five days.
test.each([
  ['the cheapest subscription a replay', { account: 'access' }, recordedRace, 200, /^200$/],
  ['it no live session', { account: 'access' }, running, 200, /^F1_LIVE technical package not/],
  [
    'a lapsed subscription nothing',
    { account: 'inactive' },
    recordedRace,
    200,
    /^F1_FER technical/,
  ],
  ['an expired token nothing', { ageMs: 5 * 86_400_000 }, recordedRace, 401, /expired/],
] as const)('gives %s', async (_name, order, { contentId }, status, message) => {
  const response = await play(contentId, { ascendontoken: await control.issueToken(order) })
  expect([response.status, (await response.json()).message]).toEqual([
    status,
    expect.stringMatching(message),
  ])
})

test('playback can be blocked, and wrong requests are refused', async () => {
  await control.blockPlayback('vpn')
  expect((await play(running.contentId)).status).toBe(451)
  // Lifts the block again. Otherwise the 451 would hide the refusals expected below and reach
  // later tests.
  await control.blockPlayback()

  // 'WEB' lacks the _DASH or _HLS ending and fails the format check, channel 9 is no feed of the
  // video, and 1 is no content id in the catalogue.
  const responses = await Promise.all([
    play(running.contentId, { format: 'WEB' }),
    play(running.contentId, { query: '&channelId=9' }),
    play(1),
  ])
  expect(responses.map(({ status }) => status)).toEqual([400, 404, 404])
})

test('My List remembers for each subscriber', async () => {
  // Trades the subscription token for an entitlement token, which the list calls take in a header
  // of their own.
  async function headersOf(account: 'pro' | 'access') {
    const headers = { ascendontoken: await control.issueToken({ account }) }
    const { resultObj } = await read('/2.0/R/ENG/WEB_DASH/ALL/USER/ENTITLEMENT', { headers })
    return {
      ...DEVICE,
      'content-type': 'application/json',
      entitlementtoken: resultObj.entitlementToken,
    }
  }
  const [mine, theirs] = [await headersOf('pro'), await headersOf('access')]
  const change = (method: string, { contentId }: typeof running) =>
    ask('/1.0/R/ENG/WEB_DASH/ALL/USERS/LISTS/MYLIST', {
      method,
      headers: mine,
      body: JSON.stringify({ contentId }),
    })
  const list = async (headers: HeadersInit) =>
    (
      await read('/2.0/R/ENG/WEB_DASH/ALL/CONTENT/USERSELECTIONS/MYLIST/PREMIUM/2?maxResults=100', {
        headers,
      })
    ).resultObj.containers

  // Awaited one by one, since the removal must come after its addition.
  await change('PUT', running)
  await change('PUT', recordedRace)
  await change('DELETE', running)
  // `toMatchObject` also compares the length of arrays, so the empty one proves that the other
  // subscriber's list stayed empty.
  expect([await list(mine), await list(theirs)]).toMatchObject([
    [{ contentId: recordedRace.contentId }],
    [],
  ])
})
