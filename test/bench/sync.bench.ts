// How close a sync brings the pictures and the timing, against the distance that a viewer may notice.

import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { FRAMES_PER_SECOND } from '../../weekend/video/loop.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { type Benchmark, type Comparison, median } from '../support/benchmark.ts'
import { readPicture } from '../support/picture.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import {
  CHANNELS,
  measureDistance,
  openPlayer,
  openTiming,
  readTiming,
  SYNC_CONFIG,
  seekVideo,
} from '../support/syncedWindows.ts'

const READINGS = 9
const SETTLING_MS = 3000
const LIVE_SETTLING_MS = 15_000

export const measure: Benchmark = async () => {
  const weekend = await startWeekend()
  try {
    const app = await startSignedInApp({ weekend, config: SYNC_CONFIG })
    try {
      return [...(await measureRecorded(app, weekend)), ...(await measureLive(app, weekend))]
    } finally {
      await app.stop()
    }
  } finally {
    await weekend.stop()
  }
}

async function measureRecorded(app: App, weekend: Weekend): Promise<Comparison[]> {
  const { contentId } = (await weekend.control.getContent()).recordedRace
  const timing = await openTiming(app, (await weekend.control.getCalendar()).recordedRace.path)
  const { leader, followers } = await openPlayers(app, contentId)

  await seekVideo(leader, 1234.5)
  await readPicture(leader)
  await press(leader, 'Shift+Space', SETTLING_MS)
  const paused = await compare('recorded and paused', 0.5 / FRAMES_PER_SECOND, () =>
    measureDistance(leader, followers),
  )

  await leader.keyboard.press('Space')
  await seekVideo(leader, 2345.6)
  await readPicture(leader)
  await press(leader, 's', SETTLING_MS)
  await press(leader, 's', SETTLING_MS)
  const playing = [
    await compare('recorded and playing', 0.15, () => measureDistance(leader, followers)),
    await compare('replay timing', 0.25, () => measureDistance(leader, [readTiming(app, weekend)])),
  ]
  await Promise.all([timing, leader, ...followers].map((page) => page.close()))
  return [paused, ...playing]
}

async function measureLive(app: App, weekend: Weekend): Promise<Comparison[]> {
  const { contentId } = (await weekend.control.getContent()).running
  await openTiming(app)
  const { leader, followers } = await openPlayers(app, contentId)

  // The leader first has to reach its own target, and the timing to collect enough for its delay.
  await setTimeout(LIVE_SETTLING_MS)
  await press(leader, 's', LIVE_SETTLING_MS)
  return [
    await compare('live', 0.2, () => measureDistance(leader, followers)),
    await compare('live timing', 0.25, () => measureDistance(leader, [readTiming(app, weekend)])),
  ]
}

async function openPlayers(app: App, contentId: number) {
  return {
    leader: await openPlayer(app, contentId, CHANNELS.ahead, 1),
    followers: [
      await openPlayer(app, contentId, CHANNELS.main, 2),
      await openPlayer(app, contentId, CHANNELS.behind, 2),
    ],
  }
}

async function press(page: Page, key: string, thenWaitMs: number): Promise<void> {
  await page.keyboard.press(key)
  await setTimeout(thenWaitMs)
}

async function compare(
  subject: string,
  aimSeconds: number,
  readDistance: () => Promise<number>,
): Promise<Comparison> {
  const distances: number[] = []
  for (let reading = 0; reading < READINGS; reading++) {
    distances.push(await readDistance())
    await setTimeout(110)
  }
  return {
    subject: `${subject}: distance from the leader's picture`,
    measured: 1000 * median(distances),
    against: 'the aim',
    baseline: 1000 * aimSeconds,
    unit: 'ms',
    aimBelow: 1,
  }
}
