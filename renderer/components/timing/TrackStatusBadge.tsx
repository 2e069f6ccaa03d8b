/*
 * Turns the feed's track status into a label and a colour and shows them as a flag badge.
 * `getTrackStatusCode` reduces any input to one of the known codes, so the tables, which cover
 * them all, can be indexed without a check. The badge gets its colours through a hook that
 * includes the configuration, while `trackStatusColors` builds the same kind of table outside a
 * component.
 */
import { green, grey, orange, red, yellow } from '@mui/material/colors'
import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import type { TrackStatus } from '../../../shared/liveTiming/state.ts'
import { customizeColors, useCustomColors } from './customColors.ts'
import { FlagBadge } from './FlagBadge.tsx'

/**
 * The values are compared with the feed's `Status` as text, so they must stay strings.
 */
export enum TrackStatusCode {
  ALL_CLEAR = '1',
  YELLOW = '2',
  UNKNOWN = '3',
  SAFETY_CAR = '4',
  RED = '5',
  VSC_DEPLOYED = '6',
  VSC_ENDING = '7',
}

interface TrackStatusBadgeProps {
  readonly trackStatus: TrackStatus | undefined
  readonly colorCustomizations?: readonly ColorCustomization[]
}

/**
 * Keyed by the whole enum, as are the colours below: a new code doesn't compile until it has an
 * entry in both.
 */
const LABELS: Readonly<Record<TrackStatusCode, string>> = {
  [TrackStatusCode.ALL_CLEAR]: 'Track Clear',
  [TrackStatusCode.YELLOW]: 'Yellow Flag',
  [TrackStatusCode.UNKNOWN]: 'Unknown',
  [TrackStatusCode.SAFETY_CAR]: 'Safety Car',
  [TrackStatusCode.RED]: 'Red Flag',
  [TrackStatusCode.VSC_DEPLOYED]: 'VSC',
  [TrackStatusCode.VSC_ENDING]: 'VSC Ending',
}

const DEFAULT_COLORS: Readonly<Record<TrackStatusCode, string>> = {
  [TrackStatusCode.ALL_CLEAR]: green[500],
  [TrackStatusCode.YELLOW]: yellow[500],
  [TrackStatusCode.UNKNOWN]: grey[500],
  [TrackStatusCode.SAFETY_CAR]: orange[500],
  [TrackStatusCode.RED]: red[500],
  [TrackStatusCode.VSC_DEPLOYED]: orange[300],
  [TrackStatusCode.VSC_ENDING]: orange[200],
}

/**
 * `as const` keeps the exact pairs in the type, so code that imports this can tell which code
 * belongs to which customisation.
 */
export const trackStatusByColorCustomization = {
  [ColorCustomizationType.GREEN_FLAG]: TrackStatusCode.ALL_CLEAR,
  [ColorCustomizationType.YELLOW_FLAG]: TrackStatusCode.YELLOW,
  [ColorCustomizationType.TRACK_STATUS_UNKNOWN]: TrackStatusCode.UNKNOWN,
  [ColorCustomizationType.SAFETY_CAR]: TrackStatusCode.SAFETY_CAR,
  [ColorCustomizationType.RED_FLAG]: TrackStatusCode.RED,
  [ColorCustomizationType.VIRTUAL_SAFETY_CAR]: TrackStatusCode.VSC_DEPLOYED,
  [ColorCustomizationType.VIRTUAL_SAFETY_CAR_ENDING]: TrackStatusCode.VSC_ENDING,
} as const

/**
 * The configuration isn't read here, so the caller must pass in all the customisations that should
 * count.
 */
export function trackStatusColors(colorCustomizations: readonly ColorCustomization[]) {
  return customizeColors(DEFAULT_COLORS, trackStatusByColorCustomization, colorCustomizations)
}

/** The track is clear until the feed says otherwise. */
export function getTrackStatusCode(trackStatus: TrackStatus | undefined): TrackStatusCode {
  // A missing status becomes '1', clear, while one that isn't listed, such as '9', becomes
  // UNKNOWN.
  const status = trackStatus?.Status ?? TrackStatusCode.ALL_CLEAR
  return Object.values(TrackStatusCode).find((code) => code === status) ?? TrackStatusCode.UNKNOWN
}

export function TrackStatusBadge({ trackStatus, colorCustomizations }: TrackStatusBadgeProps) {
  const colors = useCustomColors(
    DEFAULT_COLORS,
    trackStatusByColorCustomization,
    colorCustomizations,
  )
  const code = getTrackStatusCode(trackStatus)
  return <FlagBadge label={LABELS[code]} color={colors[code]} />
}
