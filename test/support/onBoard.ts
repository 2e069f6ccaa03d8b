import type { Page } from 'playwright-core'
import { FEEDS } from '../../weekend/video/feeds.ts'
import type { App } from './app.ts'
import { readPicture } from './picture.ts'
import { waitFor } from './waitFor.ts'

export const CAMERAS = FEEDS.flatMap(({ channelId, driver }) =>
  driver ? [{ channelId, driver }] : [],
)

/** Opens a player route, such as "/player-v2/1/1001", and waits for its picture. */
export async function openCamera(app: App, route: string): Promise<Page> {
  const page = await app.openWindow(route)
  await readPicture(page)
  return page
}

/** Switches the speedometer on at the control bar, as soon as that knows that live timing is open. */
export async function showSpeedometer(page: Page): Promise<void> {
  const button = page.getByRole('button', { name: 'Speedometer', disabled: false })
  let moves = 0
  await waitFor('the speedometer button', async () => {
    // The bar goes when the mouse rests, so the button is clicked in the step that finds it.
    await page.mouse.move(100 + (moves++ % 2), 100)
    return button.evaluateAll(([found]: HTMLElement[]) => {
      found?.click()
      return found !== undefined
    })
  })
}
