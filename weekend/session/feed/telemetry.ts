import { deflateRawSync } from 'node:zlib'
import { FEED_LEAD_MS, MINUTE_MS } from '../calendar.ts'
import {
  accelerationAt,
  CIRCUIT,
  KPH_PER_METRE_PER_SECOND,
  pointAt,
  wrapToLap,
} from '../circuit.ts'
import { countUpTo, itemAt } from '../lists.ts'
import { type DrsState, FRAME_MS, type Plan, type Trace } from '../plan.ts'
import { Random } from '../random.ts'
import { exactGrid, type FrameBatch, roughGrid } from './frameGrid.ts'
import { type CompressedTopic, type Dating, type FeedMessage, utcText } from './messages.ts'

const POSITION_JITTER_MS = 50
/** By now the cars of a race have driven to the grid, though the simulation leaves that out. */
const ON_GRID_MS = -10 * MINUTE_MS
const NOT_RUN_YET = '{"Status":"OnTrack","X":0,"Y":0,"Z":0}'
/** A standing car's pedals give no reading for one such spell in three. */
const NO_READING_SPELL_MS = 20_000

/** The speed in km/h at which each gear reaches the rev limit. */
const GEAR_LIMITS = [95, 130, 165, 200, 235, 270, 305, 365]
const RPM = { idle: 4200, limit: 12_000 }
const PEDAL_NO_DATA = 104
const PIT_LANE_OFFSET_METRES = 22

/** Reads right both as the DRS bits of the seasons up to 2025 and as the later active-aero bits. */
const DRS_CHANNEL: Readonly<Record<DrsState, number>> = {
  closed: 0,
  disabled: 1,
  eligible: 8 | 16,
  open: 2 | 4 | 8 | 16 | 32,
}

/** Makes the messages of car data and positions on request; they are far too many to keep. */
export class Telemetry {
  readonly #plan: Plan
  readonly #isExact: boolean
  readonly #grids: Readonly<Record<CompressedTopic, readonly FrameBatch[]>>
  readonly #freezes: readonly { readonly fromMs: number; readonly toMs: number }[]
  readonly #firstRunsMs: ReadonlyMap<Trace, number>

  constructor(plan: Plan, isExact = false) {
    this.#plan = plan
    this.#isExact = isExact
    const gridOf = (seed: number, jitterMs: number) =>
      isExact ? exactGrid(plan.endMs) : roughGrid(plan.endMs, new Random(seed), jitterMs)
    this.#grids = { 'CarData.z': gridOf(1, 0), 'Position.z': gridOf(2, POSITION_JITTER_MS) }
    this.#freezes = plan.events
      .filter((event) => event.type === 'carDataFreezes')
      .map(({ atMs, forMs }) => ({ fromMs: atMs, toMs: atMs + forMs }))
    this.#firstRunsMs = new Map(
      Array.from(plan.traces.values(), (trace) => [trace, findFirstRunMs(plan, trace)]),
    )
  }

  /** The messages after `fromMs`, up to and with `toMs`. */
  *between(topic: CompressedTopic, fromMs: number, toMs: number, wallTsAt: Dating) {
    const grid = this.#grids[topic]
    for (const batch of grid.slice(countUpTo(grid, fromMs), countUpTo(grid, toMs))) {
      yield this.#message(topic, batch, wallTsAt)
    }
  }

  latest(topic: CompressedTopic, atMs: number, wallTsAt: Dating): FeedMessage | undefined {
    const grid = this.#grids[topic]
    const batch = grid[countUpTo(grid, atMs) - 1]
    return batch && this.#message(topic, batch, wallTsAt)
  }

  // The JSON is written by hand: a race has about a million readings.
  #message(topic: CompressedTopic, batch: FrameBatch, wallTsAt: Dating): FeedMessage {
    const frames = batch.frames.map(({ atMs, stampMs }) => {
      const utc = utcText(wallTsAt(stampMs))
      return topic === 'Position.z'
        ? `{"Timestamp":"${utc}","Entries":${this.#positionsAt(atMs)}}`
        : `{"Utc":"${utc}","Cars":${this.#channelsAt(atMs)}}`
    })
    const json = `{"${topic === 'Position.z' ? 'Position' : 'Entries'}":[${frames.join(',')}]}`
    return { atMs: batch.atMs, topic, data: deflateRawSync(json, { level: 3 }).toString('base64') }
  }

  #positionsAt(atMs: number): string {
    return this.#byCar((trace) => {
      const hasRun = this.#isExact || atMs >= (this.#firstRunsMs.get(trace) ?? 0)
      return hasRun ? position(trace, atMs) : NOT_RUN_YET
    })
  }

  #channelsAt(atMs: number): string {
    const freeze = this.#freezes.find(({ fromMs, toMs }) => atMs > fromMs && atMs <= toMs)
    if (freeze) return this.#byCar((trace) => channels(trace, freeze.fromMs, true))
    const isSpell = !this.#isExact && Math.floor(atMs / NO_READING_SPELL_MS) % 3 === 0
    return this.#byCar((trace) =>
      channels(trace, atMs, isSpell && between(trace.speeds, atMs) === 0),
    )
  }

  #byCar(jsonOf: (trace: Trace) => string): string {
    const cars = Array.from(
      this.#plan.traces,
      ([{ number }, trace]) => `"${number}":${jsonOf(trace)}`,
    )
    return `{${cars.join(',')}}`
  }
}

