/*
 * Sorts live timing patches by topic and builds up two things per driver: samples in the store,
 * and laps in a LapIndex. Car data adds samples and can mark a standing start, positions then fill
 * in the distances of those samples, and timing lines record crossings and pit moments. Car data
 * and positions are timed by their frames' own dates through a FrameClock, timing lines by their
 * patch. What was last seen of each car is kept between patches, because events are recognised as
 * changes against it.
 */
import type { LiveTimingPatch } from '../../../shared/liveTiming/patches.ts'
import type { CarData, Position, TimingLine } from '../../../shared/liveTiming/state.ts'
import { CarDataChannel } from '../../../shared/liveTiming/timingCodes.ts'
import { last } from '../../../shared/telemetry/series.ts'
import { integrateDistance } from '../../../shared/telemetry/traceSamples.ts'
import { LapIndex } from './lapIndex.ts'
import { PositionTrack } from './positionTrack.ts'
import { DriverTelemetry } from './telemetryStore.ts'
import { changedLines } from './timingLines.ts'
import type { TrackPolyline } from './trackCursor.ts'

/**
 * So many samples in a row at speed 0 count as a car standing at its start.
 */
const STANDSTILL_SAMPLES = 4
/** A first lap must cover this share of the circuit, or the standstill before it wasn't its start. */
const MIN_FIRST_LAP_SHARE = 0.7

/**
 * What is remembered of a car between patches. An undefined flag or lap count means that nothing
 * has been reported yet, which is different from false or 0 when a snapshot comes in.
 */
interface Car {
  readonly laps: LapIndex
  readonly positions: PositionTrack
  standstillSamples: number
  lastLapSeen?: number
  inPit?: boolean
  pitOut?: boolean
}

/** Turns the patches of car data, positions and timing into each driver's samples and laps. */
export class TelemetryIngest {
  readonly store = new Map<string, DriverTelemetry>()
  readonly #cars = new Map<string, Car>()
  /**
   * Each topic has its own clock, so the first batch of one doesn't decide the offset of the
   * other.
   */
  readonly #carDataClock = new FrameClock()
  readonly #positionClock = new FrameClock()
  #track: TrackPolyline | undefined

  constructor(track?: TrackPolyline) {
    this.#track = track
  }

  setTrack(track: TrackPolyline | undefined): void {
    this.#track = track
    // A cursor is bound to the line it was made for and is reused while it exists, so each car
    // must drop its own before the next position.
    for (const { positions } of this.#cars.values()) positions.forgetCursor()
  }

  lapsOf(driverNumber: string): LapIndex | undefined {
    return this.#cars.get(driverNumber)?.laps
  }

  /** Skips whatever is malformed, item by item. */
  ingestPatch({ topic, data, ts, originalTs, generated }: LiveTimingPatch): void {
    // Feeds shift the `ts` of car data and positions for display; samples keep the source's time.
    const sampleTs = Number.isFinite(originalTs) ? originalTs : ts
    if (topic === 'CarData') this.#ingestCarData(data as CarData | undefined, sampleTs)
    else if (topic === 'Position') this.#ingestPosition(data as Position | undefined, sampleTs)
    else if (topic === 'TimingData') {
      for (const [driverNumber, line] of changedLines(data)) {
        // A generated patch is a snapshot and must not be read as a change, or it would record
        // crossings and pit moments at the wrong time.
        if (generated) this.#ingestBaseline(this.#car(driverNumber), line)
        else this.#ingestTimingLine(driverNumber, line, ts)
      }
    }
  }

  #ingestCarData(data: CarData | undefined, patchTs: number): void {
    const frames = listOf(data?.Entries)
    const times = this.#carDataClock.feedTimes(
      frames.map((frame) => frame?.Utc),
      patchTs,
    )
    for (const [index, ts] of times.entries()) {
      const cars = frames[index]?.Cars ?? {}
      for (const driverNumber of Object.keys(cars)) {
        const channels = cars[driverNumber]?.Channels
        // A sample that the store refuses is left out of the standstill count too, so a repeated
        // frame can't make up the four.
        if (!channels || !this.#samples(driverNumber).append(ts, channels)) continue

        const car = this.#car(driverNumber)
        // A sample without a speed also ends the run, since undefined isn't 0.
        car.standstillSamples = channels[CarDataChannel.Speed] === 0 ? car.standstillSamples + 1 : 0
        // Called again at each further sample at rest. With samples at 1, 2, 3, 4 and 5 s, it gets
        // 4 s and then 5 s.
        if (car.standstillSamples >= STANDSTILL_SAMPLES) car.laps.seedFirstLap(ts)
      }
    }
  }

