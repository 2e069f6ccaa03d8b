// What the sync's tests and its benchmark share: windows that show a session, and how far apart they are.

import type { Page } from 'playwright-core'
import { getCurrentTs, type SeriesClock } from '../../shared/liveTiming/clock.ts'
import { SESSION_START_SECONDS } from '../../weekend/video/airing.ts'
import type { Weekend } from '../../weekend/weekend.ts'
import type { App } from './app.ts'
import { getSecondsAhead, readPicture } from './picture.ts'

/** Their offsets are 0, positive and negative. */
export const CHANNELS = { main: 1025, ahead: 1033, behind: 1022 }

export const SYNC_CONFIG = {
  baseTargetLatency: 15,
  // A timing window starts with a delay of 3 s, so nobody has to wait for it.
  f1DefaultLiveTimingOffset: -12_000,
  forwardBufferDurationSeconds: 10,
  telemetryShowPopoutWindowDialogOnStart: false,
}

/** Opens a player on that version of the channel's manifest, and waits for its picture. */
export async function openPlayer(app: App, contentId: number, channelId: number, version: 1 | 2) {
  // The streaming service steers players to version 1.
  await app.mainPage.evaluate(
    (f1tvPlayerSteeringEnabled) => window.f1rv.config.update({ f1tvPlayerSteeringEnabled }),
    version === 1,
  )
  const page = await app.openWindow(`/player-v2/${contentId}/${channelId}`)
  await readPicture(page)
  return page
}

/** Opens the timing window and waits until it shows the field. */
export async function openTiming(app: App, archivePath?: string): Promise<Page> {
  const page = await app.openWindow(`/live-timing${archivePath ? `/replay/${archivePath}` : ''}`)
  await page.locator('[data-driver]').first().waitFor({ timeout: 60_000 })
  return page
}

export function seekVideo(page: Page, seconds: number, selector = 'video'): Promise<void> {
  return page.locator(selector).evaluate((video: HTMLVideoElement, position) => {
    video.currentTime = position
  }, seconds)
}

/** The session's clock in a window, in seconds, and when it was read. */
export interface ClockReading {
  readonly seconds: number
  readonly readAtTs: number
}

/** Where the engine's playhead is in the session, as a new subscriber is told. */
export async function readTiming(app: App, weekend: Weekend): Promise<ClockReading> {
  const clock = await app.mainPage.evaluate(() => {
    const { ltEngine } = window.f1rv
    const id = `reader-${Math.random()}`
    return new Promise<SeriesClock>((resolve) => {
      ltEngine.connect()
      const stop = ltEngine.on(id, (event) => {
        if (event.type !== 'clock' || !event.clock) return
        ltEngine.unsubscribe(id)
        stop()
        resolve(event.clock)
      })
      ltEngine.subscribe(id, 'f1', [])
    })
  })
  const readAtTs = Date.now()
  const playheadTs = getCurrentTs(clock, readAtTs)
  if (clock.mode === 'replay')
    return { seconds: playheadTs / 1000 - SESSION_START_SECONDS, readAtTs }
  const { wallTs, sessionMs } = await weekend.control.getSessionClock()
  return { seconds: (sessionMs + playheadTs - wallTs) / 1000, readAtTs }
}

/** How many seconds each of the readings is ahead of the leader's picture. */
export async function measureLeads(
  leader: Page,
  followers: readonly (Page | Promise<ClockReading>)[],
): Promise<number[]> {
  const [reference, isPaused, ...readings] = await Promise.all([
    readPicture(leader),
    leader.locator('video').evaluate((video: HTMLVideoElement) => video.paused),
    ...followers.map((follower) => ('then' in follower ? follower : readPicture(follower))),
  ])
  return readings.map(({ seconds, readAtTs }) => {
    const elapsed = isPaused ? 0 : (readAtTs - reference.readAtTs) / 1000
    return getSecondsAhead(seconds - elapsed, reference.seconds)
  })
}

/** How far the furthest of the readings is from the leader's picture, in seconds. */
export async function measureDistance(...windows: Parameters<typeof measureLeads>) {
  return Math.max(...(await measureLeads(...windows)).map(Math.abs))
}
