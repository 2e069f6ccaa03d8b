/*
 * Checks the player routes built from engine, content and channel.
 */
import { expect, test } from 'vitest'
import { PlayerType } from '../config/enumerations.ts'
import { getF1TVPlayerUrl } from './playerRoute.ts'

// Escaping keeps "../admin" as one segment; only a bare "." or ".." is refused.
test.each([
  [undefined, 1000, PlayerType.COMMERCIAL, '/player/1000'],
  [{ channelId: 1033 }, '1000', PlayerType.OPEN, '/player-v2/1000/1033'],
  [{ channelId: '1?a' }, '../admin', PlayerType.OPEN, '/player-v2/..%2Fadmin/1%3Fa'],
])('feed %j of content %j on the %s engine plays at %s', (stream, contentId, playerType, route) => {
  expect(getF1TVPlayerUrl(stream, contentId, { playerType })).toBe(route)
})
