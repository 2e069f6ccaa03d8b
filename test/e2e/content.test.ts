/*
 * Drives the content screens of a signed-in app whose services are played by a local weekend:
 * schedule, search, pasted links, page menu and My List. One weekend and one app serve all the
 * tests, so the main page starts each test wherever the previous one left it. After each test the
 * faults are lifted and the other windows closed, which lets a test compare the full list of open
 * routes. The small helpers look up the main page anew on each call, so they keep working after
 * the app restarts.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

let weekend: Weekend
let app: App

const link = (name: string | RegExp) => app.mainPage.getByRole('link', { name })
const button = (name: string | RegExp) => app.mainPage.getByRole('button', { name })
const heading = (name: string) => app.mainPage.getByRole('heading', { name })
const sees = (text: string) => app.mainPage.getByText(text).first().waitFor()
const otherWindows = () => app.windows().filter((page) => page !== app.mainPage)
/**
 * Only the hash is kept, because the route lives there: a window at some address ending in
 * #/live-timing gives '#/live-timing'.
 */
const openRoutes = () => otherWindows().map((page) => new URL(page.url()).hash)

async function search(text: string): Promise<void> {
  await app.mainPage.getByPlaceholder('Search or open link...').fill(text)
  await app.mainPage.keyboard.press('Enter')
}

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startSignedInApp({ weekend, config: { playerType: 'open' } })
})
afterEach(async () => {
  await weekend.control.clearFaults()
  await Promise.all(otherWindows().map((page) => page.close()))
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test("the F1 TV card leads to the weekend's schedule, and its race opens what was ticked", async () => {
  const { running } = await weekend.control.getContent()
  await link('Watch F1 with your F1 TV account').click()
  await heading('Northern Grand Prix').waitFor()
  await app.mainPage.getByRole('img', { name: 'Live timing is available', exact: true }).waitFor()

  await button('Previous Grand Prix').click()
  await sees('FORMULA 1 LAKELAND GRAND PRIX')
  // A count is taken at once and isn't retried, so the wait for the Lakeland title has to come
  // first.
  expect(await link('Watch replay').count()).toBe(3)
  await button('Back to current Grand Prix').click()

  await link('Watch live').click()
  await heading('Northern Grand Prix Race').waitFor()
  for (const name of ['Live Timing', 'Elio Varnholt', 'Data Channel']) {
    await app.mainPage.getByRole('checkbox', { name, exact: true }).check()
  }
  // The order matters: Data Channel comes first, so ticked[0] is the link that must carry the
  // running race's content id.
  const ticked = await Promise.all(
    ['Data Channel', 'Elio Varnholt'].map((name) => link(name).getAttribute('href')),
  )
  expect(ticked[0]).toMatch(`#/player-v2/${running.contentId}/`)
  // Ticking alone must open nothing; the windows come with the button below.
  expect(openRoutes()).toEqual([])

  await button('Open selected').click()
  // Windows may open in any order, hence the sorting on both sides. Three routes are expected: the
  // two ticked links and the timing window.
  await expect.poll(() => openRoutes().sort()).toEqual([...ticked, '#/live-timing'].sort())
  await link('Data Channel').getByText('Open', { exact: true }).waitFor()
})

test('a pasted link leads to a recorded race, whose timing row opens its replay', async () => {
  const { recordedRace } = await weekend.control.getContent()
  await search(`${weekend.services.streaming}/detail/1/gone`)
  await sees('Failed to load video from URL')
  await search(`${weekend.services.streaming}/page/493/archive`)
  await heading('Archive').waitFor()

  await search(`${weekend.services.streaming}/detail/${recordedRace.contentId}/race`)
  await link('Replay Live Timing').click()
  const timing = await app.waitForWindow(/#\/live-timing\/replay\/.*Lakeland.*Race$/)
  await timing.locator('[data-driver]').first().waitFor()
  expect(await app.mainPage.getByPlaceholder('Search or open link...').inputValue()).toBe('')
})

test('a stalled request shows its own wait and holds up nothing else', async () => {
  await weekend.control.addFault({ service: 'maker', path: '/meetings/', type: 'stall' })
  // Both stalls last until the faults are cleared, so whatever appears before that did so without
  // these answers.
  await weekend.control.addFault({ service: 'streaming', path: '/PAGE/413/|MYLIST', type: 'stall' })
  const { sessions } = await weekend.control.getContent()
  const spinner = app.mainPage.getByRole('main').getByLabel('Loading')

  // Anchored, since a plain string would also match a longer link name that contains the word.
  await link(/^Documentaries$/).click()
  await spinner.waitFor()
  await link(/^Shows$/).click()
  await heading('Shows').waitFor()

  await app.goTo(`/content/${sessions.find(({ kind }) => kind === 'qualifying')?.contentId}`)
  await link('International').waitFor()
  // The stream link is already there while the replay link still waits for the stalled meeting
  // request. That missing part must not show as a spinner over the main area. Once the faults are
  // cleared, the link has to arrive without the page being opened again.
  expect([await spinner.count(), await link('Replay Live Timing').count()]).toEqual([0, 0])
  await weekend.control.clearFaults()
  await link('Replay Live Timing').waitFor()
})

test('a search result put on My List stands there, after a restart too', async () => {
  await search('no such race')
  await sees('No results')
  await search('lakeland race highlights')
  await button(/^Videos/).click()
  await button('Add to your list').click()
  await button('Remove from your list').waitFor()
  expect(openRoutes()).toEqual([])

  // The entry has to outlive the process, so it is looked up in a freshly started app. Removing it
  // at the end leaves the list empty again.
  await app.restart()
  await link('My List').click()
  await link('Lakeland Grand Prix Race Highlights').click()
  await app.waitForWindow(/#\/player-v2\/\d+$/)
  await button('Remove from your list').click()
  await sees('No content in your list')
})
