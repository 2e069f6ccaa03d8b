import type { Page } from 'playwright-core'
import { FEEDS } from '../../weekend/video/feeds.ts'
import type { App } from './app.ts'
import { readPicture } from './picture.ts'

export const CAMERAS = FEEDS.flatMap(({ channelId, driver }) =>
  driver ? [{ channelId, driver }] : [],
)

/** Opens a player route, such as "/player-v2/1/1001", and waits for its picture. */
export async function openCamera(app: App, route: string): Promise<Page> {
  const page = await app.openWindow(route)
  await readPicture(page)
  return page
}

/** Clicks the control bar's speedometer button, as soon as it knows that live timing is open. */
export async function toggleSpeedometer(page: Page): Promise<void> {
  const button = page.getByRole('button', { name: 'Speedometer', disabled: false })
  // The bar goes when the mouse rests.
  for (let attempt = 0; attempt < 15; attempt++) {
    await page.mouse.move(100 + attempt, 100)
    if (
      await button.click({ timeout: 2000 }).then(
        () => true,
        () => false,
      )
    )
      return
  }
  throw new Error("The speedometer button didn't become usable")
}
