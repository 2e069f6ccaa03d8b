// The value sets of single settings. The values are stored and sent, so they never change.

export enum AnalyticsConsent {
  PENDING = 'pending',
  GRANTED = 'granted',
  DENIED = 'denied',
}

export enum ColorTheme {
  DARK = 'dark',
  LIGHT = 'light',
}

export enum NavbarLogo {
  DEFAULT = 'default',
  PRIDE = 'pride',
  PURPLE = 'purple',
  BLACK = 'black',
  MIAMI = 'miami',
}

export enum ScheduleTab {
  FORMULA_1 = 'FORMULA 1',
  FORMULA_2 = 'FORMULA 2',
  FORMULA_3 = 'FORMULA 3',
  F1_ACADEMY = 'F1 ACADEMY',
  PORSCHE = 'PORSCHE',
  ALL = 'ALL',
}

/** The field of a stream's sync entry that holds the offset to use. */
export enum F1TVOffsetMode {
  DIFF_V1 = 'diff',
  DIFF_V2 = 'diffV2',
}

export enum F1RaceTraceProjectionType {
  GAP_TO_LEADER = 'gap-to-leader',
  DELTA_TO_AVG = 'delta-to-avg',
  DELTA_TO_DRIVER = 'delta-to-driver',
}

/** The engine that plays streams. The local interface has another enumeration of this name. */
export enum PlayerType {
  COMMERCIAL = 'commercial',
  OPEN = 'open',
}

export enum AudioLanguage {
  TEAM_RADIO = 'team_radio',
  /** Natural sound, without commentary. */
  FX = 'fx',
  EN = 'en',
  DE = 'de',
  FR = 'fr',
  ES = 'es',
  PT = 'pt',
  NL = 'nl',
  JP = 'jp',
}

export type LogLevelSetting = 'error' | 'warn' | 'info' | 'debug' | 'trace' | 'none'

/** "british" is miles per hour with metres and Celsius. */
export type Units = 'metric' | 'imperial' | 'british'

/** The levels at which a window can stay on top, lowest first. */
export const WINDOW_LEVELS = [
  'normal',
  'floating',
  'torn-off-menu',
  'modal-panel',
  'main-menu',
  'status',
  'pop-up-menu',
  'screen-saver',
] as const

export type WindowLevel = (typeof WINDOW_LEVELS)[number]
