/*
 * Measures whole simulated sessions from end to end. A session is recorded as feed texts and read
 * back into telemetry, and a set of its laps is cut, compared and aligned with the circuit. The
 * plan that the recording was made from supplies the true crossing times, so each error is the
 * shown value minus the planned one. measureSession does this work and returns the figures, and
 * the test table then holds them to limits that depend on how rough the frames are.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fetchCircuitData } from '../../../shared/maker/circuitData.ts'
import {
  isAlignmentAccepted,
  searchCircuitAlignment,
} from '../../../shared/telemetry/alignmentSearch.ts'
import { circuitGeometry } from '../../../shared/telemetry/circuitCorners.ts'
import { buildCornerConsensus, loadedLapOf } from '../../../shared/telemetry/cornerConsensus.ts'
import { compareLaps } from '../../../shared/telemetry/lapComparison.ts'
import { cleanLapCandidates, fastestFirst, pickLapSet } from '../../../shared/telemetry/lapSets.ts'
import {
  type LapTrace,
  settleChartAxis,
  withPublishedLapTime,
} from '../../../shared/telemetry/lapTrace.ts'
import { valueBetween } from '../../../shared/telemetry/traceSamples.ts'
import { catchUpRecording, traceOf } from '../../../test/support/recordedTelemetry.ts'
import {
  createCalendar,
  FEED_LEAD_MS,
  type SessionKind,
} from '../../../weekend/session/calendar.ts'
import { CIRCUIT, MINI_SECTORS_PER_LAP } from '../../../weekend/session/circuit.ts'
import type { FeedOptions } from '../../../weekend/session/feed/feed.ts'
import { itemAt } from '../../../weekend/session/lists.ts'
import { DEFAULT_SEED, preparePlan } from '../../../weekend/session/plans.ts'
import { Recording } from '../../../weekend/timing/recording.ts'
import { startWeekend } from '../../../weekend/weekend.ts'

// Whole sessions, measured against what the simulated cars really did. docs/telemetry.md has the figures.

const TIMEOUT_MS = 120_000

/**
 * Car data held for over 2 s makes a lap unfit for the check of its apexes. The race case also
 * expects lap 33 to be such a lap, and lap 32 not.
 */
const isFrozen = ({ carDataHeldMs }: LapTrace) => carDataHeldMs > 2000

/**
 * Shared by all the cases: started once before them, since measureSession needs its API endpoint,
 * and stopped after the last.
 */
let weekend: Awaited<ReturnType<typeof startWeekend>>
beforeAll(async () => {
  weekend = await startWeekend()
})
afterAll(() => weekend.stop())

async function measureSession(kind: SessionKind, options: FeedOptions) {
  const apiBaseUrl = weekend.services.f1rvAPIEndpoint
  const { running } = createCalendar(kind, Date.UTC(2025, 6, 6, 13))
  const texts = await new Recording(running, DEFAULT_SEED, undefined, options).getTexts()
  const { telemetry, endTs } = await catchUpRecording(texts, apiBaseUrl)
  const circuit = circuitGeometry(
    await fetchCircuitData({ circuitKey: String(CIRCUIT.key), season: '2025' }, apiBaseUrl),
    2025,
  )
  // The plan is prepared with the seed that the recording got, so its events tell the truth about
  // the very laps in the telemetry.
  const { events } = await preparePlan(kind, DEFAULT_SEED)
  // Grouping keeps the order of the events, which trueTimes needs to find a lap's start and slice
  // from there.
  const passings = Map.groupBy(
    events.filter((event) => event.type === 'miniSector'),
    ({ driver }) => driver.number,
  )

  /** The feed times at which a lap really began and finished each of its mini-sectors. */
  function trueTimes({ driverNumber, bounds }: LapTrace): number[] {
    const own = passings.get(driverNumber) ?? []
    // A lap begins where the car ends the last mini-sector of the lap before. The latest such
    // passing up to the lap's counted start is taken, with 1 ms of slack, so a count that comes
    // late still finds its own crossing.
    const start = own.findLastIndex(
      ({ index, atMs }) =>
        index === MINI_SECTORS_PER_LAP - 1 && atMs + FEED_LEAD_MS <= bounds.startTs + 1,
    )
    // One entry more than there are mini-sectors: entry 0 is the start of the lap, entry n the end
    // of its nth mini-sector, and the last one the finish.
    return own.slice(start, start + MINI_SECTORS_PER_LAP + 1).map(({ atMs }) => atMs + FEED_LEAD_MS)
  }

  const trace = (driverNumber: string, lap: number) =>
    traceOf(telemetry.trace(driverNumber, lap, endTs))
  const clean = cleanLapCandidates(telemetry.laps(endTs).drivers)
  // A lap that loadedLapOf can't use becomes an empty list, which flatMap drops.
  const laps = pickLapSet(clean.sort(fastestFirst)).flatMap(
    ({ driverNumber, lap }) => loadedLapOf(trace(driverNumber, lap)) ?? [],
  )
  const traces = laps.map((lap) => lap.trace)

  const cutErrorsMs = traces.flatMap((lap) => [
    lap.startTs - itemAt(trueTimes(lap), 0),
    lap.startTs + lap.lapTimeMs - itemAt(trueTimes(lap), -1),
  ])
  // Compares neighbours in the set: slice(1) shifts the index by one, so three laps give the pairs
  // 0 with 1 and 1 with 2.
  const deltaErrorsMs = traces.slice(1).flatMap((second, index) => {
    const first = itemAt(traces, index)
    const elapsed = (lap: LapTrace, end: number) =>
      itemAt(trueTimes(lap), end) - itemAt(trueTimes(lap), 0)
    // Both laps get their true duration as the published time, so an error in the cut lap time
    // isn't counted again here.
    const published = (lap: LapTrace) => withPublishedLapTime(lap, elapsed(lap, -1))
    const { reference, comparison } = settleChartAxis(published(first), published(second))
    const { cumulativeTimeDelta } = compareLaps(reference, comparison)
    // The finish is left out. Each other mini-sector end becomes a place on the delta's axis: with
    // 1001 values, half a lap falls on bin 500. The fraction of the bin interpolates between two
    // values.
    return CIRCUIT.miniSectorEnds.slice(0, -1).map((metres, end) => {
      const bin = (metres / CIRCUIT.lengthMetres) * (cumulativeTimeDelta.length - 1)
      const shownMs = 1000 * valueBetween(cumulativeTimeDelta, Math.floor(bin), bin % 1)
      // Entry 0 of the true times is the start, hence end + 1 for the end of this mini-sector.
      return shownMs - (elapsed(second, end + 1) - elapsed(first, end + 1))
    })
  })
  const alignment = searchCircuitAlignment(
    laps.map(({ apexes }) => apexes),
    circuit.markers,
    circuit.lapMetres ?? 0,
  )
  // The offset is a share of the lap and wraps round, so 0.99 is as near as 0.01. Without an
  // alignment, 0.5 stands for the farthest possible miss, half a lap, which fails the limit of 40
  // m.
  const offset = alignment?.offset ?? 0.5
  const worst = (errors: number[]) => Math.max(...errors.map(Math.abs))
  const figures = {
    cutMs: worst(cutErrorsMs),
    deltaMs: worst(deltaErrorsMs),
    offsetMetres: Math.min(offset, 1 - offset) * CIRCUIT.lengthMetres,
  }
  console.info(kind, options, figures)
  return { figures, alignment, laps, circuit, trace }
}

