/*
 * Runs the content client against a pretend service and checks what it sends and what it makes of
 * the answers. `setUp` records the requests and answers them by a word in the address, so a test
 * passes in just the answers, settings and tokens that matter to it. The test then calls the
 * client and compares addresses, headers and bodies, or the result or error. Requests and manifest
 * cache are new with each `setUp`; only the fake clock outlives a test, so it is put back
 * afterwards.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ConfigLayer } from '../config/config.ts'
import { defaultConfig } from '../config/defaultConfig.ts'
import { createContentClient } from './contentClient.ts'
import { BASE_URL } from './contentRequest.ts'
import { F1TVPlayer } from './enumerations.ts'
import type { TMEManifest } from './playbackModel.ts'
import type { F1TVAuthTokens } from './tokens.ts'

const PLAY = '/3.0/R/ENG/:format/ALL/CONTENT/PLAY'
const RACE = { contentId: 1000, playbackFormat: 'WEB_DASH' }
/**
 * The tier expected for these is PRO, the last of the three, so a client that simply took the
 * first entitlement would fail the address checks.
 */
const SIGNED_IN: F1TVAuthTokens = {
  subscriptionToken: 'subscription',
  subscriptionTokenPayload: { ents: [{ ent: 'ACCESS' }, { ent: 'NEW' }, { ent: 'PRO' }] },
  entitlementToken: 'entitlement',
}

type Answer = (request: Request) => object | Promise<object>

/** A client before a service that answers by a word of the address. */
function setUp(answers: Record<string, Answer> = {}, config: ConfigLayer = {}, tokens = SIGNED_IN) {
  // Playback asks for the details first and throws unless they are "OK", so they have a default
  // answer. A test's own `VIDEO` replaces it.
  const allAnswers: Record<string, Answer> = { VIDEO: () => details(), ...answers }
  const requests: Request[] = []
  const cache = new Map<string, TMEManifest>()
  const client = createContentClient({
    getConfig: () => ({ ...defaultConfig, ...config }),
    getTokens: async () => tokens,
    async fetch(url, init) {
      const request = new Request(url, init)
      requests.push(request)
      // The first word found in the address wins, with case counting: `PLAY` doesn't match
      // `player=`. An address without a match is answered with an empty object.
      const answer = Object.entries(allAnswers).find(([word]) => url.includes(word))?.[1]
      const body = (await answer?.(request)) ?? {}
      // A ready `Response` passes through, which lets a test choose a status or a body that never
      // ends. Anything else becomes JSON with status 200.
      return body instanceof Response ? body : Response.json(body)
    },
    manifestCache: {
      getCache: (...key) => cache.get(key.join()),
      // The manifest comes before the video type in this signature, so the key is put together by
      // hand in the order that `getCache` uses.
      setCache: (id, type, manifest, videoType) =>
        void cache.set([id, type, videoType].join(), manifest),
    },
  })
  // A function, because the list fills only as the client is used. An address that an override has
  // moved to another host stays whole.
  const addresses = () => requests.map(({ url }) => url.replace(BASE_URL, ''))
  return { client, requests, addresses }
}

/**
 * The video type selects the entry of `f1tvPlayApiOverrideHeaders` that applies, and `more` adds
 * fields such as `steering` beside the containers.
 */
function details(more: object = {}) {
  const containers = [{ metadata: { videoType: 'meetingSession' } }]
  return { resultCode: 'OK', resultObj: { containers, ...more } }
}

/**
 * The edition is written into each feed's address, so the address played tells which answer it
 * came from.
 */
function playAnswer(edition: number, channel = 'MAIN') {
  const feeds = [1011, 1025, 1033].map((id) => ({
    metadata: { channel_id: id },
    url: `${edition}/${id}`,
  }))
  return {
    resultObj: { streamType: 'DASH', tme: { metadata: { content_id: 1000 }, channel, feeds } },
  }
}

afterEach(() => vi.useRealTimers())