/** The last frame at or before a session time. */
export function frameAt(sessionMs: number): number {
  return Math.floor((sessionMs + FEED_LEAD_MS) / FRAME_MS)
}

function findFirstRunMs({ kind }: Plan, { speeds }: Trace): number {
  if (kind === 'race') return ON_GRID_MS
  const frame = speeds.findIndex((speed) => speed > 0)
  return frame < 0 ? Infinity : frame * FRAME_MS - FEED_LEAD_MS
}

/** Interpolates between the simulation's frames. */
function between(values: readonly number[], atMs: number): number {
  const frame = Math.min(frameAt(atMs), values.length - 1)
  const from = itemAt(values, frame)
  const share = (atMs + FEED_LEAD_MS) / FRAME_MS - frame
  return from + ((values[frame + 1] ?? from) - from) * share
}

function channels(trace: Trace, atMs: number, hasNoPedals: boolean): string {
  const frame = Math.min(frameAt(atMs), trace.speeds.length - 1)
  const speed = between(trace.speeds, atMs)
  const speedBefore = itemAt(trace.speeds, frame)
  const acceleration = (((trace.speeds[frame + 1] ?? speedBefore) - speedBefore) * 1000) / FRAME_MS
  const kph = Math.round(speed * KPH_PER_METRE_PER_SECOND)
  const gear = gearAt(kph)
  // An engine never holds its speed exactly; readings that stay the same would count as frozen.
  const flutter = ((atMs + FEED_LEAD_MS) * 37) % 61
  const revs = Math.round((RPM.limit * kph) / itemAt(GEAR_LIMITS, Math.max(gear - 1, 0)))
  const rpm = Math.max(RPM.idle, revs) - flutter

  // Holding a speed takes the share of the engine that the air takes; full throttle takes it all.
  const fullPush = accelerationAt(0)
  const drag = fullPush - accelerationAt(speed)
  const push = Math.round((115 * (acceleration + drag)) / fullPush)
  const throttle = hasNoPedals ? PEDAL_NO_DATA : Math.min(100, Math.max(0, push))
  const brake = hasNoPedals ? PEDAL_NO_DATA : 100 * Number(acceleration < -drag - 2)
  const drs = DRS_CHANNEL[itemAt(trace.drs, frame)]
  return `{"Channels":{"0":${rpm},"2":${kph},"3":${gear},"4":${throttle},"5":${brake},"45":${drs}}}`
}

export function gearAt(kph: number): number {
  return kph === 0 ? 0 : GEAR_LIMITS.findIndex((limit) => kph <= limit) + 1
}

/** In decimetres. */
function position(trace: Trace, atMs: number): string {
  const metres = between(trace.metres, atMs)
  const { x, y } = pointAt(metres)
  // The main straight runs along x, so the pit lane lies beside it in y.
  const aside = trace.inPitLane[frameAt(atMs)] ? pitLaneOffset(metres) : 0
  const height = 120 + 6 * Math.sin((2 * Math.PI * metres) / CIRCUIT.lengthMetres)
  return `{"Status":"OnTrack","X":${Math.round(x * 10)},"Y":${Math.round((y + aside) * 10)},"Z":${Math.round(height * 10)}}`
}

function pitLaneOffset(metres: number): number {
  const { entry, exit } = CIRCUIT.pitLane
  const fromEitherEnd = Math.min(wrapToLap(metres - entry), wrapToLap(exit - metres))
  return Math.min(PIT_LANE_OFFSET_METRES, fromEitherEnd / 3)
}
