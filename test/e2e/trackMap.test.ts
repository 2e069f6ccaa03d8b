/*
 * Replays a recorded race and compares the cars drawn in the map and circle windows with the
 * weekend's own record of where they are. `expectRaceAt` seeks the replay and fetches that record
 * for the moment and for slightly later; `findMisplacedCars` then reads the markers of both
 * windows, again and again until no car is out of place. The next two tests rely on the first,
 * which opens the `timing` window and leaves the replay paused at 423 s.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { FEED_LEAD_MS } from '../../weekend/session/calendar.ts'
import { CIRCUIT, MINI_SECTORS_PER_LAP, pointAt, wrapToLap } from '../../weekend/session/circuit.ts'
import { range } from '../../weekend/session/lists.ts'
import type { Truth } from '../../weekend/session/truth.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { TIMING_WINDOW_CONFIG } from '../support/timingWindow.ts'

// The tests follow one another in the same windows, on the recorded race, which stays paused.

const MAP_TOLERANCE_METRES = 10
/** A seek lands on one batch of positions, which can begin this long after the playhead. */
const POSITIONS_LEAD_MS = 2100

let weekend: Weekend
let app: App
let timing: Page
let map: Page
let circle: Page

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startSignedInApp({ weekend, config: TIMING_WINDOW_CONFIG })
  map = await app.openWindow('/live-timing/map')
  circle = await app.openWindow('/live-timing/circle-of-doom')
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

test('map and circle wait for timing, then show the cars where they are, also after a seek backwards', async () => {
  for (const page of [map, circle]) await page.getByText('No timing data yet').waitFor()
  const { recordedRace } = await weekend.control.getCalendar()
  timing = await app.openWindow(`/live-timing/replay/${recordedRace.path}`)
  await map.getByRole('img', { name: 'Track map' }).waitFor()

  await expectRaceAt((await weekend.control.findMoment('safetyCar')) + 99_000)
  // `statesOf` drops duplicates, so a single value means that every part of the layer has that
  // state.
  expect(await statesOf('Marshalling sectors')).toEqual(['safetyCar'])
  expect(await statesOf('DRS zones')).toEqual(['drsDisabled'])

  await expectRaceAt(423_000)
  expect(await statesOf('Marshalling sectors')).toEqual(['clear'])
  expect(await statesOf('DRS zones')).toEqual(['drsEnabled'])
})

test('the map follows the selected drivers and its own switches', async () => {
  const [leader] = (await weekend.control.getTruth(423_000, 'race')).cars
  await timing.evaluate(
    (number = '') =>
      window.f1rv.f1DriverSelection.set({ selectionMode: 'filter', selectedDrivers: [number] }),
    leader?.number,
  )
  // Counts hidden markers too, so those of the other drivers must have left the page.
  await expect.poll(() => map.locator('[data-marker]').allTextContents()).toEqual([leader?.tla])

  await map.getByRole('button', { name: 'Map settings' }).click()
  await map.getByLabel('DRS zones').click()
  await expect.poll(() => statesOf('DRS zones')).toEqual([])
})

test('the circle keeps its picked driver and direction when it turns transparent', async () => {
  const [leader] = (await weekend.control.getTruth(423_000, 'race')).cars
  await circle.getByRole('button', { name: leader?.tla }).click()
  await circle.getByRole('button', { name: 'Run anticlockwise' }).click()
  await circle.getByRole('button', { name: 'Make transparent' }).click()

  // The change of transparency gives a new page, whose address holds `"transparent":true` in
  // encoded form; `circle` still points at the old one.
  const reopened = await app.waitForWindow(/transparent%22%3Atrue.*circle-of-doom/)
  await reopened.getByText(`Pit window of ${leader?.tla}: ±30 s`).waitFor()
  await reopened.getByRole('button', { name: 'Run clockwise' }).waitFor()
})

test('the map editor finds a circuit by its country, and draws the layers that are switched off too', async () => {
  const editor = await app.openWindow('/live-timing/map-editor')
  await editor.getByRole('combobox').fill('2023 United Kingdom GB')
  await editor.getByRole('option', { name: `${CIRCUIT.name} 2023` }).click()
  await editor.getByText('Speed trap').waitFor()
  expect(await editor.getByText('Overtake detection').count()).toBe(0)
})

async function expectRaceAt(sessionMs: number): Promise<void> {
  // Pausing first keeps the race from moving on after the seek. The replay's time is ahead of the
  // session's by `FEED_LEAD_MS`, hence the sum.
  await timing.evaluate((toTs) => {
    window.f1rv.ltEngine.command({ type: 'replay-pause', series: 'f1' })
    window.f1rv.ltEngine.command({ type: 'replay-seek', series: 'f1', toTs })
  }, FEED_LEAD_MS + sessionMs)
  const truth = await weekend.control.getTruth(sessionMs, 'race')
  await circle.getByText(`${truth.lap}/${truth.totalLaps}`).waitFor()
  const later = await weekend.control.getTruth(sessionMs + POSITIONS_LEAD_MS, 'race')
  await expect.poll(() => findMisplacedCars(truth, later)).toEqual([])
}

