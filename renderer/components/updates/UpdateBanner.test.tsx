/*
 * Tests the banner through the rendered page, with a simulated update service and bridge: first
 * which offers make it appear, then what happens when the restart finds no update.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { AutoUpdaterChannel } from '../../../shared/ipc/autoUpdater.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { offerUpdate } from '../../../test/support/updateService.ts'
import { UpdateBanner } from './UpdateBanner.tsx'

test('the banner checks every 15 minutes, and shows only for a greater version', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  offerUpdate()
  await renderPage(<UpdateBanner />)
  // Lets the first check finish before the offers begin to change.
  await act(() => vi.advanceTimersByTimeAsync(1000))

  const shownFor: string[] = []
  // Covers a name that isn't a version, a prerelease, and a leading "v" with a two-digit part,
  // which must compare as a number.
  for (const name of ['2.0.0', '1.9.9', 'Spring release', '2.0.0-beta.1', 'v2.10.0']) {
    offerUpdate({ name })
    // One full interval passes for each name, so each offer is picked up by exactly the next
    // scheduled check.
    await act(() => vi.advanceTimersByTimeAsync(15 * 60_000))
    if (screen.queryByText('Update available:')) shownFor.push(name)
  }
  expect(shownFor).toEqual(['v2.10.0'])
})

test('a restart that finds nothing downloaded says so and falls back to the download page', async () => {
  offerUpdate({ name: '2.1.0' })
  const alert = vi.fn()
  vi.stubGlobal('alert', alert)
  await renderPage(<UpdateBanner />, {
    bridge: { platform: 'win32' },
    answers: { [AutoUpdaterChannel.GET_DOWNLOADED_UPDATE]: () => undefined },
  })

  // The platform is win32 because on Linux the banner starts with the download link and this
  // button would be absent.
  fireEvent.click(await screen.findByText('Update and restart'))
  await screen.findByText('Download update')
  expect(alert.mock.calls).toEqual([['Failed to download update: no update available']])
})
