/*
 * Checks that both rankings sort by parsed value, in opposite directions, and drop empty values.
 */
import { expect, test } from 'vitest'
import { rankSector, rankSpeed } from './rankings.ts'

test('bests are ranked by value, ties as the feed ranks them, and empty ones left out', () => {
  // Car 1 has the feed's first place but the slowest sector, so it must come last. Cars 8 and 21
  // tie at 28.104, and only Position puts 21 first.
  const Lines = {
    1: {
      BestSectors: { 1: { Value: '73.840', Position: 1 } },
      BestSpeeds: { ST: { Value: '98' } },
    },
    8: { BestSectors: { 1: { Value: '28.104', Position: 3 } }, BestSpeeds: { ST: { Value: '' } } },
    21: {
      BestSectors: { 1: { Value: '28.104', Position: 2 } },
      BestSpeeds: { ST: { Value: '331' } },
    },
    42: { BestSectors: { 1: { Value: '' } } },
  }
  const rankings = [
    rankSector({ TimingStats: { Lines } }, 1),
    rankSpeed({ TimingStats: { Lines } }, 'ST'),
  ]
  expect(rankings.map((ranking) => ranking.map(({ driverNumber }) => driverNumber))).toEqual([
    ['21', '8', '1'],
    ['21', '1'],
  ])
})
