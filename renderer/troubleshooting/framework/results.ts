import { DiagnosticsReportType } from '../../main_window/kit/DiagnosticsReportType.ts'
import type { TroubleshootingStatus } from './outcome.ts'

/** The keys under which the checks' results are stored and reported. */
export enum TroubleshootingCheck {
  ACCOUNT_STATUS = 'account_status',
  COUNTRY_COMPATIBILITY = 'country_compatibility',
  SYSTEM_CLOCK_ACCURACY = 'system_clock_accuracy',
  APP_VERSION = 'app_version',
  SYSTEM_RESOURCES = 'system_resources',
  SYSTEM_UPTIME = 'system_uptime',
  VIDEO_PLAYBACK = 'video_playback',
  SUBSCRIPTION_TOKEN_LIFETIME = 'subscription_token_lifetime',
  LIVE_TIMING_ARCHIVE_ACCESS = 'live_timing_archive_access',
  SESSION_TOKEN_COUNTRY = 'session_token_country',
  WIDEVINE_CDM_VERSION = 'widevine_cdm_version',
  CONFIG_PLAY_FROM_START = 'config_play_from_start',
  PLAYBACK_TOKENS = 'playback_tokens',
  TME_MANIFEST_CACHE = 'tme_manifest_cache',
  DISPLAYS = 'displays',
  OTA_CONFIG = 'ota_config',
  STREAMING_SOFTWARE = 'streaming_software',
  /** No check reports under this key. */
  F1TV_ENTITLEMENT = 'f1tv_entitlement',
  SYNDICATION_PROVIDER = 'syndication_provider',
  SYNC_API = 'sync_api',
  RECENT_LOGS = 'recent_logs',
}

/** The field names are those that the diagnostics service knows. */
export interface CheckResult {
  readonly status: TroubleshootingStatus
  readonly loading: boolean
  /** The outcome's message. */
  readonly details?: string
  /** The outcome's details. */
  readonly meta?: object
}

type SingleCheck = Exclude<TroubleshootingCheck, TroubleshootingCheck.VIDEO_PLAYBACK>

/** Video playback has one result for each content item, under the item's label. */
export type CheckKey = SingleCheck | readonly [TroubleshootingCheck.VIDEO_PLAYBACK, label: string]

export type CheckResults = { readonly [Key in SingleCheck]?: CheckResult } & {
  readonly [TroubleshootingCheck.VIDEO_PLAYBACK]?: Readonly<Record<string, CheckResult>>
}

export interface CheckProps {
  onStateChange: (
    key: CheckKey,
    status: TroubleshootingStatus,
    loading: boolean,
    message?: string,
    details?: object,
  ) => void
}

export function withResult(
  results: CheckResults,
  key: CheckKey,
  result: CheckResult,
): CheckResults {
  if (typeof key === 'string') return { ...results, [key]: result }
  const [check, label] = key
  return { ...results, [check]: { ...results[check], [label]: result } }
}

export function countResults(results: CheckResults): { total: number; loading: number } {
  const { [TroubleshootingCheck.VIDEO_PLAYBACK]: videos = {}, ...others } = results
  const all = [...Object.values(others), ...Object.values(videos)]
  return { total: all.length, loading: all.filter(({ loading }) => loading).length }
}

/** The text that is copied to the clipboard. */
export function formatReport(results: CheckResults): string {
  return JSON.stringify({ type: DiagnosticsReportType.TroubleshootingReport, ...results }, null, 2)
}
