import type { BuiltInSettings } from './defaultConfig.ts'

/** The application's settings: one flat record of JSON values, merged from four layers. */
export type Config = Readonly<BuiltInSettings & Partial<SettingsWithoutDefault>>

/** The keys of the settings whose values are of that type. */
export type ConfigKeyOf<Value> = {
  [Key in keyof Config]-?: NonNullable<Config[Key]> extends Value ? Key : never
}[keyof Config]

/** The settings that one layer gives. In a change, `undefined` takes the user's choice back. */
export type ConfigLayer = Partial<Config>

/** The maker's answer: a layer below the user's own choices, and one above them. */
export interface OtaConfigResponse {
  readonly default_config?: ConfigLayer
  readonly override_config?: ConfigLayer
}

export type OtaConfigLayers = Required<OtaConfigResponse>

/** Overrides by request template; the entry "all" applies to every request. */
type ByTemplate<Value> = Readonly<Record<string, Readonly<Record<string, Value>>>>

/** These exist only when a layer sets them. */
interface SettingsWithoutDefault {
  analyticsUserId: string
  disableGPUVsync: boolean
  /** Moved to the secret store once it is entered; pages ask with `config.getAPISecret`. */
  f1rvAPISecret: string
  otaConfigFeatureFlags: readonly string[]
  /** Every flag that the user has entered, which the settings offer again. */
  recentOtaConfigFeatureFlags: readonly string[]

  // End of life, set only by remote layers.
  eol: boolean
  eolQuitMessage: { readonly title: string; readonly contents: string }
  eolRedirect: string
  eolWindowURL: string
  eolWindowOptions: Readonly<Record<string, unknown>>

  // Home page.
  dismissed2025SeasonEndBanner: boolean
  f1tvSchedulePageId: number | string
  f1tvScheduleMode: 'override' | 'fallback'

  // The streaming service's client.
  f1tvOverrideHeaders: ByTemplate<string>
  f1tvOverrideParams: ByTemplate<string>
  /** A null value removes the query parameter. */
  f1tvOverrideQuery: ByTemplate<string | null>
  f1tvOverridePaths: Readonly<Record<string, string>>
  /** By video type. */
  f1tvPlayApiOverrideHeaders: Readonly<Record<string, Readonly<Record<string, string>>>>
  f1tvTMEManifestCacheEnabled: boolean
  f1tvTMEManifestDefaultChannelId: number | string

  // Players.
  /** Keys by key id. */
  clearKeys: Readonly<Record<string, string>>
  f1tvDASHStreamTypes: readonly string[]
  f1tvHLSStreamTypes: readonly string[]
  openPlayerConfigOverrides: Readonly<Record<string, unknown>>
  streamTestServer: string
  telemetrySpeedometerShowAttribution: boolean

  // Timing.
  dotdAPIBaseURL: string
  dotdDeviceId: string
  experimentalLapTimeChartEnabled: boolean
  telemetryTrackMapVersion: number | string
}

/** An alert on the home page. Variants, colours and sizes are the component kit's names. */
export interface HomepageAlertSetting {
  readonly title: string
  /** Markdown. */
  readonly description?: string
  readonly variant?: 'standard' | 'filled' | 'outlined'
  readonly color?: StatusColor
  readonly actions?: readonly {
    readonly label: string
    readonly href: string
    readonly variant?: 'text' | 'outlined' | 'contained'
    readonly color?: StatusColor | 'inherit' | 'primary' | 'secondary'
    readonly size?: 'small' | 'medium' | 'large'
    readonly newTab?: boolean
  }[]
}

type StatusColor = 'success' | 'info' | 'warning' | 'error'
