/*
 * Turns what is typed into the settings' number fields into the number to store, and gives each
 * field its spinner bounds and step. The rules that parse through `within` refuse a number out of
 * range by returning `undefined`, while the look-ahead rule moves it to the nearer bound. The
 * trace and relay rules leave the treatment of bad input to shared helpers.
 */
import type { ConfigKeyOf } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { atLeastOne } from '../../../shared/liveTiming/atLeastOne.ts'
import {
  clampTraceRefreshMs,
  LAPS_POLL_MS,
  TRACE_REFRESH_MIN_MS,
} from '../../../shared/liveTiming/traceRefresh.ts'
import { clamp } from '../../../shared/numbers.ts'
import { COD_MAX_LOOKAHEAD_SECONDS } from '../../components/circle-of-doom/lookahead.ts'
import type { NumberRule } from '../../main_window/kit/ConfigNumberField.tsx'

const TARGET_LATENCY_PRECISION_STEP = 0.02

export const BASE_LATENCY_RULE: NumberRule = {
  // Typed text may go beyond the spinner's 3600. The upper limit here only keeps out "Infinity",
  // which `parseFloat` reads as a number.
  parse: (text) => within(Number.parseFloat(text), 5, Number.MAX_VALUE),
  decimals: 2,
  spinner: { min: 5, max: 3600, step: 0.1 },
  suffix: 'seconds',
}

export const LATENCY_PRECISION_RULE: NumberRule = {
  parse: (text) => within(Number.parseFloat(text), TARGET_LATENCY_PRECISION_STEP, 5),
  decimals: 3,
  spinner: { min: TARGET_LATENCY_PRECISION_STEP, max: 5, step: TARGET_LATENCY_PRECISION_STEP },
  suffix: 'seconds',
}

export const BUFFER_RULE: NumberRule = {
  // `parseInt` cuts off a fraction before the range is checked, so "7.9" gives 7, while "4.9"
  // gives 4 and is refused.
  parse: (text) => within(Number.parseInt(text, 10), 5, 300),
  decimals: 0,
  spinner: { min: 5, max: 300, step: 5 },
  suffix: 'seconds',
}

export const OPACITY_RULE: NumberRule = {
  parse: (text) => within(Number.parseFloat(text), 0, 1),
  decimals: 2,
  spinner: { min: 0, max: 1, step: 0.05 },
}

export const LOOKAHEAD_RULE: NumberRule = {
  parse(text) {
    // Rounds to half seconds: "1.3" is doubled to 2.6, rounded to 3 and halved to 1.5.
    const seconds = Math.round(Number.parseFloat(text) * 2) / 2
    return Number.isNaN(seconds) ? undefined : clamp(seconds, 0, COD_MAX_LOOKAHEAD_SECONDS)
  },
  spinner: { min: 0, max: COD_MAX_LOOKAHEAD_SECONDS, step: 0.5 },
}

export const TRACE_REFRESH_RULE: NumberRule = {
  parse: (text) => clampTraceRefreshMs(Number(text)),
  spinner: { min: TRACE_REFRESH_MIN_MS, max: LAPS_POLL_MS, step: 50 },
  leavesOnEnter: true,
}

/** Anything below 1 writes the setting's built-in default. */
export function relayThresholdRule(configKey: ConfigKeyOf<number>, step = 1): NumberRule {
  return {
    parse: (text) => atLeastOne(text, defaultConfig[configKey] ?? 1),
    spinner: { min: 1, step },
    leavesOnEnter: true,
  }
}

function within(value: number, min: number, max: number): number | undefined {
  // `NaN` fails both comparisons, so text without a number ends as `undefined` too.
  return value >= min && value <= max ? value : undefined
}
