/*
 * Tests the judge functions with data built by hand, without rendering a row. Most cases are rows
 * in a table that state an input and a pattern for the result, and many of them sit right at a
 * limit. `tokensWith` starts from a working Pro subscription, so a case names just the claims that
 * differ.
 */
import { expect, test } from 'vitest'
import type { SubscriptionTokenPayload } from '../../../shared/f1tv/tokens.ts'
import { ProcessType } from '../../../shared/ipc/streamerMode.ts'
import type { SystemInfo } from '../../../shared/ipc/utils.ts'
import type { Outcome } from '../framework/outcome.ts'
import {
  judgeAccountStatus,
  judgeSyndicationProvider,
  judgeTokenLifetime,
} from './accountOutcomes.ts'
import { judgeCountryCompatibility } from './countryOutcomes.ts'
import { judgeVideoPlayback, judgeWidevine } from './playbackOutcomes.ts'
import {
  judgeAppVersion,
  judgeClockAccuracy,
  judgeRecentLogs,
  judgeStreamingSoftware,
  judgeSystemResources,
} from './systemOutcomes.ts'

/**
 * Puts the status in front of the message, so one anchored pattern checks both. Without it, a
 * right message with the wrong severity would pass.
 */
const said = ({ status, message }: Outcome) => `${status}: ${message}`
/**
 * Builds the entitlements claim for partner codes: `through('a')` gives one entry with `syn` set
 * to 'a'.
 */
const through = (...codes: string[]) => ({ ents: codes.map((syn) => ({ ent: 'PRO', syn })) })

/**
 * The claims are spread last so that they replace the defaults. There is no `exp` by default, so a
 * test about the lifetime has to give one.
 */
function tokensWith(claims: SubscriptionTokenPayload) {
  return {
    subscriptionToken: 'token',
    subscriptionTokenPayload: {
      SubscribedProduct: 'F1 TV Pro Annual',
      SubscriptionStatus: 'active',
      ...claims,
    },
  }
}