async function findMisplacedCars({ cars }: Truth, later: Truth): Promise<string[]> {
  const [onMap, onRing] = [await readMarkers(map), await readMarkers(circle)]
  // Corners and cars must agree on the ring's scale, so a car lies between the ticks of its corners.
  const cornerAngles = await circle
    .locator('[data-corner] line')
    .evaluateAll((ticks) =>
      ticks.map((tick) => ({
        x: Number(tick.getAttribute('x1')),
        y: Number(tick.getAttribute('y1')),
      })),
    )
    .then((ticks) => [0, ...ticks.map(angleOf), 360])
  // Half the angle of a mini sector, allowed at both ends of the range: with 24 of them it would
  // be 360 / 24 / 2 = 7.5°.
  const slack = 360 / MINI_SECTORS_PER_LAP / 2

  return cars.flatMap(({ number, tla, metres = 0, isRetired, inPit, speedKph }) => {
    const [place, dot] = [onMap[number], onRing[`dot-${number}`]]
    if (isRetired) return place || dot ? `${tla} is out, but drawn` : []
    // The truth doesn't tell whether a standing car has been reported as stopped.
    if (speedKph === 0) return []
    if (!place || !dot) return `${tla} is missing`
    if (inPit) return []
    const laterMetres = later.cars.find((car) => car.number === number)?.metres ?? metres
    // The map may show any position between the two truths, so the car is compared with points
    // along that stretch: from 100 m to 250.5 m, `range` is asked for ceil(150.5) + 1 = 152 steps.
    const way = range(Math.ceil(laterMetres - metres) + 1).map((step) => pointAt(metres + step))
    // The map draws in tenths of a metre with y pointing down, so a marker at (1250, -400) stands
    // for 125 m and 40 m.
    const offMetres = Math.min(
      ...way.map(({ x, y }) => Math.hypot(place.x / 10 - x, -place.y / 10 - y)),
    )
    if (offMetres > MAP_TOLERANCE_METRES) return `${tla} is ${offMetres} m off on the map`

    // The 0 in front of `cornerAngles` shifts it by one, so `slice(passed)` begins with the last
    // corner passed: after two corners, `from` is the second corner's angle and `to` the third's,
    // or 360 if there is no third. This needs the ticks in the order of `CIRCUIT.corners`.
    const passed = CIRCUIT.corners.filter((corner) => corner.metres < wrapToLap(metres)).length
    const [from = 0, to = 0] = cornerAngles.slice(passed)
    // Measured from `from - slack` and wrapped, so the top of the ring is no break: with 350° to
    // 360° and a slack of 7.5°, a dot at 2° gives 19.5, within the limit of 25, and one at 340°
    // gives 357.5, outside it.
    const isBetween = (angleOf(dot) - from + slack + 360) % 360 <= to - from + 2 * slack
    return isBetween ? [] : `${tla} is at ${angleOf(dot)}°, not between ${from}° and ${to}°`
  })
}

/** The centre of each visible marker, in the coordinates of the drawing below it. */
function readMarkers(page: Page): Promise<Record<string, { x: number; y: number }>> {
  return page.evaluate(() => {
    const toDrawing = document
      .querySelector<SVGSVGElement>('svg[role="img"]')
      ?.getScreenCTM()
      ?.inverse()
    const markers = [...document.querySelectorAll<HTMLElement>('[data-marker]')]
    return Object.fromEntries(
      markers
        .filter(({ style }) => style.visibility === 'visible')
        .map((marker) => {
          const box = marker.getBoundingClientRect()
          const { x, y } = new DOMPoint(
            box.x + box.width / 2,
            box.y + box.height / 2,
          ).matrixTransform(toDrawing)
          return [marker.dataset.marker, { x, y }]
        }),
    )
  })
}

/**
 * Degrees clockwise from the top, from 0 to below 360: (0, -1) gives 0, (1, 0) gives 90 and (-1,
 * 0) gives -90 + 360 = 270.
 */
function angleOf({ x, y }: { x: number; y: number }): number {
  return ((Math.atan2(x, -y) * 180) / Math.PI + 360) % 360
}

/**
 * Doesn't wait for the layer: when nothing of it is drawn, the list is empty.
 */
function statesOf(layer: string): Promise<(string | null)[]> {
  return map
    .locator(`[data-layer="${layer}"] [data-state]`)
    .evaluateAll((parts) => [...new Set(parts.map((part) => part.getAttribute('data-state')))])
}
