/*
 * Runs two applications against one weekend, one as the host of a watch party and one as its
 * guest, and checks that the guest's player keeps to the host's. Each enters the party through
 * `followLink`; after that, `distance` compares the figures that `readStanding` takes from both
 * players. The steps build on each other, from playing through seeking and pausing to the guest
 * leaving.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { readPicture } from '../support/picture.ts'
import { clickControl } from '../support/playerControls.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { seekVideo } from '../support/syncedWindows.ts'

let weekend: Weekend
let apps: App[] = []

beforeAll(async () => {
  weekend = await startWeekend()
  apps = await Promise.all([startSignedInApp({ weekend }), startSignedInApp({ weekend })])
})

afterAll(async () => {
  await Promise.all(apps.map((app) => app.stop()))
  await weekend?.stop()
})

async function followLink(app: App, link: string, button: string): Promise<void> {
  // The second start hands the link over to the running application, which shows the dialog.
  await app.startSecond([link])
  await (await app.waitForDialog()).choose(button)
}

/** Two players in step have the same figure, whenever each of them is read. */
function readStanding(page: Page): Promise<number> {
  // While playing, position and clock grow together: 100 - 1000 and, three seconds later, 103 -
  // 1003 both give -900. A paused player gives its position alone, so a playing and a paused one
  // are far apart.
  return page
    .locator('video')
    .evaluate(({ currentTime, paused }: HTMLVideoElement) =>
      paused ? currentTime : currentTime - Date.now() / 1000,
    )
}

test('a guest follows the host through playing, seeking and pausing, and never writes', async () => {
  const [hostApp, guestApp] = apps as [App, App]
  const { contentId } = (await weekend.control.getContent()).recordedRace
  const party = await weekend.control.createWatchParty({ revalidateIntervalSeconds: 0.5 })
  const readWrites = () => weekend.control.getRequests({ service: 'maker', path: '/state' })

  await followLink(hostApp, party.hostLink, 'Host Watch Party')
  const host = await hostApp.openWindow(`/player/${contentId}`)
  await readPicture(host)
  await seekVideo(host, 1234.5)
  // Waits until the host's state has gone out, so the guest has something to follow when it joins.
  await expect.poll(readWrites).not.toEqual([])

  await followLink(guestApp, party.joinLink, 'Join Watch Party')
  // A session with on-board cameras opens on its list of feeds.
  await guestApp.waitForWindow(`/content/${contentId}`)
  const guest = await guestApp.openWindow(`/player/${contentId}`)
  const distance = async () => Math.abs((await readStanding(host)) - (await readStanding(guest)))
  await expect.poll(distance).toBeLessThan(0.7)

  await seekVideo(host, 777.7)
  await expect.poll(distance).toBeLessThan(0.7)
  await host.keyboard.press('Space')
  await guest.getByText('Player is paused because the host paused the video').waitFor()
  await expect.poll(distance).toBeLessThan(0.7)

  await weekend.control.clearRequests()
  await seekVideo(guest, 4321)
  await expect.poll(distance).toBeLessThan(0.7)
  // The guest is back in step by now, and the requests were cleared before its seek, so a position
  // such as 4321.5 could only have come from the guest.
  expect(JSON.stringify(await readWrites())).not.toContain('4321.')
  await host.keyboard.press('Space')
  await guest.getByText('Player is playing because the host started playing').waitFor()

  await clickControl(guest.getByLabel('Leave watch party'))
  await guest.getByLabel('Leave watch party').waitFor({ state: 'detached' })
  await host.mouse.move(300, 200)
  await host.getByLabel('Stop hosting the watch party').waitFor()
})
