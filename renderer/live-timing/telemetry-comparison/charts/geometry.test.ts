/*
 * Pins down the pure calculations behind the charts: axis domains and labels, path strings,
 * downsampling, brake bands and the placing of corner labels. Nothing is rendered; each test
 * compares returned values with numbers that can be checked by hand.
 */
import { expect, test } from 'vitest'
import type { Units } from '../../../../shared/config/enumerations.ts'
import type { PanelSignal } from '../panels.ts'
import { findBrakeBands } from './BrakeBandsChart.tsx'
import {
  buildAxisTicks,
  distanceTicks,
  drawnYDomain,
  padDomain,
  panelYDomain,
  placeValueLabels,
  timeDeltaBound,
} from './geometry.ts'
import { layOutMarkerLabels } from './markerLabels.ts'
import { downsampleLttb, linePath, stepPath } from './paths.ts'

/**
 * Four metres make one pixel across, and one unit makes two pixels upwards from y = 20. So
 * distance 200 lies at x = 25, and value 5 at y = 10.
 */
const SCALE = { xDomain: [100, 300], yDomain: [0, 10], width: 50, height: 20 } as const

// Low panels must drop labels rather than let them collide: 30 px leaves throttle just its two
// ends.
test.each<[signal: PanelSignal, units: Units, height: number, labels: number[]]>([
  ['speed', 'metric', 92, [360, 180, 0]],
  ['speed', 'british', 184, [240, 180, 120, 60, 0]],
  ['rpm', 'metric', 92, [14_000, 9000, 4000]],
  ['gear', 'metric', 92, [8, 4, 0]],
  ['throttle', 'metric', 30, [100, 0]],
])('the %s panel in %s units, %i px high, is labelled %j', (signal, units, height, labels) => {
  const domain = panelYDomain(signal, units)
  // The padding of 0.8 is half the 1.6 px stroke that the signal chart uses.
  const scale = { ...SCALE, height, yDomain: padDomain(domain, height, 0.8) }
  expect(placeValueLabels(buildAxisTicks(signal, domain), scale).map(({ value }) => value)).toEqual(
    labels,
  )
})

test('the axes make room for what the laps hold', () => {
  // The 2500 pulls the lower end down to 2000, and the NaN must not spoil the range.
  expect(drawnYDomain('rpm', [4000, 14_000], [Float64Array.of(9000, NaN, 2500)])).toEqual([
    2000, 14_000,
  ])
  // The axis length itself is the last tick, and 5500 gives way to it.
  expect(distanceTicks(5800, 1080).slice(-3)).toEqual([4500, 5000, 5800])
  // In turn: a first bound rounded up, a bound that doesn't shrink for smaller data, and a usable
  // one when the data is NaN.
  expect([
    timeDeltaBound(undefined, 1.2),
    timeDeltaBound(1.5, 0.4),
    timeDeltaBound(undefined, NaN),
  ]).toEqual([1.5, 1.5, 0.5])
})

test('paths join up over a missing value, and steps run level first', () => {
  expect(linePath([100, 200, 300], [0, NaN, 5], SCALE)).toBe('M0.00,20.00L50.00,10.00')
  expect(stepPath([100, 300], [0, 5], SCALE)).toBe('M0.00,20.00L50.00,20.00L50.00,10.00')
})

test('downsampling keeps the ends and the peaks', () => {
  // Four points are just enough for both ends and the two peaks, 9 at index 2 and -7 at index 7.
  const ys = [0, 0, 9, 0, 0, 0, 0, -7, 0, 0]
  expect(downsampleLttb([...ys.keys()], ys, 4)).toEqual([0, 2, 7, 9])
})

test('a brake that is still on at the end closes its band there', () => {
  // Here 50 counts as braking and 49 doesn't. The first band ends at the sample where the brake is
  // released, the second at the last distance.
  const bands = findBrakeBands(
    Float64Array.of(10, 20, 30, 40, 50),
    Float64Array.of(0, 50, 49, 100, 100),
  )
  expect(bands).toEqual([
    { startX: 20, endX: 30 },
    { startX: 40, endX: 50 },
  ])
})

// Each expected string is text, row and rounded x. Labels sharing a row end up 25 px apart with
// their letter and 19 without, so the third moves from 122 to 125, or from 116 to 119 once the
// letters go. At 102 even that isn't enough and it is dropped.
test.each<[name: string, xs: number[], placed: string[]]>([
  ['take the two rows', [100, 110], ['T10 0 100', 'T11 1 110']],
  ['are nudged', [100, 110, 122], ['T10 0 100', 'T11 1 110', 'T12 0 125']],
  ['lose their letter', [100, 110, 116], ['10 0 100', '11 1 110', '12 0 119']],
  ['are left out last', [100, 101, 102], ['T10 0 100', 'T11 1 101']],
])('crowded corner labels %s', (_name, xs, placed) => {
  const labels = xs.map((x, index) => ({ key: String(index), text: `T${10 + index}`, x }))
  expect(
    layOutMarkerLabels(labels, 500).map(({ text, row, x }) => `${text} ${row} ${Math.round(x)}`),
  ).toEqual(placed)
})
