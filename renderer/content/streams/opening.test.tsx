/*
 * Pins down three parts of bulk opening: the order of the feeds, the moment and address of each
 * window, and the timing route that goes with a session. The opening test runs on a fake clock and
 * a stubbed `open`, so it sees the real delays without waiting for them.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { AdditionalStreamType } from '../../../shared/f1tv/enumerations.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { sortFeeds } from './feeds.ts'
import { openSelection } from './openSelection.ts'
import { getTimingRoute } from './timingRoutes.ts'

function feed(title: string, channelId = 0, teamName = '', driverFirstName?: string) {
  // The team decides the type, and so the key: channel 3 with a team is `obc-3`, channel 1 without
  // one is `additional-1`.
  const type = teamName ? AdditionalStreamType.Obc : AdditionalStreamType.Additional
  return { title, channelId, type, teamName, driverFirstName }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('main feeds come first, then other feeds, then the drivers by team and first name', () => {
  // Titles run against the expected order: ZZZ precedes AAA because Finn sorts before Yanis. RB
  // precedes Racing Bulls because codes are compared, and a capital B comes before a small a.
  const feeds = [
    feed('AAA', 0, 'Racing Bulls', 'Yanis'),
    feed('ZZZ', 0, 'Racing Bulls', 'Finn'),
    feed('KIDS'),
    feed('DATA'),
    feed('MMM', 0, 'RB', 'Zoe'),
    feed('HELI'),
    feed('INTERNATIONAL'),
  ]
  expect(
    sortFeeds(feeds)
      .map(({ title }) => title)
      .join(),
  ).toBe('INTERNATIONAL,DATA,HELI,KIDS,MMM,ZZZ,AAA')
})

// Windows open in the order of the feeds, not of the selection. Three keys with timing give it
// turn 2, so 2000 ms; an empty selection gives it turn 0, beside the first feed.
test.each<[selection: string[], openings: string[]]>([
  [[], ['0 #/player-v2/7/1', '0 #/timing', '1000 #/player-v2/7/2', '2000 #/player-v2/7/3']],
  [
    ['obc-3', 'additional-1'],
    ['0 #/player-v2/7/1', '1000 #/player-v2/7/3'],
  ],
  [
    ['livetiming', 'obc-3', 'additional-2'],
    ['0 #/player-v2/7/2', '1000 #/player-v2/7/3', '2000 #/timing'],
  ],
  [['livetiming'], ['0 #/timing']],
])('the selection %j opens %j', (selection, expected) => {
  // With the clock at 0, `Date.now()` in the stub is the delay itself.
  vi.useFakeTimers({ now: 0 })
  const openings: string[] = []
  vi.stubGlobal('open', (address: string) => openings.push(`${Date.now()} ${address}`))
  const feeds = [feed('INTERNATIONAL', 1), feed('DATA', 2), feed('VAR', 3, 'McLaren')]

  openSelection(
    new Set(selection),
    { contentId: 7, feeds, timingRoute: '/timing' },
    { playerType: PlayerType.OPEN },
  )
  vi.runAllTimers()
  expect(openings).toEqual(expected)
})

const at = (Path: string) => ({ session_info: { Path } })
const ANNOUNCED = { live_timing_availability_start: 'a', live_timing_availability_end: 'b' }

// A start without an end doesn't count as announced, and a path that climbs out with `..` yields
// no route.
test.each<[session: SyncData, isLive: boolean, route: string | undefined]>([
  [{ live_timing_available: true, ...at('2025/Race/') }, true, '/live-timing'],
  [{ live_timing_available: true, ...at('2025/Race/') }, false, '/live-timing/replay/2025/Race'],
  [ANNOUNCED, true, '/live-timing'],
  [{ live_timing_availability_start: 'a' }, true, undefined],
  [at('2025/São?a#b'), false, '/live-timing/replay/2025/S%C3%A3o%3Fa%23b'],
  [at('2025/../../player/1'), false, undefined],
])('the timing of %j (live: %s) is at %s', (session, isLive, route) => {
  expect(getTimingRoute(session, isLive)).toBe(route)
})
