import type { Page } from 'playwright-core'
import type { Weekend } from '../../weekend/weekend.ts'
import type { App } from './app.ts'
import { TIMING_WINDOW_CONFIG } from './timingWindow.ts'

// The telemetry comparison as a user handles it.

export const COMPARISON_ROUTE = '/live-timing/telemetry-comparison'

export const COMPARISON_CONFIG = {
  ...TIMING_WINDOW_CONFIG,
  experimentalLiveTimingEngine: true,
  experimentalF1TelemetryComparisonEnabled: true,
}

/** Opens the recorded race in a timing window, and pauses it that many seconds after the start. */
export async function openPausedRace(app: App, weekend: Weekend, seconds: number): Promise<Page> {
  const { recordedRace } = await weekend.control.getCalendar()
  const timing = await app.openWindow(`/live-timing/replay/${recordedRace.path}`)
  await timing
    .getByRole('button', { name: 'Pause', exact: true })
    .press('Enter', { timeout: 90_000 })
  await timing.getByRole('button', { name: 'Play', exact: true }).waitFor()
  await timing.getByRole('slider', { name: 'Position' }).fill(String(seconds))
  return timing
}

/** Chooses from the list of one of the four fields. */
export async function choose(
  page: Page,
  side: 'Compare' | 'Reference',
  field: 'Driver' | 'Lap',
  name: RegExp,
) {
  await page
    .getByRole('group', { name: side, exact: true })
    .getByRole('combobox', { name: field })
    .press('ArrowDown')
  await page.getByRole('option', { name }).first().click()
}

export function consensusStrip(page: Page) {
  return page.getByRole('region', { name: 'How the field takes the corners' })
}
