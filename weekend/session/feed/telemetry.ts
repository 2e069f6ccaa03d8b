import { deflateRawSync } from 'node:zlib'
import { FEED_LEAD_MS } from '../calendar.ts'
import {
  accelerationAt,
  CIRCUIT,
  KPH_PER_METRE_PER_SECOND,
  pointAt,
  wrapToLap,
} from '../circuit.ts'
import { itemAt, range } from '../lists.ts'
import { type DrsState, FRAME_MS, type Plan, type Trace } from '../plan.ts'
import { type CompressedTopic, type Dating, type FeedMessage, utcText } from './messages.ts'

const FRAMES_PER_MESSAGE = 4
const MESSAGE_MS = FRAMES_PER_MESSAGE * FRAME_MS
/** A message leaves with its last frame. */
const FIRST_MESSAGE_MS = -FEED_LEAD_MS + MESSAGE_MS - FRAME_MS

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
  readonly #freezes: readonly { readonly from: number; readonly to: number }[]

  constructor(plan: Plan) {
    this.#plan = plan
    this.#freezes = plan.events
      .filter((event) => event.type === 'carDataFreezes')
      .map(({ atMs, forMs }) => ({ from: frameAt(atMs), to: frameAt(atMs + forMs) }))
  }

  /** The messages after `fromMs`, up to and with `toMs`. */
  *between(topic: CompressedTopic, fromMs: number, toMs: number, wallTsAt: Dating) {
    const last = this.#indexAt(toMs)
    for (let index = this.#indexAt(fromMs) + 1; index <= last; index++) {
      yield this.#message(topic, index, wallTsAt)
    }
  }

  latest(topic: CompressedTopic, atMs: number, wallTsAt: Dating): FeedMessage | undefined {
    const index = this.#indexAt(atMs)
    return index < 0 ? undefined : this.#message(topic, index, wallTsAt)
  }

  #indexAt(atMs: number): number {
    const sinceFirstMs = Math.min(atMs, this.#plan.endMs) - FIRST_MESSAGE_MS
    return Math.max(-1, Math.floor(sinceFirstMs / MESSAGE_MS))
  }

  // The JSON is written by hand: a race has most of a million readings.
  #message(topic: CompressedTopic, index: number, wallTsAt: Dating): FeedMessage {
    const frames = range(FRAMES_PER_MESSAGE).map((offset) => {
      const frame = index * FRAMES_PER_MESSAGE + offset
      const utc = utcText(wallTsAt(frame * FRAME_MS - FEED_LEAD_MS))
      if (topic === 'Position.z') {
        return `{"Timestamp":"${utc}","Entries":${this.#byCar((trace) => position(trace, frame))}}`
      }
      const freeze = this.#freezes.find(({ from, to }) => frame > from && frame <= to)
      const cars = this.#byCar((trace) => channels(trace, freeze?.from ?? frame, !!freeze))
      return `{"Utc":"${utc}","Cars":${cars}}`
    })
    const json = `{"${topic === 'Position.z' ? 'Position' : 'Entries'}":[${frames.join(',')}]}`
    const data = deflateRawSync(json, { level: 3 }).toString('base64')
    return { atMs: FIRST_MESSAGE_MS + index * MESSAGE_MS, topic, data }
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

function channels(trace: Trace, frame: number, isFrozen: boolean): string {
  const speed = itemAt(trace.speeds, frame)
  const acceleration = (((trace.speeds[frame + 1] ?? speed) - speed) * 1000) / FRAME_MS
  const kph = Math.round(speed * KPH_PER_METRE_PER_SECOND)
  const gearIndex = GEAR_LIMITS.findIndex((limit) => kph <= limit)
  const gear = kph === 0 ? 0 : gearIndex + 1
  // An engine never holds its speed exactly; readings that stay the same would count as frozen.
  const flutter = (frame * 37) % 61
  const revs = Math.round((RPM.limit * kph) / itemAt(GEAR_LIMITS, gearIndex))
  const rpm = Math.max(RPM.idle, revs) - flutter

  // Holding a speed takes the share of the engine that the air takes; full throttle takes it all.
  const fullPush = accelerationAt(0)
  const drag = fullPush - accelerationAt(speed)
  const push = Math.round((115 * (acceleration + drag)) / fullPush)
  const throttle = isFrozen ? PEDAL_NO_DATA : Math.min(100, Math.max(0, push))
  const brake = isFrozen ? PEDAL_NO_DATA : 100 * Number(acceleration < -drag - 2)
  const drs = DRS_CHANNEL[itemAt(trace.drs, frame)]
  return `{"Channels":{"0":${rpm},"2":${kph},"3":${gear},"4":${throttle},"5":${brake},"45":${drs}}}`
}

/** In decimetres. */
function position(trace: Trace, frame: number): string {
  const metres = itemAt(trace.metres, frame)
  const { x, y } = pointAt(metres)
  // The main straight runs along x, so the pit lane lies beside it in y.
  const aside = trace.inPitLane[frame] ? pitLaneOffset(metres) : 0
  const height = 120 + 6 * Math.sin((2 * Math.PI * metres) / CIRCUIT.lengthMetres)
  return `{"Status":"OnTrack","X":${Math.round(x * 10)},"Y":${Math.round((y + aside) * 10)},"Z":${Math.round(height * 10)}}`
}

function pitLaneOffset(metres: number): number {
  const { entry, exit } = CIRCUIT.pitLane
  const fromEitherEnd = Math.min(wrapToLap(metres - entry), wrapToLap(exit - metres))
  return Math.min(PIT_LANE_OFFSET_METRES, fromEitherEnd / 3)
}
