/*
 * Measures how far a follower on the default player page stays from a leader on the open-source
 * one after a sync. The gap is read first, because it decides how long the follower needs to catch
 * up, and the result is the median of several readings after that wait.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import type { App } from '../../support/app.ts'
import { type Comparison, median } from '../../support/benchmark.ts'
import { readPicture } from '../../support/picture.ts'
import { CHANNELS, measureDistance } from '../../support/syncedWindows.ts'

const SETTLING_MS = 15_000
const READINGS = 9

/** The default page follows at 0.8 or 1.2 times the speed: 5 s for each second, and 3 s to spare. */
export async function compareLiveSync(app: App, contentId: number): Promise<Comparison> {
  const leader = await app.openWindow(`/player-v2/${contentId}/${CHANNELS.main}`)
  const follower = await app.openWindow(`/player/${contentId}/${CHANNELS.ahead}`)
  await Promise.all([readPicture(leader), readPicture(follower)])
  await sleep(SETTLING_MS)

  const secondsApart = await measureDistance(leader, [follower])
  await leader.keyboard.press('s')
  // A gap of 4 s gives 5 * 4 + 3 = 23 s of waiting.
  await sleep(1000 * (5 * secondsApart + 3))

  const distances: number[] = []
  for (let reading = 0; reading < READINGS; reading++) {
    distances.push(await measureDistance(leader, [follower]))
  }
  // The windows are closed here so that they put no load on the comparisons that follow.
  await Promise.all([leader.close(), follower.close()])
  return {
    subject: `/player: distance from an open-source leader, ${secondsApart.toFixed(1)} s before the sync`,
    measured: 1000 * median(distances),
    against: 'the aim',
    baseline: 200,
    unit: 'ms',
    aimBelow: 1,
  }
}
