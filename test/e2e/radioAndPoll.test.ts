/*
 * Plays team radio, shows live radio transcriptions and casts a driver-of-the-day vote in a
 * signed-in app, while the weekend's services are made to fail on purpose. One weekend and one app
 * serve the whole run. The timing window from beforeAll is used by the first test and closed by
 * the second, so the order of the tests matters. Faults stay in force until clearFaults, which
 * each test calls before it ends.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { MAIN_CHANNEL_ID } from '../../weekend/video/feeds.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

let weekend: Weekend
let app: App
let timing: Page

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  const config = { ...TIMING_WINDOW_CONFIG, experimentalDriverOfTheDayEnabled: true }
  app = await startSignedInApp({ weekend, config })
  timing = await app.openWindow('/live-timing')
})
afterAll(async () => {
  // The app is undefined if the weekend or the sign-in failed to start, hence the optional call.
  await app?.stop()
  await weekend.stop()
})

test('one radio clip plays at a time, from the mirror if the archive lacks it', async () => {
  const clips = timing.getByRole('region', { name: 'Team radio' }).getByRole('button')
  const playing = timing.getByRole('region', { name: 'Team radio' }).locator('[aria-pressed=true]')
  const asked = (service: 'timing' | 'timingMirror') =>
    weekend.control.getRequests({ service, path: '/TeamRadio/' })

  await clips.first().click({ timeout: 60_000 })
  await expect.poll(() => asked('timing')).toContainEqual(expect.objectContaining({ status: 200 }))
  // The first clip has already been answered with 200, so this fault hits the next clip and forces
  // it over to the mirror.
  await weekend.control.addFault({ service: 'timing', path: 'wav', type: 'refuse', status: 404 })
  await clips.last().click()
  // An array in toMatchObject must match in length too, so the mirror was asked exactly once, for
  // the last clip and not for the first.
  await expect.poll(() => asked('timingMirror')).toMatchObject([{ status: 200 }])
  expect(await clips.first().getAttribute('aria-pressed')).toBe('false')
  // The locator matches pressed buttons, so it detaches once no clip is playing. The missing alert
  // then shows that a clip found on the mirror counts as a success.
  await playing.waitFor({ state: 'detached' })
  expect(await timing.getByRole('alert').count()).toBe(0)

  // The refusal on the timing service still holds, so now neither source can deliver a clip and
  // the message has to appear.
  await weekend.control.addFault({ service: 'timingMirror', type: 'refuse', status: 404 })
  await clips.first().click()
  await timing.getByText("This radio message couldn't be played").waitFor()
  await weekend.control.clearFaults()
})

test('transcriptions wait for the playhead, take corrections, and outlive a reload and a cut', async () => {
  const { sendTranscription, countTranscriptionListeners } = weekend.control
  const page = await app.openWindow('/live-timing/radio-transcriptions')
  const readRows = () => page.getByRole('listitem').locator('p').allTextContents()
  // Builds a message whose playhead time lies inSeconds from now, negative for the past. Id 1
  // belongs to driver 21 and the other ids to driver 42, which the filter at the end relies on.
  const said = (id: number, transcription: string, inSeconds: number) => ({
    id,
    transcription,
    driver_number: id === 1 ? 21 : 42,
    player_ts: new Date(Date.now() + 1000 * inSeconds).toISOString(),
    duration_ms: 1700,
  })
  await expect.poll(() => countTranscriptionListeners()).toBe(1)

  await sendTranscription('transcription', said(4, 'Not shown for an hour', 3600))
  await sendTranscription('transcription', said(3, 'Just now', 0))
  await sendTranscription('transcription', said(2, 'Noise', -50))
  await sendTranscription('transcription', said(1, 'Fox', -60))
  await sendTranscription('transcription_update', said(1, 'Box', -60))
  await sendTranscription('transcription_delete', said(2, 'Noise', -50))
  // Of the four messages two remain: 4 lies an hour ahead of the playhead, 2 was deleted, and 1
  // was corrected from "Fox" to "Box". The newest stands first.
  await expect.poll(readRows).toEqual(['Just now', 'Box'])

  await page.reload()
  await page.getByText('Connected', { exact: true }).waitFor()
  await expect.poll(readRows).toEqual(['Just now', 'Box'])

  await weekend.control.addFault({ service: 'maker', path: '/socket', type: 'cut' })
  await page.getByText('Not connected').waitFor()
  await weekend.control.clearFaults()
  await expect.poll(() => countTranscriptionListeners()).toBe(1)
  await sendTranscription('transcription', said(5, 'Back again', -30))
  // The message of 30 seconds ago arrives last but lands between those of 0 and 60 seconds ago, so
  // rows are ordered by player_ts and not by arrival.
  await expect.poll(readRows).toEqual(['Just now', 'Back again', 'Box'])

  await page.getByRole('button', { name: 'Filter drivers' }).click()
  await page.getByRole('menuitemcheckbox', { name: 'Jonas Quillfeldt' }).click()
  await page.keyboard.press('Escape')
  await expect.poll(readRows).toEqual(['Box'])
  await Promise.all([page.close(), timing.close()])
})

test('a live player invites to one vote, and later to see the winner', async () => {
  const { running } = await weekend.control.getContent()
  const panel = await app.openWindow('/live-timing/driver-of-the-day')
  const player = await app.openWindow(`/player-v2/${running.contentId}/${MAIN_CHANNEL_ID}`)
  const press = (name: string) => player.getByRole('button', { name, exact: true }).click()
  await press('Vote')
  await player.getByRole('button', { name: 'Remy Delacourt' }).click()

  await weekend.control.addFault({ service: 'poll', path: 'votes', type: 'refuse', status: 503 })
  await press('Vote for Remy Delacourt')
  await player.getByText("Your vote wasn't counted").waitFor()
  await weekend.control.clearFaults()
  // The same button is pressed again without picking the driver anew, so the choice has to survive
  // the refused vote.
  await press('Vote for Remy Delacourt')
  await panel.getByText('You voted for Remy Delacourt.').waitFor()
  // One entry after two presses: the refused attempt left no vote behind.
  expect(await weekend.control.getVotes()).toEqual(['42'])
  expect(await panel.getByRole('button', { name: 'Elio Varnholt' }).isDisabled()).toBe(true)

  await weekend.control.moveSession('chequeredFlag', 60_000)
  await player.reload()
  await press('Reveal')
  await player.getByText('27.4% of the vote').waitFor()
  const config = await panel.evaluate(() => window.f1rv.config.get())
  // The player was loaded twice, yet each kind of prompt is recorded once.
  expect([config.dotdShownVotePrompts.length, config.dotdShownWinnerPrompts.length]).toEqual([1, 1])
})
