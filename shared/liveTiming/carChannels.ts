/*
 * Turns raw car channel values into flags, a DRS status, pedal readings and gear labels. One
 * channel has two bit layouts, so the caller must choose the decoder by season, with
 * `FIRST_ACTIVE_AERO_SEASON` as the boundary.
 */
import type { CarDataEntry } from './state.ts'
import type { CarDataChannel } from './timingCodes.ts'

export enum DrsStatus {
  DISABLED = 0,
  NOT_ELIGIBLE = 1,
  ELIGIBLE = 2,
  ENABLED = 3,
}

export type DrsChannelFlags = ReturnType<typeof decodeDrsChannelFlags>
export type AeroChannelFlags = ReturnType<typeof decodeAeroChannelFlags>

/** From this season on, the DRS channel holds the bits of the active aerodynamics. */
export const FIRST_ACTIVE_AERO_SEASON = 2026

/** What the throttle and the brake report while they have no reading. */
export const PEDAL_NO_DATA = 104
export const MAX_GEAR = 8

/**
 * A missing value counts as 0, which leaves all flags false.
 */
export function decodeDrsChannelFlags(value = 0) {
  return { DRSDisabled: !!(value & 1), DRSActive: !!(value & 4), DRSEligible: !!(value & 8) }
}

export function decodeAeroChannelFlags(value = 0) {
  return {
    StraightLineModeAvailable: !!(value & 1),
    StraightLineModeFrontWing: !!(value & 2),
    StraightLineModeRearWing: !!(value & 4),
    OvertakeEnabled: !!(value & 16),
    OvertakeActive: !!(value & 32),
    BoostActive: !!(value & 64),
  }
}

export function drsStatusFromChannel(value: number | undefined): DrsStatus {
  const { DRSDisabled, DRSActive, DRSEligible } = decodeDrsChannelFlags(value)
  // Eligibility is tested before the other bits: 12 (8 + 4) gives `ENABLED`, 8 gives `ELIGIBLE`,
  // but 4 alone gives `NOT_ELIGIBLE`, as does a missing value.
  if (DRSEligible) return DRSActive ? DrsStatus.ENABLED : DrsStatus.ELIGIBLE
  return DRSDisabled ? DrsStatus.DISABLED : DrsStatus.NOT_ELIGIBLE
}

export function readPedal(
  entry: CarDataEntry | undefined,
  channel: CarDataChannel.Throttle | CarDataChannel.Brake,
): number | undefined {
  const reading = entry?.Channels?.[channel]
  // Only the no-data code becomes 0; a missing entry or channel stays `undefined`, so callers can
  // tell them apart.
  return reading === PEDAL_NO_DATA ? 0 : reading
}

export function formatGear(gear: number): string {
  if (gear === 0) return 'N'
  // Gear 8 gives "8", and 9 gives "R".
  return gear > MAX_GEAR ? 'R' : String(gear)
}