test("details are asked for with the user's tier, everything else as a premium user", async () => {
  const { client, requests, addresses } = setUp()
  await client.fetchPlaybackURLAndContentDetails(RACE)
  await client.getSearchResults({ query: 'spa & more' })
  await client.getUserSelections({ format: 'WEB_DASH' })
  await client.mutateUserSelections(1000, 'DELETE', 'WEB_DASH')

  expect(addresses()).toEqual([
    '/4.0/R/ENG/WEB_HLS/ALL/CONTENT/VIDEO/1000/PRO/2?contentId=1000&entitlement=PRO',
    '/3.0/R/ENG/WEB_DASH/ALL/CONTENT/PLAY?contentId=1000&player=player_tm',
    '/2.0/R/ENG/WEB_HLS/ALL/PAGE/5234/PREMIUM/2?search=spa+%26+more',
    '/2.0/R/ENG/WEB_DASH/ALL/CONTENT/USERSELECTIONS/MYLIST/PREMIUM/2?maxResults=100',
    '/1.0/R/ENG/WEB_DASH/ALL/USERS/LISTS/MYLIST',
  ])
  // Playback sends its token under a different header name than the list does, so either is
  // accepted; null means that the request carried neither.
  expect(
    requests.map(({ headers }) => headers.get('ascendontoken') ?? headers.get('entitlementtoken')),
  ).toEqual([null, 'subscription', null, 'entitlement', 'entitlement'])
  expect([requests[4]?.method, await requests[4]?.text()]).toEqual(['DELETE', '{"contentId":1000}'])
})

// In the playback address `a` goes from 1 for all to 2 for the template, and `b` from 1 over 2 to
// the call's 3, while null removes `player`. The details request has another template and isn't
// given the playback options, so it keeps 1 and 1.
test("overrides win in the order: all, template, call, and the video type's headers", async () => {
  const { client, requests, addresses } = setUp(
    {},
    {
      f1tvOverrideQuery: { all: { a: '1', b: '1' }, [PLAY]: { a: '2', b: '2', player: null } },
      f1tvOverrideParams: { all: { groupId: '14' } },
      f1tvOverridePaths: { [PLAY]: 'https://elsewhere.example/:format' },
      f1tvOverrideHeaders: { all: { 'x-f1-device-info': 'all', extra: 'all' } },
      f1tvPlayApiOverrideHeaders: { meetingSession: { extra: 'session' }, unknown: { extra: '?' } },
    },
  )
  const playbackOpts = { query: { b: 3 }, headers: { extra: 'call' } }
  await client.fetchPlaybackURLAndContentDetails({ ...RACE, playbackOpts })

  expect(addresses()).toEqual([
    '/4.0/R/ENG/WEB_HLS/ALL/CONTENT/VIDEO/1000/PRO/14?contentId=1000&entitlement=PRO&a=1&b=1',
    'https://elsewhere.example/WEB_DASH?contentId=1000&a=2&b=3',
  ])
  // The entry for `meetingSession` beats even the call's own header. The one for `unknown` isn't
  // this item's video type and leaves no trace.
  expect(Object.fromEntries(requests[1]?.headers ?? [])).toEqual({
    ascendontoken: 'subscription',
    'x-f1-device-info': 'all',
    extra: 'session',
  })
})

test('an id stays one segment of the path', async () => {
  const { client, addresses } = setUp()
  // `:groupId` looks like a place in the template, and `$&` means "the matched text" in a
  // JavaScript replacement. Both have to arrive as plain encoded characters.
  await client.getPageContent({ pageId: '../USER/:groupId?$&' })
  // Encoding leaves two dots as they are, and a URL parser would take them as a step up the path,
  // so this id is refused without a request.
  await expect(client.getContentDetails({ contentId: '..' })).rejects.toThrow("can't be used")

  expect(addresses()).toEqual([
    '/2.0/R/ENG/WEB_HLS/ALL/PAGE/..%2FUSER%2F%3AgroupId%3F%24%26/PREMIUM/2',
  ])
})

// `player_bm` is chosen when steering is on and answers with a list that holds it or is empty. A
// failed request or disabled steering gives `player_tm`, and an override beats whatever was
// offered.
test.each<
  [enabled: boolean, offered: string[] | 'fails', override: F1TVPlayer | undefined, player: string]