// The last two columns are the largest errors allowed, in ms, for the cuts at the line and for the
// time delta.
test.each<[SessionKind, string, FeedOptions, cutMs: number, deltaMs: number]>([
  ['race', 'exact frames', { exactFrames: true }, 10, 30],
  ['qualifying', 'exact frames', { exactFrames: true }, 10, 30],
  ['qualifying', 'rough frames', {}, 80, 100],
  ['race', 'rough frames and late lap counts', { lateLapCounts: true }, 80, 100],
])(
  'a %s with %s is cut at the line, compared truly and aligned',
  async (kind, _name, options, cutMs, deltaMs) => {
    const { figures, alignment, laps, circuit, trace } = await measureSession(kind, options)
    expect(figures.cutMs).toBeLessThanOrEqual(cutMs)
    expect(figures.deltaMs).toBeLessThanOrEqual(deltaMs)
    expect(figures.offsetMetres).toBeLessThanOrEqual(40)
    expect(alignment && isAlignmentAccepted(alignment)).toBe(true)

    const latestCountMs = Math.max(
      ...laps.map((lap) => lap.trace.bounds.startTs - lap.trace.startTs),
    )
    // Checked both ways: counts must trail the cut by over a second with the option, and must not
    // without it. Otherwise the late case could pass without testing anything.
    expect(latestCountMs > 1000).toBe(!!options.lateLapCounts)
    const consensus = buildCornerConsensus(laps, { ...circuit, alignment })
    const unbraked = consensus.filter(({ effort }) => effort !== 'braked')
    // Number and names in one list, so a failure shows both: 13 corners, of which two aren't
    // braked for.
    expect([consensus.length, ...unbraked.map(({ marker }) => marker.label)]).toEqual([
      13,
      '5',
      '11',
    ])
    if (!options.exactFrames) return

    // T3 is hardly more than a lift, and T5 and T11 are no dips in the speed at all.
    const nearestTurn = (apex: number) =>
      circuit.markers.toSorted(
        (a, b) => Math.abs(a.fraction - apex) - Math.abs(b.fraction - apex),
      )[0]?.number
    for (const { apexes } of laps.filter((lap) => !isFrozen(lap.trace))) {
      // T3 is filtered out, so a lap passes whether or not an apex was found there.
      expect(apexes.map(nearestTurn).filter((turn) => turn !== 3)).toEqual([
        1, 2, 4, 6, 7, 8, 9, 10, 12, 13,
      ])
    }
    if (kind === 'race') {
      const driverNumber = itemAt(laps, 0).trace.driverNumber
      expect([32, 33].map((lap) => isFrozen(trace(driverNumber, lap)))).toEqual([false, true])
      expect(trace(driverNumber, 1)).toMatchObject({
        bounds: { fromStandstill: true },
        distanceSource: 'track',
      })
      // The standing start lies behind the line, so the lap begins at a negative distance along
      // the track.
      expect(trace(driverNumber, 1).trackStartMetres).toBeLessThan(0)
    }
  },
  TIMEOUT_MS,
)
