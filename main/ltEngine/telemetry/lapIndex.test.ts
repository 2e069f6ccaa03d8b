/*
 * Checks which laps are cut from a driver's crossings, how pit moments tag them and which lap is
 * open at a given time. Indexes are built through indexOf, and many of the times sit right at a
 * limit, where an off-by-one would show.
 */
import { expect, test } from 'vitest'
import { LapIndex } from './lapIndex.ts'

function indexOf(standingStartTs: number | undefined, ...crossings: [lap: number, ts: number][]) {
  const index = new LapIndex()
  // Has to come before the crossings, since a seed is ignored once one is recorded.
  if (standingStartTs) index.seedFirstLap(standingStartTs)
  for (const [lap, ts] of crossings) index.recordCrossing(lap, ts)
  return index
}

// 45,700 - 700 is exactly the 45,000 ms minimum, and 45,699 misses it by one. In the last case the
// second crossing of lap 6 stores nothing, but lap 7 starts from it, at 300.
test.each<[string, LapIndex, string[]]>([
  [
    'a standing start opens lap 1',
    indexOf(700, [1, 45_700], [2, 90_000]),
    ['1 from 700', '2 from 45700'],
  ],
  [
    'one too soon before the count does not',
    indexOf(700, [1, 45_699], [2, 90_000]),
    ['2 from 45699'],
  ],
  [
    'a jump of the count cuts no lap',
    indexOf(undefined, [5, 100], [7, 200], [8, 300]),
    ['8 from 200'],
  ],
  [
    'a lap that is taken back is not stored twice',
    indexOf(undefined, [5, 50], [6, 100], [5, 200], [6, 300], [7, 400]),
    ['6 from 50', '7 from 300'],
  ],
])('%s', (_name, index, laps) => {
  expect(index.lapsUpTo(Infinity).map(({ lap, startTs }) => `${lap} from ${startTs}`)).toEqual(laps)
})

test('pit moments tag their lap also when they come late, and an entry outweighs an exit', () => {
  const index = indexOf(undefined, [1, 100], [2, 200], [3, 300], [4, 400])
  // 200 is the end of lap 2, so the entry belongs there and not to lap 3.
  index.recordPitIn(200)
  index.recordPitOut(150)
  index.recordPitOut(210)
  index.recordPitIn(450)
  expect(index.lapsUpTo(400).map(({ pit, pitInTs }) => [pit, pitInTs])).toEqual([
    ['in', 200],
    ['out', undefined],
    [undefined, undefined],
  ])
  expect([index.openLapAt(449)?.pit, index.openLapAt(450)?.pit]).toEqual([undefined, 'in'])
})

test('the lap in progress is the same whether or not later laps are known', () => {
  // In the second index lap 1 is stored but ends at 95,000, so at 45,700 it still counts as open.
  for (const index of [indexOf(700), indexOf(700, [1, 95_000], [2, 180_000])]) {
    expect([index.openLapAt(45_699), index.openLapAt(45_700)]).toEqual([
      undefined,
      { lap: 1, startTs: 700, endTs: 45_700, fromStandstill: true },
    ])
  }
  for (const index of [
    indexOf(undefined, [13, 5000]),
    indexOf(undefined, [13, 5000], [14, 95_000]),
  ]) {
    // At 5000 the open lap would have no length, so there is none yet.
    expect([index.openLapAt(5000), index.openLapAt(6000)]).toEqual([
      undefined,
      { lap: 14, startTs: 5000, endTs: 6000 },
    ])
  }
})
