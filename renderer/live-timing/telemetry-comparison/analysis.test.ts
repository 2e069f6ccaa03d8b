/*
 * Checks the lap analysis from end to end on synthetic laps, together with the corner summary,
 * header notes and readout that are built on it. Each test sketches two laps by their apexes, apex
 * speed or length, compares them and runs the analysis with HAM as the reference and NOR as the
 * comparison. Expectations are mostly on what a user would read, such as turn names, rounded
 * figures and note texts, so a change in rounding or wording can fail them too.
 */
import { describe, expect, test } from 'vitest'
import type { Units } from '../../../shared/config/enumerations.ts'
import { compareLaps } from '../../../shared/telemetry/lapComparison.ts'
import type { LapSketch } from '../../../test/support/sketchedLaps.ts'
import {
  SKETCH_GEOMETRY,
  SKETCH_LAP_METRES,
  sketchLap,
} from '../../../test/support/sketchedLaps.ts'
import type { ComparisonAnalysis } from './analysis.ts'
import { analyseComparison } from './analysis.ts'
import { buildReadout } from './charts/readout.ts'
import { summariseCornerBands } from './corners/cornerRows.ts'
import { NO_DATA } from './format.ts'
import type { ComparisonSide } from './lapVocabulary.ts'
import { buildHeaderNotes } from './notes/noteTexts.ts'
import { telemetryComparisonPanels } from './panels.ts'

const CIRCUIT = { ...SKETCH_GEOMETRY, consensus: [] }
const HAM = { driverNumber: '44', label: 'HAM', color: '#e80020', lap: 7 }
const NOR = { driverNumber: '4', label: 'NOR', color: '#ff8000', lap: 9 }

/**
 * The first sketch is the reference, so a positive delta means that NOR loses time. The side
 * argument changes NOR's details alone, which is how the tests mark an in lap or an out lap.
 */
function analyse(reference: LapSketch, comparison: LapSketch, side: Partial<ComparisonSide> = {}) {
  const laps = compareLaps(sketchLap(reference), sketchLap(comparison))
  return analyseComparison(laps, { reference: HAM, comparison: { ...NOR, ...side } }, CIRCUIT)
}

/**
 * The readout takes its position as a fraction of the lap, so the metres are divided by the
 * sketched lap's length.
 */
function readoutAt(analysis: ComparisonAnalysis, metres: number, units: Units = 'metric') {
  return buildReadout(analysis, metres / SKETCH_LAP_METRES, telemetryComparisonPanels, units)
}

describe('the corners', () => {
  test('get the nearest free turn, and the slower lap loses its time in them', () => {
    // Four corners, of which the second ends up without a turn name. The later ones must still get
    // '3' and '4', not names shifted by one.
    const apexes = [640, 1700, 2150, 3300]
    const { rows } = analyse({ apexes }, { apexes, apexKph: 80 })
    expect(rows.map(({ label }) => label)).toEqual(['1', undefined, '3', '4'])
    for (const { referenceApexSpeed = 0, comparisonApexSpeed = 0, timeDelta } of rows) {
      // A precision of -1 allows a difference of less than 5, so anything between -20 and -10
      // passes. The defaults of 0 make a missing apex speed fail here, whether one or both are
      // absent.
      expect(comparisonApexSpeed - referenceApexSpeed).toBeCloseTo(-15, -1)
      expect(timeDelta).toBeGreaterThan(0.3)
    }
  })

  test('that a running lap has not finished have no deltas, and stay out of the summary', () => {
    // NOR stops at 2160 m while HAM's lap is complete. Corners come from the reference, so all
    // five rows remain and only their deltas can be missing.
    const analysis = analyse({}, { upToMetres: 2160 })
    expect(analysis.rows.map(({ timeDelta }) => timeDelta !== undefined)).toEqual([
      true,
      true,
      false,
      false,
      false,
    ])
    // The array must match in length too, so this also proves that the three unfinished corners
    // add no band of their own.
    expect(summariseCornerBands(analysis.rows)).toMatchObject([
      { band: { key: 'slow' }, corners: 2 },
    ])
    // The 2160 m show up rounded to 2.2 km.
    expect(buildHeaderNotes(analysis, 'metric')).toEqual([
      "Past 2.2 km, only HAM has data. NOR hasn't got there yet.",
    ])
  })

  test('round the line count both of their pieces, for the time and for the pit lane', () => {
    // The second apex lies so close to the end of the lap that the corner runs across the line and
    // finishes in the first bins of the lap.
    const apexes = [1450, 4790]
    const inLap = { pit: 'in', pitInElapsedMs: 55_000 } as const
    const analysis = analyse({ apexes }, { apexes, apexKph: 80 }, inLap)
    const [normal, wrapping] = analysis.rows
    // An exit bin before the entry bin is the sign of a wrapped corner. Without this check the
    // test could pass on two ordinary corners.
    expect(wrapping?.corner.exitIndex).toBeLessThan(wrapping?.corner.entryIndex ?? 0)
    // Both corners are driven alike, so their time losses should agree to within 0.05. Leaving out
    // the piece before or after the line would upset that.
    expect(wrapping?.timeDelta).toBeCloseTo(normal?.timeDelta ?? 0, 1)
    // The pit entry comes late in the lap, so it touches the wrapping corner and not the one at
    // 1450 m.
    expect([normal?.pitLane, wrapping?.pitLane]).toEqual([false, true])
    expect(buildHeaderNotes(analysis, 'metric')).toEqual([
      'NOR lap 9 is an in lap. The slow run at the end is the pit entry, not a drop-off.',
    ])
  })
})

