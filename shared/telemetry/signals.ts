/*
 * Keeps one table entry per car signal, with its feed channel, storage type, label and unit, and
 * supplies helpers for values held per signal. `SIGNAL_KEYS` is the root: `SignalKey` derives from
 * it, `SIGNALS` must have an entry for every key to compile, and `mapSignals` walks it.
 */
import { MAX_GEAR, PEDAL_NO_DATA } from '../liveTiming/carChannels.ts'
import { CarDataChannel } from '../liveTiming/timingCodes.ts'

export const SIGNAL_KEYS = ['speed', 'rpm', 'throttle', 'brake', 'gear', 'drs'] as const
export type SignalKey = (typeof SIGNAL_KEYS)[number]

/** The signals that a lap's trace carries. */
export const TRACE_SIGNALS = ['speed', 'throttle', 'brake', 'rpm', 'gear'] as const

export type BySignal<Value> = Readonly<Partial<Record<SignalKey, Value>>>

export interface Signal {
  readonly channel: CarDataChannel
  readonly storage: Uint8ArrayConstructor | Uint16ArrayConstructor
  readonly label: string
  readonly unit: string
  readonly domain?: readonly [min: number, max: number]
  /** Returns `undefined` for a reading that must be ignored. */
  readonly normalise?: (reading: number) => number | undefined
}

/**
 * A pedal reading without data becomes 0, a released pedal, so the sample is kept instead of being
 * ignored as `undefined` would be.
 */
const normalisePedal = (reading: number) => (reading === PEDAL_NO_DATA ? 0 : reading)

export const SIGNALS = {
  speed: {
    channel: CarDataChannel.Speed,
    storage: Uint16Array,
    label: 'Speed',
    unit: 'km/h',
    domain: [0, 360],
  },
  rpm: {
    channel: CarDataChannel.RPM,
    storage: Uint16Array,
    label: 'RPM',
    unit: 'rpm',
    domain: [0, 14_000],
  },
  throttle: {
    channel: CarDataChannel.Throttle,
    storage: Uint8Array,
    label: 'Throttle',
    unit: '%',
    domain: [0, 100],
    normalise: normalisePedal,
  },
  brake: {
    channel: CarDataChannel.Brake,
    storage: Uint8Array,
    label: 'Brake',
    unit: '%',
    domain: [0, 100],
    normalise: normalisePedal,
  },
  gear: {
    channel: CarDataChannel.Gear,
    storage: Uint8Array,
    label: 'Gear',
    unit: '',
    domain: [0, MAX_GEAR],
    // The range is checked before rounding, so -0.4 is ignored and doesn't become gear 0, and a
    // fraction above `MAX_GEAR` isn't rounded down into range.
    normalise: (gear) => (gear < 0 || gear > MAX_GEAR ? undefined : Math.round(gear)),
  },
  drs: { channel: CarDataChannel.DRS, storage: Uint8Array, label: 'DRS', unit: '' },
} as const satisfies Record<SignalKey, Signal>

/**
 * The threshold itself counts as braking: 50 is on, 49 is off.
 */
export function isBrakeOn(brake: number): boolean {
  return brake >= 50
}

/** Whether a signal jumps from one reading to the next, so that no value lies between two. */
export function isSteppedSignal(key: SignalKey): boolean {
  return key === 'gear' || key === 'drs' || key === 'brake'
}

/** Converts every signal that is present. */
export function mapSignals<From, To>(
  values: BySignal<From>,
  convert: (value: From, key: SignalKey) => To | undefined,
): BySignal<To> {
  const converted: Partial<Record<SignalKey, To>> = {}
  for (const key of SIGNAL_KEYS) {
    const value = values[key]
    const result = value === undefined ? undefined : convert(value, key)
    // A signal that is absent, or whose conversion gives `undefined`, gets no key at all in the
    // result. An empty series or a 0 is still converted.
    if (result !== undefined) converted[key] = result
  }
  return converted
}
