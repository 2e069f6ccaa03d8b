/*
 * Compares ten live-timing panels, each in its own window, with the truth that a simulated weekend
 * reports for the same moment. The first test opens the panels while they are empty and then
 * starts the replay that feeds them. Three rounds of the same tests then move the one playhead,
 * read the settled truth and poll the panels until they agree with it. The last tests shrink some
 * windows and finally close them all, so the order of the tests is fixed.
 */
import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { lapTimeText } from '../../weekend/session/texts.ts'
import type { CarTruth, Truth } from '../../weekend/session/truth.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { getSettledTruth } from '../support/timingTruth.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

// All panels follow one paused replay of the recorded race, which is sought forwards and then back.

const EMPTY_TITLES = {
  'sectors-leaderboard': 'No sector times yet',
  'speedtrap-leaderboard': 'No speeds yet',
  'championship-predictions': 'No predictions yet',
  'lap-chart': 'No race to chart yet',
  'tyre-stints': 'No tyre data yet',
  'lap-time-series': 'No lap times yet',
  'lap-time-chart': 'No lap times yet',
  'race-trace': 'No race to trace yet',
  'track-limits': 'No laps deleted',
  investigations: 'No incidents',
}
/**
 * The keys serve both as routes and as panel names, so a misspelt panel fails the type check.
 */
type Panel = keyof typeof EMPTY_TITLES

let weekend: Weekend
let app: App
let timing: Page
/**
 * The cast hides that the record starts empty. Entries exist only once the first test has opened
 * the windows.
 */
const panels = {} as Record<Panel, Page>

