// Settings come from a file, a link or the maker, so any of them can hold a value of any kind.

import { isRecord } from '../records.ts'
import type { Config } from './config.ts'
import { type BuiltInSettings, defaultConfig } from './defaultConfig.ts'
import { liveTimingLayoutToSeries } from './liveTimingLayouts.ts'

/** Returns the value without the list entries that don't fit, or `undefined` if none of it does. */
type Kind = (value: unknown) => unknown

const text: Kind = (value) => (typeof value === 'string' ? value : undefined)
const flag: Kind = (value) => (typeof value === 'boolean' ? value : undefined)
const number: Kind = (value) => (Number.isFinite(value) ? value : undefined)
const record: Kind = (value) => (isRecord(value) ? value : undefined)
const numberOrText: Kind = (value) => number(value) ?? text(value)
const texts = listOf(text)

const KINDS_WITHOUT_DEFAULT: Record<Exclude<keyof Config, keyof BuiltInSettings>, Kind> = {
  analyticsUserId: text,
  clearKeys: record,
  disableGPUVsync: flag,
  dismissed2025SeasonEndBanner: flag,
  dotdAPIBaseURL: text,
  dotdDeviceId: text,
  eol: flag,
  eolQuitMessage: recordWith({ title: text, contents: text }),
  eolRedirect: text,
  eolWindowOptions: record,
  eolWindowURL: text,
  experimentalLapTimeChartEnabled: flag,
  f1rvAPISecret: text,
  f1tvDASHStreamTypes: texts,
  f1tvHLSStreamTypes: texts,
  f1tvOverrideHeaders: record,
  f1tvOverrideParams: record,
  f1tvOverridePaths: record,
  f1tvOverrideQuery: record,
  f1tvPlayApiOverrideHeaders: record,
  f1tvScheduleMode: text,
  f1tvSchedulePageId: numberOrText,
  f1tvTMEManifestCacheEnabled: flag,
  f1tvTMEManifestDefaultChannelId: numberOrText,
  openPlayerConfigOverrides: record,
  otaConfigFeatureFlags: texts,
  recentOtaConfigFeatureFlags: texts,
  streamTestServer: text,
  telemetrySpeedometerShowAttribution: flag,
  telemetryTrackMapVersion: numberOrText,
}

/** The settings whose default doesn't tell their kind. Any other list is one of texts. */
const KINDS: Partial<Record<keyof Config, Kind>> = {
  ...KINDS_WITHOUT_DEFAULT,
  colorCustomizations: listOf(recordWith({ type: text, colorHex: text }, { teamName: text })),
  f1tvTroubleshootingContentItems: listOf(recordWith({ label: text, contentId: text })),
  homepageAlert: orNull(
    recordWith(
      {},
      {
        title: text,
        description: text,
        variant: text,
        color: oneOf(['success', 'info', 'warning', 'error']),
        actions: listOf(recordWith({ label: text, href: text })),
      },
    ),
  ),
  liveTimingLayouts: listOf(
    recordWith(
      { id: number, type: oneOf(Object.keys(liveTimingLayoutToSeries)) },
      { label: text, tableColumns: texts, indycarTableColumns: texts, fiawecTableColumns: texts },
    ),
  ),
  openPlayerLimit: orNull(number),
}

export function isSettingKey(key: string): key is keyof Config {
  return Object.hasOwn(defaultConfig, key) || Object.hasOwn(KINDS, key)
}

/**
 * Returns the value as far as the setting can have it, or `undefined` for one of another kind.
 * The value of an unknown key is returned as it is: a newer version may have written it.
 */
export function fitToSetting(key: string, value: unknown): unknown {
  if (!isSettingKey(key)) return value
  return (KINDS[key] ?? kindOf(defaultConfig[key]))(value)
}

function kindOf(example: unknown): Kind {
  if (typeof example === 'boolean') return flag
  if (typeof example === 'number') return number
  if (typeof example === 'string') return text
  return Array.isArray(example) ? texts : record
}

function oneOf(choices: readonly unknown[]): Kind {
  return (value) => (choices.includes(value) ? value : undefined)
}

function orNull(kind: Kind): Kind {
  return (value) => (value === null ? null : kind(value))
}

function listOf(kind: Kind): Kind {
  return (value) =>
    Array.isArray(value) ? value.map(kind).filter((entry) => entry !== undefined) : undefined
}

/** A record needs its required fields. An optional field of the wrong kind is left out. */
function recordWith(required: Record<string, Kind>, optional: Record<string, Kind> = {}): Kind {
  const kinds = new Map(Object.entries({ ...required, ...optional }))
  return (value) => {
    if (!isRecord(value)) return undefined
    const fields = Object.entries(value)
      .map(([name, field]) => [name, kinds.has(name) ? kinds.get(name)?.(field) : field])
      .filter(([, field]) => field !== undefined)
    const fitted = Object.fromEntries(fields)
    return Object.keys(required).every((name) => name in fitted) ? fitted : undefined
  }
}