  #ingestPosition(data: Position | undefined, patchTs: number): void {
    const frames = listOf(data?.Position)
    const times = this.#positionClock.feedTimes(
      frames.map((frame) => frame?.Timestamp),
      patchTs,
    )
    for (const [index, ts] of times.entries()) {
      const entries = frames[index]?.Entries ?? {}
      for (const driverNumber of Object.keys(entries)) {
        const { X, Y } = entries[driverNumber] ?? {}
        // A car that hasn't run yet is reported at (0, 0).
        if (typeof X !== 'number' || typeof Y !== 'number' || (X === 0 && Y === 0)) continue
        // Looks the samples up without creating them: a car with positions alone gets no entry in
        // the store.
        this.#car(driverNumber).positions.add(ts, X, Y, this.#track, this.store.get(driverNumber))
      }
    }
  }

  /** A snapshot tells how things stand, not when they came about, so it records no moments. */
  #ingestBaseline(car: Car, { InPit, PitOut, NumberOfLaps }: TimingLine): void {
    // A snapshot fills in the flags only while neither is known, so it can't overwrite what live
    // lines have said.
    if (car.inPit === undefined && car.pitOut === undefined) {
      if (typeof InPit === 'boolean') car.inPit = InPit
      if (typeof PitOut === 'boolean') car.pitOut = PitOut
    }
    // A count of 0 leaves the first lap still to come. From 1 on, the driver was met mid-session,
    // and the count is kept so that a live line repeating it isn't taken for a crossing.
    if (typeof NumberOfLaps === 'number' && NumberOfLaps >= 1 && car.lastLapSeen === undefined) {
      car.lastLapSeen = NumberOfLaps
      car.laps.markJoinedMidSession()
    }
  }

  #ingestTimingLine(
    driverNumber: string,
    { InPit, PitOut, NumberOfLaps }: TimingLine,
    ts: number,
  ): void {
    const car = this.#car(driverNumber)
    // Both comparisons need the old flags, so they come before the updates below. An unknown InPit
    // counts as out of the pits, while an exit needs a PitOut that was seen as true.
    if (InPit === true && !car.inPit) car.laps.recordPitIn(ts)
    if (PitOut === false && car.pitOut) car.laps.recordPitOut(ts)
    if (typeof InPit === 'boolean') car.inPit = InPit
    if (typeof PitOut === 'boolean') car.pitOut = PitOut

    if (typeof NumberOfLaps !== 'number' || NumberOfLaps === car.lastLapSeen) return
    car.lastLapSeen = NumberOfLaps
    // The first lap's start is judged before the crossing is recorded, while it can still be
    // forgotten.
    if (NumberOfLaps === 1 && !this.#isFirstLapPlausible(driverNumber, ts))
      car.laps.forgetFirstLapStart()
    car.laps.recordCrossing(NumberOfLaps, ts)
  }

  #isFirstLapPlausible(driverNumber: string, endTs: number): boolean {
    const startTs = this.#car(driverNumber).laps.firstLapStart
    // With no start to doubt or no circuit to measure against, the lap is accepted.
    if (startTs === undefined || !this.#track) return true
    const samples = this.store.get(driverNumber)?.window(startTs, endTs, ['speed'])
    if (!samples?.values.speed) return false
    // Integrates the speed from the supposed start to the crossing. On a circuit of 5000 m, the
    // car must have driven at least 3500 m.
    return (
      last(integrateDistance(samples.ts, samples.values.speed)) >=
      MIN_FIRST_LAP_SHARE * this.#track.lapMetres
    )
  }

  #samples(driverNumber: string): DriverTelemetry {
    let samples = this.store.get(driverNumber)
    if (!samples) {
      samples = new DriverTelemetry()
      this.store.set(driverNumber, samples)
    }
    return samples
  }

  #car(driverNumber: string): Car {
    let car = this.#cars.get(driverNumber)
    if (!car) {
      car = { laps: new LapIndex(), positions: new PositionTrack(), standstillSamples: 0 }
      this.#cars.set(driverNumber, car)
    }
    return car
  }
}

/** Frames carry the time at the track. The first batch fixes how that relates to feed time. */
class FrameClock {
  /**
   * Wall time minus feed time. Once set it stays, so frames keep their true spacing however
   * unevenly later patches arrive.
   */
  #epoch: number | undefined

  /** A frame without a readable date gets the time of its patch. */
  feedTimes(dates: readonly (string | undefined)[], patchTs: number): number[] {
    const wallTimes = dates.map((date) => Date.parse(date ?? ''))
    const newest = wallTimes.findLast(Number.isFinite)
    // The last readable frame is taken to be as old as its patch. With frames at 12:00:00.0 and
    // 12:00:00.5 in a patch at 1000, they get 500 and 1000; a frame at 12:00:01.5 then gets 2000,
    // whenever its patch comes.
    if (newest !== undefined) this.#epoch ??= newest - patchTs
    // The 0 is never subtracted from a date: without an epoch, no date has been readable, and each
    // frame gets the patch's time.
    const epoch = this.#epoch ?? 0
    return wallTimes.map((wallTs) => (Number.isNaN(wallTs) ? patchTs : wallTs - epoch))
  }
}

/**
 * Anything but an array counts as empty. Items may still be missing, so callers reach into them
 * with optional chaining.
 */
function listOf<Item>(list: readonly Item[] | undefined): readonly (Item | undefined)[] {
  return Array.isArray(list) ? list : []
}
