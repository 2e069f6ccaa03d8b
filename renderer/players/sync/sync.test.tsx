/*
 * Checks how a follower reacts to a sync, what a player reports, where a skip to the session start
 * lands and what the dialog offers. A fake player writes each command into a list of strings, and
 * most tests compare that whole list, so that extra, missing and reordered commands all fail. The
 * session start is tested as a plain calculation without a player.
 */
import { fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { PlayerChannel } from '../../../shared/ipc/player.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { SessionKind, type StreamData } from '../../../shared/players/records.ts'
import type { SyncPayload } from '../../../shared/players/syncStreams.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import { followSync } from './followSync.ts'
import { LatencySyncDialog } from './LatencySyncDialog.tsx'
import { usePlayerSync } from './usePlayerSync.ts'
import { getSessionStartTime } from './useSessionStart.ts'

/**
 * What a test can set about the fake player. Unset fields make it a playing recording with a
 * latency of 15 s and no target.
 */
interface PlayerState {
  isLive?: boolean
  isPaused?: boolean
  latency?: number
  target?: number
}

/** A player at second 10, and what is done to it. */
function createPlayer({ isLive = false, isPaused = false, latency = 15, target }: PlayerState) {
  // This list is also the player's state, since `isPaused` is worked out from it.
  const calls: string[] = []
  const player: Partial<SteerablePlayer> = {
    isLive: () => isLive,
    // A recorded pause or play counts at once. It has to, because `followSync` changes the pause
    // state first and then asks for it again to decide about seeking.
    isPaused: () => calls.includes('pause') || (isPaused && !calls.includes('play')),
    getPosition: () => 10,
    getLatency: () => latency,
    getTargetLatency: () => target,
    onPlaybackChange: () => () => {},
    pause: () => void calls.push('pause'),
    play: async () => void calls.push('play'),
    seek: (position) => void calls.push(`seek ${position}`),
    followLatency: (seconds, wanted) =>
      void calls.push(`latency ${seconds}${wanted ? `, wanted ${wanted}` : ''}`),
    setTargetLatency(update) {
      // Runs an updater on the current target, so the list holds the resulting number: -0.5 on a
      // target of 15 is logged as `target 14.5`.
      calls.push(`target ${typeof update === 'function' ? update(target ?? Number.NaN) : update}`)
    },
  }
  return { player: player as SteerablePlayer, calls }
}

/**
 * A fixed clock makes the time since a leader's pause exact: paused 1500 ms ago, 21 s of latency
 * become 22.5 s.
 */
const NOW_TS = 1_772_978_400_000

// The player is at second 10, so 10.05 is close enough and 10.07 isn't. In that second row the
// player starts out paused, but `play` comes first, so the limit for a playing video applies. A
// paused one seeks even for 0.01 s. With a `diff` of 2, a wanted latency of 30 s becomes 32 s.
test.each<[string, PlayerState, Partial<SyncPayload>, string[]]>([
  ['stays put within three frames', {}, { currentTime: 10.05 }, []],
  ['seeks beyond them', { isPaused: true }, { currentTime: 10.07 }, ['play', 'seek 10.07']],
  [
    'always seeks when paused',
    {},
    { currentTime: 10.01, playbackData: { paused: true } },
    ['pause', 'seek 10.01'],
  ],
  [
    'that is still loading is paused, too',
    { isPaused: true },
    { isLive: true, playbackData: { paused: true } },
    ['pause'],
  ],
  ['stops at the start', {}, { currentTime: -3 }, ['seek 0']],
  [
    'takes a live latency',
    { isLive: true },
    { isLive: true, liveLatency: 21, currentTime: 4 },
    ['latency 21'],
  ],
  [
    'stops at the moment at which a live leader paused 1.5 s ago',
    { isLive: true },
    { isLive: true, liveLatency: 21, playbackData: { ts: NOW_TS - 1500, paused: true } },
    ['pause', 'latency 22.5'],
  ],
  [
    "learns where the leader's user wants the players",
    { isLive: true },
    { isLive: true, liveLatency: 92, diff: 2, playbackData: { wantedLatency: 30 } },
    ['latency 92, wanted 32'],
  ],
  ['only plays on without one', { isLive: true, isPaused: true }, { isLive: true }, ['play']],
  ['of a recording ignores it', {}, { isLive: true, liveLatency: 21, currentTime: 4 }, []],
])('a follower %s', (_name, state, payload, expected) => {
  vi.setSystemTime(NOW_TS)
  // Registered before anything can fail, so that the real clock comes back in either case.
  onTestFinished(() => void vi.useRealTimers())
  const { player, calls } = createPlayer(state)
  followSync(player, { playbackData: {}, ...payload })
  expect(calls).toEqual(expected)
})

// The fake `onPlaybackChange` never calls its listener, so the expected report can't come from a
// playback event.
test('a video that started before the page listened still reports its position', async () => {
  const { player } = createPlayer({})
  function Page() {
    usePlayerSync(player, undefined)
    return null
  }
  const answers = { [PlayerChannel.SET_PLAYBACK_DATA]: () => {} }
  const { main } = await renderPage(<Page />, { answers })
  expect(main.requests(PlayerChannel.SET_PLAYBACK_DATA)).toMatchObject([
    [{ currentTime: 10, paused: false }],
  ])
})

// The session kind in the document wins over the stream's own, as the first and third rows show;
// without one, the stream's kind decides. The fifth row lands 57 s before the start at 900, so a
// start at 20 would land at -37 and is held at 0. A start of 0 or one that is no number gives no
// target.
test.each<[SyncData, SessionKind | undefined, number | undefined]>([
  [{ session_info: { Type: 'Race', Name: 'Race' } }, SessionKind.PRACTICE_1, 843],
  [{ session_info: { Type: 'Race', Name: 'Sprint Qualifying' } }, undefined, 873],
  [{ session_info: { Type: 'Practice' } }, SessionKind.RACE, 903],
  [{}, SessionKind.SPRINT_SHOOTOUT, 873],
  [{}, undefined, 843],
  [{ session_start: '20' }, undefined, 0],
  [{ session_start: '0' }, undefined, undefined],
  [{ session_start: 'soon' }, undefined, undefined],
])('with %j in a %s session, a skip lands at %s', (fields, sessionType, expected) => {
  const streamData = { channelId: 7, manifestV2: true, sessionType } as StreamData
  const sync_offsets = { sync_offsets: [{ streamData, diff: 5, diffV2: -3 }] }
  // `fields` comes last, so that a row can replace the start time.
  const syncData = { session_start: '900', sync_offsets, ...fields }
  expect(getSessionStartTime(syncData, streamData, defaultConfig)).toBe(expected)
})

/**
 * Returns the live list, so clicks made after the dialog has opened appear in it too.
 */
async function openDialog(state: PlayerState) {
  const { player, calls } = createPlayer(state)
  const sync = () => void calls.push('sync')
  await renderPage(
    <LatencySyncDialog
      open
      onClose={vi.fn()}
      player={player}
      defaultTargetLatency={30}
      sync={sync}
    />,
  )
  return calls
}

// 0.04 s off counts as synced, 0.1 s doesn't. A target of 0 gets no verdict but still takes the
// step, and without a target the step leaves no entry at all.
test.each([
  [15.04, 15, 'You are synced to your target latency', ['target 14.5', 'target 30', 'sync']],
  [15.1, 15, 'You are not synced to your target latency', ['target 14.5', 'target 30', 'sync']],
  [15.1, 0, undefined, ['target -0.5', 'target 30', 'sync']],
  [15.1, undefined, undefined, ['target 30', 'sync']],
])('the dialog at %s s against a target of %s s', async (latency, target, verdict, expected) => {
  const calls = await openDialog({ isLive: true, latency, target })
  // The tooltip's title becomes the label of the element it wraps. With no verdict on screen, the
  // query finds nothing and the result is `undefined`, as the rows expect.
  expect(screen.queryByLabelText(/^You are/)?.getAttribute('aria-label')).toBe(verdict)
  for (const text of ['-.5s', 'Reset', 'Live-Sync open players']) {
    fireEvent.click(screen.getByText(text))
  }
  expect(calls).toEqual(expected)
})

test('the dialog of a recording offers nothing about latency', async () => {
  await openDialog({})
  // The help icon has an address and is therefore a link, which keeps it out of this list of
  // buttons.
  expect(screen.getAllByRole('button').map(({ textContent }) => textContent)).toEqual([
    'Sync open players',
    'Close',
  ])
})