beforeAll(async () => {
  weekend = await startWeekend({ speed: 0 })
  // The later tests need both settings: the trace is read as gaps such as "+12.3 s", and its SC
  // and VSC labels belong to the status bands.
  const config = {
    ...TIMING_WINDOW_CONFIG,
    liveTimingF1RaceTraceDefaultProjection: 'gap-to-leader',
    liveTimingF1RaceTraceTrackStatusBands: true,
  }
  app = await startSignedInApp({ weekend, config })
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test('without timing, each panel says why it is empty', async () => {
  // The windows are opened and checked one by one before any session is loaded. Two panels share a
  // title, which does no harm because each is looked up in its own window.
  for (const [name, title] of Object.entries(EMPTY_TITLES)) {
    const page = await app.openWindow(`/live-timing/${name}`)
    panels[name as Panel] = page
    await page.getByText(title).waitFor()
  }
  const { recordedRace } = await weekend.control.getCalendar()
  timing = await app.openWindow(`/live-timing/replay/${recordedRace.path}`)
  // The Pause button may take up to 90 s to appear while the recording loads, which is why the
  // whole test is allowed 180 s. From here on the playhead moves only when a test fills the
  // slider.
  await timing.getByRole('button', { name: 'Pause' }).click({ timeout: 90_000 })
}, 180_000)

describe.each([
  {
    name: 'behind the safety car',
    // The moment is a function because this table is built before the setup has assigned the
    // weekend.
    findMs: async () => (await weekend.control.findMoment('safetyCar')) + 200_000,
    bands: ['VSC', 'SC'],
    rulings: ['Penalty served'],
    deletions: 5,
  },
  {
    name: 'late in the race',
    findMs: async () => 5_200_000,
    bands: ['VSC', 'SC', 'SC'],
    rulings: ['To be investigated', 'No further investigation', 'Penalty served'],
    deletions: 11,
  },
  {
    name: 'after a seek backwards',
    // This lies far before the previous 5200 s, so the panels must drop what came later: the bands
    // vanish and the deletions fall from 11 to 1.
    findMs: async () => 530_000,
    bands: [],
    rulings: ['5 sec penalty'],
    deletions: 1,
  },
])('$name', ({ findMs, bands, rulings, deletions }) => {
  let truth: Truth
  let leader: CarTruth

  beforeAll(async () => {
    // The slider is filled with whole seconds, so the truth is asked for the rounded moment too.
    // For example, 3,141,592 ms becomes 3142 s and then 3,142,000 ms.
    const seconds = Math.round((await findMs()) / 1000)
    await timing.getByRole('slider', { name: 'Position' }).fill(String(seconds))
    truth = await getSettledTruth(weekend.control, seconds * 1000)
    leader = truth.cars[0] as CarTruth
  })

  test('stints and lap times are those that were driven', async () => {
    const rows = panels['tyre-stints'].locator('section')
    const readRows = () =>
      rows.evaluateAll((sections) =>
        sections.map((row) => [
          row.querySelector('svg')?.ariaLabel,
          row.querySelector<HTMLElement>('li:last-child')?.title,
        ]),
      )
    // The rows must also be in the order of the cars. The last list item is the current stint; for
    // a retired car, or one without tyre data, its compound is left open.
    await expect
      .poll(readRows)
      .toEqual(
        truth.cars.map(({ tla, tyres, isRetired }) => [
          tla,
          expect.stringContaining(
            tyres && !isRetired ? `${tyres.compound.toLowerCase()} tyres` : 'tyres',
          ),
        ]),
      )

    const grid = panels['lap-time-series']
    await expect
      .poll(() => grid.locator('tbody th').first().textContent())
      .toBe(String(leader.laps))
    // The newest lap is in the top row, so a car one lap behind the leader has its last lap in row
    // 1, counted from 0. The columns follow the order of the cars.
    for (const [column, { laps, lastLapMs = 0 }] of truth.cars.slice(0, 5).entries()) {
      const cell = grid
        .locator('tbody tr')
        .nth(leader.laps - laps)
        .locator('td')
        .nth(column)
      await expect.poll(() => cell.textContent()).toContain(lapTimeText(lastLapMs))
    }
  })

  test('the charts end where the cars are', async () => {
    const lineEnd = (panel: Panel, car: CarTruth) =>
      panels[panel].locator(`[data-driver="${car.number}"] circle`)
    await expect
      .poll(() => readAt(lineEnd('lap-chart', leader)))
      .toContain(`Lap ${leader.laps} · P1`)

    const trace = panels['race-trace']
    // The pattern takes whole labels only, and repeated ones count: two safety cars must give SC
    // twice.
    await expect.poll(() => trace.getByText(/^V?SC$/).allTextContents()).toEqual(bands)
    const tenth = truth.cars[9] as CarTruth
    // A gap that is not given in milliseconds becomes NaN, which is never below 1, so the check
    // fails instead of passing by accident.
    const gapSeconds = tenth.gap && 'ms' in tenth.gap ? tenth.gap.ms / 1000 : Number.NaN
    // Until the readout shows a gap, the missing match turns into NaN and the poll goes on.
    const readGap = async () =>
      Number(/\+([\d.]+) s/.exec(await readAt(lineEnd('race-trace', tenth)))?.[1])
    await expect.poll(async () => Math.abs((await readGap()) - gapSeconds)).toBeLessThan(1)

    const chart = panels['lap-time-chart']
    await chart.getByRole('combobox', { name: 'Driver' }).fill(leader.tla)
    await chart.getByRole('option').first().click()
    // The last mark must be the newest lap, as its readout is compared with the leader's last lap
    // time.
    const lastPoint = chart.locator('g[stroke]').first().locator('path').last()
    await expect
      .poll(() => readAt(lastPoint))
      .toContain(`${leader.tla} ${lapTimeText(leader.lastLapMs ?? 0)}`)
  })

  test("the standings and the stewards' lists are those of that moment", async () => {
    const prediction = panels['championship-predictions']
      .getByRole('row')
      .filter({ has: panels['championship-predictions'].getByRole('img', { name: leader.tla }) })
    // A race win is worth 25 points, so the present leader is predicted to gain that many.
    await expect.poll(() => prediction.locator('.gain').textContent()).toBe('+25')

    // The best sectors add up to a little less than the best lap.
    const bestLapSeconds = Math.min(...truth.cars.map((car) => car.bestLapMs ?? Infinity)) / 1000
    const bestSectors = panels['sectors-leaderboard'].locator('li:first-child .value')
    // A best lap of 88.412 s and sectors adding up to 88.100 s give 0.312, which passes. The small
    // negative bound leaves room for rounding. While no sector is shown the sum is 0 and the
    // difference far too large, so the poll continues.
    await expect
      .poll(async () => bestLapSeconds - (await sumOf(bestSectors)))
      .toSatisfy((gain: number) => gain > -0.002 && gain < 1)
    // Each car counts four times, so 20 cars make 80 items.
    await expect
      .poll(() => panels['speedtrap-leaderboard'].getByRole('listitem').count())
      .toBe(4 * truth.cars.length)

    await expect
      .poll(() => panels.investigations.locator('article header > span').allTextContents())
      .toEqual(rulings)
    await expect.poll(() => sumOf(panels['track-limits'].locator('.count'))).toBe(deletions)
  })
})

test('a small window shows its content, not the controls or one column over another', async () => {
  for (const [panel, chart] of [
    ['lap-time-chart', 'Lap times by lap'],
    ['race-trace', 'Gap to leader'],
  ] as const) {
    await panels[panel].setViewportSize({ width: 300, height: 200 })
    // The chart must start in the top left corner and take the full height, which leaves no room
    // for controls above it. Its width is left open.
    const size = { width: expect.any(Number), height: 200 }
    await expect
      .poll(() => panels[panel].getByLabel(chart).boundingBox())
      .toEqual({ x: 0, y: 0, ...size })
  }

  const predictions = panels['championship-predictions']
  await predictions.setViewportSize({ width: 300, height: 200 })
  const name = predictions.getByRole('rowheader').first()
  // Without a box the result is NaN, no comparison with it holds, and the poll tries again.
  const endOf = async (part: Locator) => {
    const { x = Number.NaN, width = 0 } = (await part.boundingBox()) ?? {}
    return x + width
  }
  // The name's cell must reach further right than the picture in it, or the picture would lie over
  // the next column.
  await expect
    .poll(async () => (await endOf(name)) - (await endOf(name.getByRole('img'))))
    .toBeGreaterThan(0)
})

test('a race-control message is copied as an image', async () => {
  // No panel can be used after this, so the test has to stay last. The timing window stays open,
  // with the playhead still at 530 s from the final seek.
  await Promise.all(Object.values(panels).map((page) => page.close()))
  const raceControl = await app.openWindow('/live-timing/race-control')
  await raceControl.getByRole('listitem').first().hover()
  await raceControl.getByRole('button', { name: 'Copy as image' }).click()
  await raceControl.getByText('Image copied to clipboard').waitFor()
})

/** What a chart says while the pointer is on one of its marks. */
async function readAt(mark: Locator): Promise<string> {
  const { x = 0, y = 0, width = 0, height = 0 } = (await mark.boundingBox()) ?? {}
  // A line can end on the plot's very edge.
  await mark.page().mouse.move(x + width / 2 - 1, y + height / 2)
  // Without a readout this is an empty string, so callers poll, and each try moves the pointer to
  // the mark's current place.
  return (await mark.page().locator('.readout').allTextContents()).join()
}

async function sumOf(numbers: Locator): Promise<number> {
  // One text that is not a number makes the whole sum NaN, which fails the callers' checks.
  return (await numbers.allTextContents()).reduce((sum, text) => sum + Number(text), 0)
}