>([
  [true, ['player_tm'], undefined, 'player_tm'],
  [true, ['player_tm', 'player_bm'], undefined, 'player_bm'],
  [true, [], undefined, 'player_bm'],
  [true, 'fails', undefined, 'player_tm'],
  [false, ['player_bm'], undefined, 'player_tm'],
  [true, ['player_bm'], F1TVPlayer.PLAYER_TM_SINGLE, 'player_tm_single'],
])(
  'steering on: %s, offered %j, override %s: %s',
  async (enabled, players, playerOverride, player) => {
    const { client, addresses } = setUp(
      {
        VIDEO: () => details({ steering: { uri: '/steer', httpMethod: 'POST', body: 'x' } }),
        steer: () =>
          players === 'fails' ? Promise.reject(new Error('cut')) : { resultObj: { players } },
      },
      { f1tvPlayerSteeringEnabled: enabled },
    )
    await client.fetchPlaybackURLAndContentDetails({ ...RACE, playerOverride })
    // Playback is the last request, after the details and any steering, and `player` ends its
    // address.
    expect(addresses().at(-1)?.split('player=')[1]).toBe(player)
  },
)

// Expected addresses read as edition and feed: "1/1033" is feed 1033 of the reused first manifest,
// "2/1025" shows that a second one was fetched.
test.each<
  [name: string, config: ConfigLayer, channel: string, channelId: number | undefined, url: string]
>([
  ['the international feed of the first manifest', {}, 'MAIN', undefined, '1/1025'],
  ['the feed asked for', {}, 'MAIN', 1033, '1/1033'],
  ['the first feed for an unknown channel', {}, 'MAIN', 9999, '1/1011'],
  ['the configured feed', { f1tvTMEManifestDefaultChannelId: '1033' }, 'MAIN', undefined, '1/1033'],
  ["a switcher's fresh manifest", {}, 'SWITCHER', undefined, '2/1025'],
  [
    'a fresh manifest with the cache off',
    { f1tvTMEManifestCacheEnabled: false },
    'MAIN',
    1025,
    '2/1025',
  ],
])('a second playback gets %s', async (_name, config, channel, channelId, url) => {
  let edition = 0
  const { client } = setUp({ PLAY: () => playAnswer(++edition, channel) }, config)
  // This playback only gives the cache its chance to fill; the one below is judged.
  await client.fetchPlaybackURLAndContentDetails(RACE)

  expect(await client.fetchPlaybackURLAndContentDetails({ ...RACE, channelId })).toMatchObject({
    manifestV2: true,
    playbackData: { resultObj: { url, streamType: 'DASH' } },
  })
})

// The answer's body becomes part of the error message, so a token in it has to be replaced while
// the rest stays readable.
test('a refused playback carries the status, and no token in its message', async () => {
  const refusal = { status: 451, statusText: 'Blocked' }
  const { client } = setUp({ PLAY: () => Response.json({ entitlementToken: 'secret' }, refusal) })

  await expect(
    client.fetchPlaybackURLAndContentDetails({ ...RACE, channelId: 1 }),
  ).rejects.toMatchObject({
    name: 'F1TVApiError',
    response: { status: 451 },
    message:
      'Failed to get playbackUrl for content 1000 and channel 1: Blocked (451): {"entitlementToken":"REDACTED TOKEN/ID"}',
  })
})

// The third argument leaves the user without tokens. The empty request list also proves that
// playback checks its token before asking for the details.
test("what can't succeed fails without a request", async () => {
  const { client, requests } = setUp({}, {}, {})
  await expect(client.fetchPlaybackURLAndContentDetails(RACE)).rejects.toThrow(
    'Missing subscriptionToken',
  )
  await expect(client.getUserSelections({ format: 'WEB_HLS' })).rejects.toThrow(
    'Missing entitlementToken',
  )
  await expect(client.getSearchResults({ query: 'ab' })).rejects.toThrow('at least 3 characters')
  expect(requests).toEqual([])
})

// In the first case no response ever comes. In the second the status arrives but reading the body
// never finishes, so the time limit has to cover the reading too.
test.each<[string, Answer]>([
  ['stays silent', () => new Promise(() => {})],
  ['never ends its answer', () => new Response(new ReadableStream())],
])('a service that %s has failed after 20 s', async (_name, answer) => {
  vi.useFakeTimers()
  const { client, requests } = setUp({ PAGE: answer })
  // The handler is attached before the clock moves; otherwise the rejection could count as
  // unhandled.
  const outcome = client.getPageContent({ pageId: 395 }).catch((error) => error.message)

  // The async variant lets pending promises run while the clock advances, so the request has been
  // sent by the next line. One millisecond more reaches the limit.
  await vi.advanceTimersByTimeAsync(19_999)
  expect(requests[0]?.signal.aborted).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(await outcome).toBe("The service didn't answer within 20 seconds")
  expect(requests[0]?.signal.aborted).toBe(true)
})