describe('the readout', () => {
  test('names the turn, and gives each side its own figures in the chosen units', () => {
    const analysis = analyse({ apexKph: 95 }, { apexKph: 80 })
    // The rows are split off so that the heading fields can be matched by themselves.
    const { rows, ...header } = readoutAt(analysis, 1400, 'imperial')
    expect(header).toMatchObject({
      headingUnit: ' ft',
      subheading: 'Turn 2',
      subheadingDetail: 'braked',
    })
    // Speeds of 84 and 77 give a delta of -7, which is bad for the comparison. Rows are matched by
    // position, so the empty object only holds the fourth one's place. In the last row the signs
    // oppose each other: the reference is ahead and marked good.
    expect(rows).toMatchObject([
      {
        texts: { reference: '84', comparison: '77' },
        unit: ' mph',
        delta: { value: '-7', good: false },
      },
      { texts: { reference: NO_DATA, comparison: NO_DATA }, delta: undefined },
      { texts: { reference: 'on', comparison: 'on' } },
      {},
      { texts: { reference: '4', comparison: '3' } },
      {
        texts: {
          reference: expect.stringMatching(/^-0\.\d\d$/),
          comparison: expect.stringMatching(/^\+/),
        },
        good: { reference: true, comparison: false },
      },
    ])
  })

  test('says what the laps have not reached', () => {
    const analysis = analyse({ upToMetres: 3000 }, { upToMetres: 1000 })
    // At 2700 m HAM, with 3000 m driven, still has a speed, while NOR stopped at 1000 m. Past both
    // ends, at 3100 m, the rows give way to a note.
    expect(readoutAt(analysis, 2700).rows[0]?.texts).toEqual({
      reference: '290',
      comparison: NO_DATA,
    })
    expect(readoutAt(analysis, 3100)).toMatchObject({
      note: "The lap hasn't reached here yet",
      rows: [],
    })
  })

  test("keeps the pit lane's mark on the time for the rest of an out lap", () => {
    // NOR's out lap starts with a slow corner at 20 m, which stands in for the drive through the
    // pit lane.
    const analysis = analyse({}, { apexes: [20], apexKph: 60 }, { pit: 'out' })
    const marks = [10, 2000].map((metres) => readoutAt(analysis, metres))
    // The position leaves the pit lane by 2000 m, but the last row keeps its mark, because a
    // running time gap still contains what was lost there.
    expect(marks.map(({ inPitLane, rows }) => [inPitLane, rows.at(-1)?.pitLane])).toEqual([
      [true, true],
      [false, true],
    ])
  })
})
