/*
 * Checks the commands that make live timing or a replay follow a leading player.
 */
import { expect, test, vi } from 'vitest'
import type { SeriesClock } from './clock.ts'
import { liveSyncCommands, replaySyncCommands } from './syncCommands.ts'

test("live timing takes its leader's latency as its delay", () => {
  expect(liveSyncCommands('f1', 1.2345)).toEqual([
    { type: 'set-user-delay', series: 'f1', delayMs: 1235 },
  ])
  // A latency of zero counts as unknown, so the delay is left as it is.
  expect(liveSyncCommands('f1', 0)).toEqual([])
})

const seek = (toTs: number) => ({ type: 'replay-seek', toTs })

test.each<
  [name: string, paused: boolean, isLeaderPaused: boolean, time: number, commands: object[]]
>([
  ['within the tolerance is left alone', false, false, 912.125, []],
  ['that has drifted is sought', false, false, 912.25, [seek(712_250)]],
  ['pauses with its leader', false, true, 912, [{ type: 'replay-pause' }]],
  [
    'that was paused plays and is always sought',
    true,
    false,
    910,
    [{ type: 'replay-play' }, seek(710_000)],
  ],
  ['is not sought to an unknown time', false, false, NaN, []],
])('a replay %s', (_name, paused, isLeaderPaused, time, commands) => {
  // One second at speed 2 takes the clock from 710,000 to 712,000. Video time 912.125 is then 125
  // ms off, within the 0.2 s tolerance, and 912.25 is 250 ms off.
  vi.setSystemTime(1000)
  const clock: SeriesClock = {
    mode: 'replay',
    speed: 2,
    paused,
    systemTime: 0,
    offset: 710_000,
    startTime: 0,
  }
  const bounds = { minTs: 100_000, maxTs: 9_000_000, startWallClock: 0 }
  // The partial match lets rows leave out `series`, but the number and order of commands must
  // still agree.
  expect(replaySyncCommands('f1', clock, bounds, isLeaderPaused, time, '900')).toMatchObject(
    commands,
  )
})