// The first case lists Access before Pro and ends with a comma, yet the message must name Pro
// first and contain no empty product. In the third, 'F1 TV VIP' is a known name, so the error
// lists just the two others, in their original order.
test.each<[SubscriptionTokenPayload, RegExp]>([
  [
    { SubscribedProduct: 'F1 TV Access Monthly,F1 TV Pro Annual,' },
    /^success.* F1 TV Pro Annual, F1 TV Access Monthly sub/,
  ],
  [{ SubscribedProduct: 'F1 TV Access Annual' }, /^warning.*can't watch live/],
  [{ SubscribedProduct: 'Z,F1 TV VIP,A' }, /^error: Unrecognized subscription\(s\): \["Z","A"\]$/],
  [{ SubscribedProduct: '' }, /^error: No subscription found/],
  [{ SubscriptionStatus: 'inactive' }, /^error: Subscription is not active: "inactive"$/],
])('the account status with %j', (claims, expected) => {
  expect(said(judgeAccountStatus(tokensWith(claims)))).toMatch(expected)
})

test('partners are named once each, and nothing is claimed of a user who is signed out', () => {
  // The empty code is dropped, the repeated one is named once, and a code without a known partner
  // is shown as it is.
  expect(said(judgeSyndicationProvider(tokensWith(through('FOXTEL_AU', '', 'xyz', 'xyz'))))).toBe(
    'info: Your F1 TV subscription is provided through Foxtel (Australia) and an external partner (xyz)',
  )
  expect(judgeSyndicationProvider({}).status).toBe('unknown')
})

// The expiry is exactly 43,200 seconds after the first time, which is still enough. One
// millisecond more rounds up to a full second and leaves 43,199.
test('tokens must last another 12 hours', () => {
  const tokens = tokensWith({ exp: 1_700_043_200 })
  expect(judgeTokenLifetime(tokens, 1_700_000_000_000).status).toBe('success')
  expect(judgeTokenLifetime(tokens, 1_700_000_000_001).status).toBe('error')
})

// The optional last element adds claims, for a partner or another product list. The pair of
// partner cases shows that the partner is mentioned in AU, where Pro isn't sold, and not in NL,
// where it is. BN and RU have no row in the table of countries, and they give different messages
// because BN is the home country in its case.
test.each<[home: string, current: string, expected: RegExp, claims?: SubscriptionTokenPayload]>([
  [
    'NLD,x',
    'NL',
    /^success.*\(NL\), which supports F1 TV Pro\/Premium, and supports/,
    { SubscribedProduct: 'F1 TV Pro Annual,' },
  ],
  ['GB', 'GB', /^warning.*which does not support F1 TV Pro\/Premium, and supports/],
  ['BRN', 'BN', /^error: Your current location \(BN\) is not supported/],
  ['MDV', 'RU', /^error: F1 TV isn't available in your current country \(RU\)/],
  ['NED', 'NL', /^error: Failed to determine home country/],
  ['NLD', 'DE', /^info: With an EU .* same content as your home country$/],
  ['NLD', 'JO', /^info: With an EU .* non-EU country \(JO\) with F1 TV Pro/],
  ['NLD', 'US', /^warning: With an EU .* Access-only, you'll have access to the content/],
  ['USA', 'DE', /^info: With a non-EU .* an EU country .* you're visiting$/],
  ['USA', 'BR', /^warning: With a non-EU .* Pro\/Premium/],
  ['USA', 'JP', /^warning: With a non-EU .* Access content only/],
  ['AUS', 'AU', /^info.* Foxtel \(Australia\), which covers/, through('foxtel_au', 'apple_us')],
  ['NLD', 'NL', /^success/, through('viaplay_nl')],
])('a subscription from %s in %s', (home, current, expected, claims) => {
  const tokens = tokensWith({ ExternalAuthorizationsContextData: home, ...claims })
  // The alpha-3 code is left out, since it affects the details and not the message.
  expect(said(judgeCountryCompatibility(tokens, { countryCodeAlpha2: current }))).toMatch(expected)
})

// A positive offset means that the clock is slow, a negative one that it is fast. The cases also
// cover the change of unit: 2,500 ms is given as 2.5 seconds and 120,000 ms as 2.0 minutes.
test.each([
  [99, /^success.*within 100ms$/],
  [-250.4, /^success: Your clock is 250ms fast$/],
  [2500, /^warning: Your clock is 2\.5 seconds slow\. Turn on/],
  [120_000, /^error: Your clock is 2\.0 minutes slow\. Turn on/],
])('a clock offset of %d ms', (offsetMs, expected) => {
  expect(said(judgeClockAccuracy(offsetMs))).toMatch(expected)
})

// A leading 'v' mustn't matter, and 1.10 has to count as newer than 1.9, which a comparison as
// text would get wrong. 'nightly' can't be compared as a version, so it gets a warning of its own.
test.each([
  ['1.3.0-beta.1', 'v1.3.0-beta.1', /^success/],
  ['1.10.0-beta.1', '1.9.0', /^info.*unreleased/],
  ['1.9.0', '1.10.0', /^warning: You're using outdated version v1.9.0/],
  ['nightly', '1.10.0', /^warning: You're using version vnightly/],
])('version %s against the release %s', (appVersion, latestVersion, expected) => {
  expect(
    said(judgeAppVersion({ appVersion, latestVersion, platform: 'linux', updateChannel: 'beta' })),
  ).toMatch(expected)
})

// Five cores is the first count without a warning. 2 ** 33 bytes is exactly 8 GB, and one byte
// less must already warn.
test.each<[cores: number, change: Partial<SystemInfo>, expected: RegExp]>([
  [2, {}, /^error.*2 or less/],
  [4, {}, /^warning.*4 or less/],
  [5, {}, /^success/],
  [5, { totalmem: 2 ** 33 - 1 }, /^warning.*8GB/],
  [5, { currentThermalState: 'serious', isOnBatteryPower: true }, /^warning.*serious thermal/],
])('a computer with %d cores and %j', (cores, change, expected) => {
  // `Array(cores)` has a length but no entries, and the cast hides the missing fields, so these
  // cases hold only while the judge needs nothing more from them.
  const outcome = judgeSystemResources({
    cpus: Array(cores),
    totalmem: 2 ** 33,
    ...change,
  } as SystemInfo)
  expect(said(outcome)).toMatch(expected)
  // This also holds for the case that is one byte short: the text rounds to 8.00 although the
  // warning goes by the exact number.
  expect(outcome.details).toMatchObject({ totalMemoryFormatted: '8.00 GB' })
})

// A line that starts with a known tag is counted under that tag and not as a warning, and the
// nouns follow their counts: '1 clock line' but '2 playback health lines'.
test.each([
  [['[clock] a'], 'success: No recent warnings or errors, 1 clock line'],
  [
    ['a', '[playback-health] a', '[playback-health] b'],
    'info: 1 recent warning or error, 2 playback health lines',
  ],
])('the log lines %j', (messages, expected) => {
  // All lines get the level WARN, so the difference in the results comes from the message alone.
  const data = messages.map((message) => ({
    timestamp: '',
    level: 'WARN' as const,
    source: 'main',
    message,
  }))
  expect(said(judgeRecentLogs({ data, isLoading: false }))).toBe(expected)
})

test('streaming software is named once, and reported without its command line', () => {
  const found = {
    streamerSoftware: { name: 'OBS', type: ProcessType.STREAMER, executables: [] },
    process: { pid: 7, ppid: 3, name: 'obs', cmd: 'obs --key hunter2' },
  }
  // The same process is passed twice to show that its name isn't repeated.
  const outcome = judgeStreamingSoftware({ detected: true, streamerProcesses: [found, found] })
  expect(said(outcome)).toMatch(/^warning: Ravelton detected OBS, this may/)
  // Searches the whole outcome as JSON, because the details go into the report as well as the
  // message.
  expect(JSON.stringify(outcome)).not.toContain('hunter2')
})

// The message '200' looks like a success, but there is nothing to play without an address.
test('a play answer without an address is an error, even when it says that it succeeded', () => {
  const data = { playbackData: { message: '200' }, manifestV2: false }
  expect(judgeVideoPlayback({ data, isLoading: false }, { isLoading: false }).status).toBe('error')
})

// The main entry has no title, so the title comes from the second one. The version and the status
// must stay those of the main entry: 4.10 and 'updated', not 1.0 and 'new'.
test('the Widevine entry borrows what it lacks from the Media Foundation one', () => {
  const status = {
    a: { title: null, version: '4.10', status: 'updated' },
    b: { title: 'Widevine', version: '1.0', status: 'new' },
  }
  expect(
    said(judgeWidevine({ widevineCdmId: 'a', mediaFoundationWidevineCdmId: 'b', status })),
  ).toBe('success: Widevine CDM installed: Widevine v4.10 (updated)')
})
