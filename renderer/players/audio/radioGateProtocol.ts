// What the page and the radio gate's audio worklet processor share.

import { clamp } from '../../../shared/numbers.ts'

export const RADIO_GATE_PROCESSOR_NAME = 'rv-radio-gate'

export const RADIO_GATE_DEFAULT_THRESHOLD = 0.75
export const RADIO_GATE_DEFAULT_CLOSED_GAIN = 0.1

/** Low rumble reaches both microphones alike, so the detector ignores what lies below speech. */
export const RADIO_GATE_HIGHPASS_HZ = 300
export const RADIO_GATE_SLIDER_METER_HZ = 20
export const RADIO_GATE_DEBUG_METER_HZ = 10

export interface RadioGateOptions {
  /** The correlation between the channels from which the gate opens. */
  readonly openRho: number
  /** The gain while nobody speaks. */
  readonly closedGain: number
  /** The media element's own volume, which is applied before the gate. */
  readonly inputVolume: number
  /** The gate measures, but leaves the volume alone. */
  readonly bypass: boolean
  readonly openEvents: boolean
}

export interface RadioGateMeter {
  readonly rho: number
  /** The highest correlation since the previous record. */
  readonly rhoPeak: number
  readonly gain: number
  readonly open: boolean
}

/** Gets `undefined` when the gate is removed. */
export type RadioGateMeterListener = (meter: RadioGateMeter | undefined) => void

/** From the page to the processor. */
export type RadioGateMessage =
  | { readonly type: 'metering'; readonly hz: number }
  | { readonly type: 'threshold' | 'closedGain' | 'inputVolume'; readonly value: number }
  | { readonly type: 'bypass'; readonly bypass: boolean }
  | { readonly type: 'openEvents'; readonly enabled: boolean }
  | { readonly type: 'dispose' }

/** From the processor to the page. */
export type RadioGateReport =
  | { readonly type: 'open'; readonly open: boolean }
  | { readonly type: 'mono' }
  | (RadioGateMeter & { readonly type?: undefined })

export const clampThreshold = (value: unknown) => readLevel(value, 0, RADIO_GATE_DEFAULT_THRESHOLD)
export const clampClosedGain = (value: unknown) =>
  readLevel(value, 0, RADIO_GATE_DEFAULT_CLOSED_GAIN)
export const clampInputVolume = (value: unknown) => readLevel(value, 0.001, 1)

function readLevel(value: unknown, min: number, fallback: number): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return fallback
  return clamp(value, min, 1)
}
