/*
 * Checks how channels are grouped into events, how cards show durations and starts, and how a list
 * page reports failed requests. The page tests replace `fetch` and render the real page, so they
 * cover the path from the request to the notice. Tests that depend on time run on a fake clock,
 * which is put back when they finish.
 */
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { services } from '../../shared/services.ts'
import { renderPage } from '../../test/support/pages.tsx'
import { offerUpdate } from '../../test/support/updateService.ts'
import { LivestreamCard, VideoCard } from './cards.tsx'
import { clusterChannels } from './eventClusters.ts'
import { IndycarOnboardsPage } from './IndycarOnboardsPage.tsx'

/**
 * The handle holds a slash and a question mark so that a link shows whether it was encoded.
 */
const ITEM = { id: 3, name: 'Race', seo_string: 'a/b?c', thumbnail: '', channelid: 9 }

test('an event holds its side channels, and is named after the main one or else the shortest', () => {
  // The Le Mans pair has a main channel, which gives the name although it comes second. The São
  // Paulo pair has side channels only, so the shorter name wins. Neither starts with a known
  // series, so both count as FIA WEC and sort before MLMC.
  const names = [
    'MLMC - Imola',
    'Le Mans - Onboards',
    'Le-Mans',
    'São Paulo - Additional  content',
    'Sao Paulo-onboards',
  ]
  const events = clusterChannels(names.map((name, id) => ({ id, name })))
  expect(
    events.map(({ series, primary, channels }) => [series, primary.name, channels.length]),
  ).toEqual([
    ['FIA WEC', 'Le-Mans', 2],
    ['FIA WEC', 'Sao Paulo-onboards', 2],
    ['MLMC', 'MLMC - Imola', 1],
  ])
})

test.each([
  ['00:00:45', '00:45'],
  ['00:59:59', '59:59'],
  ['10:00:00', '10:00:00'],
])('a duration of %s reads %s', async (duration, text) => {
  await renderPage(<VideoCard item={{ ...ITEM, duration }} routePrefix="/indycar" />)
  expect(screen.queryByText(text)).not.toBeNull()
})

test('a livestream becomes a link once it has started', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // The card checks every 10 seconds. The check at 60 seconds is still too early for a start at
  // 61, and the one at 70 finds it passed.
  const start = new Date(Date.now() + 61_000).toISOString()
  await renderPage(<LivestreamCard item={{ ...ITEM, start }} routePrefix="/indycar" />)
  await act(() => vi.advanceTimersByTimeAsync(59_000))
  expect(screen.queryByRole('link')).toBeNull()
  await act(() => vi.advanceTimersByTimeAsync(11_000))
  expect(screen.getByRole('link').getAttribute('href')).toBe('#/indycar/livestream/a%2Fb%3Fc')
})

test('a failed first request of the onboards is reported', async () => {
  Object.assign(services, { indycarMobileCDN: 'https://cdn.example' })
  // Keeps the expected failure, which `useListing` logs, out of the test's output.
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('No route to host'))
  await renderPage(<IndycarOnboardsPage />)
  await screen.findByText('Something went wrong: No route to host')
  expect(document.title).toBe('IndyCar Onboards — Ravelton')
})

test('release notes stay open over a list whose refresh fails', async () => {
  // The fake clock also moves along with real time, because the `find` queries wait for their
  // elements.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  Object.assign(services, { indycarMobileCDN: 'https://cdn.example' })
  vi.spyOn(console, 'error').mockReturnValue()
  const fetch = offerUpdate({ name: '2.1.0' })
  await renderPage(<IndycarOnboardsPage />)
  fireEvent.click(await screen.findByText('Release notes'))
  await screen.findByRole('dialog')

  // The first request has succeeded by now. The minute that follows is the listing's refresh
  // interval, so the next request fails while the dialog is open.
  fetch.mockRejectedValue(new Error('No route to host'))
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  // `getBy` queries throw when nothing matches, so these two lines are the assertions.
  screen.getByText('Something went wrong: No route to host')
  screen.getByRole('dialog')
})
