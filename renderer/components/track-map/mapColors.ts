/*
 * Supplies the colours of the track map: defaults by name, overridden by the user's
 * customizations. `COLOR_BY_CUSTOMIZATION` links the type of a customization to the name of the
 * colour it replaces, and `useMapColors` hands both tables to the shared hook.
 */
import { ColorCustomizationType as Type } from '../../../shared/config/colorCustomizations.ts'
import { TRACK_OUTLINE_COLORS, TRACK_SECTOR_COLORS } from '../circuit/TrackOutline.tsx'
import { useCustomColors } from '../timing/customColors.ts'

/**
 * The names of the marshalling, DRS and straight mode states double as keys here, since the layers
 * look up `colors[state]` directly. A new state in layerStates.ts therefore needs a colour of the
 * same name. `clear` is transparent, so a sector without a flag lets the layers below show
 * through.
 */
const DEFAULT_COLORS = {
  ...TRACK_OUTLINE_COLORS,
  sector1: TRACK_SECTOR_COLORS[0],
  sector2: TRACK_SECTOR_COLORS[1],
  sector3: TRACK_SECTOR_COLORS[2],
  pitLane: '#9aa0a8',
  clear: 'transparent',
  yellow: '#ffe600',
  doubleYellow: '#ffc400',
  virtualSafetyCar: '#ffb74d',
  safetyCar: '#ff9800',
  safetyCarEnding: '#c0e060',
  red: '#f44336',
  drsUnknown: '#8a8f98',
  drsEnabled: '#22c55e',
  drsDisabled: '#ef4444',
  drsDetection: '#22c55e',
  speedTrap: '#e879f9',
  overtakeActivation: '#38bdf8',
  overtakeDetection: '#a5b4fc',
  normalGrip: '#14b8c4',
  lowGrip: '#f59e0b',
  straightModeDisabled: '#ef4444',
}

/**
 * `as const` keeps each value a literal name instead of a plain string.
 */
const COLOR_BY_CUSTOMIZATION = {
  [Type.SECTOR_1_COLOR]: 'sector1',
  [Type.SECTOR_2_COLOR]: 'sector2',
  [Type.SECTOR_3_COLOR]: 'sector3',
  [Type.TRACK_PATH_BACKDROP]: 'backdrop',
  [Type.TRACK_PATH_OUTER]: 'outer',
  [Type.TRACK_PATH_INNER]: 'inner',
  [Type.TRACK_PATH_PITLANE]: 'pitLane',
  [Type.MARSHALLING_SECTOR_DEFAULT]: 'clear',
  [Type.MARSHALLING_SECTOR_YELLOW]: 'yellow',
  [Type.MARSHALLING_SECTOR_DOUBLE_YELLOW]: 'doubleYellow',
  [Type.MARSHALLING_SECTOR_VIRTUAL_SAFETY_CAR]: 'virtualSafetyCar',
  [Type.MARSHALLING_SECTOR_SAFETY_CAR]: 'safetyCar',
  [Type.MARSHALLING_SECTOR_SAFETY_CAR_ENDING]: 'safetyCarEnding',
  [Type.MARSHALLING_SECTOR_RED]: 'red',
  [Type.DRS_ZONE_UNKNOWN]: 'drsUnknown',
  [Type.DRS_ZONE_ENABLED]: 'drsEnabled',
  [Type.DRS_ZONE_DISABLED]: 'drsDisabled',
  [Type.DRS_ZONE_DETECTION]: 'drsDetection',
  [Type.SPEED_TRAP]: 'speedTrap',
  [Type.OVERTAKE_MODE_ACTIVATION_POINT]: 'overtakeActivation',
  [Type.OVERTAKE_MODE_DETECTION_POINT]: 'overtakeDetection',
  [Type.STRAIGHT_MODE_ZONE_NORMAL_GRIP]: 'normalGrip',
  [Type.STRAIGHT_MODE_ZONE_LOW_GRIP]: 'lowGrip',
  [Type.STRAIGHT_MODE_ZONE_DISABLED]: 'straightModeDisabled',
} as const

/**
 * Derived from the defaults, so a colour added there is part of the type at once.
 */
export type MapColors = Readonly<Record<keyof typeof DEFAULT_COLORS, string>>

export function useMapColors(): MapColors {
  return useCustomColors(DEFAULT_COLORS, COLOR_BY_CUSTOMIZATION)
}
