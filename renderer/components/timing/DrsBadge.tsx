/*
 * Draws small outlined badges from the number that a car sends on its DRS channel. They share one
 * styled span, whose look follows from `data-status` alone. `DrsBadge` takes its status straight
 * from the channel, while `ActiveAeroBadges` decodes the number into flags and has `statusOf`
 * reduce them to the same statuses, so that both generations look alike.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import {
  DrsStatus,
  decodeAeroChannelFlags,
  drsStatusFromChannel,
} from '../../../shared/liveTiming/carChannels.ts'
import { translucent } from './customColors.ts'
import { figures, timingHues } from './timingStyle.ts'

const { personalBest, pitStatus } = timingHues

/**
 * The border names no colour of its own, so a status that sets just `color` gets a border in the
 * colour of its letters.
 */
const Badge = styled('span')(({ theme: { palette } }) => ({
  ...figures,
  position: 'relative',
  display: 'inline-block',
  padding: '0 3px',
  border: '2px solid',
  borderRadius: 4,
  fontSize: 10,
  fontWeight: 800,
  lineHeight: '14px',
  verticalAlign: 'middle',
  [`&[data-status="${DrsStatus.DISABLED}"]`]: {
    color: translucent(palette.text.primary, 0.4),
    borderColor: translucent(palette.text.primary, 0.2),
    // The bar lies behind the letters, which are too small to be read through it.
    isolation: 'isolate',
    '&::after': {
      content: '""',
      position: 'absolute',
      zIndex: -1,
      inset: 'calc(50% - 1.5px) -2px',
      backgroundColor: pitStatus[500],
      rotate: '35deg',
    },
  },
  [`&[data-status="${DrsStatus.NOT_ELIGIBLE}"]`]: { color: translucent(palette.text.primary, 0.4) },
  [`&[data-status="${DrsStatus.ELIGIBLE}"]`]: { color: translucent(personalBest[500], 0.7) },
  [`&[data-status="${DrsStatus.ENABLED}"]`]: {
    color: '#fff',
    borderColor: personalBest[500],
    backgroundColor: personalBest[800],
  },
}))

/** `drs` is the raw reading of the car's DRS channel. */
export const DrsBadge = memo(function DrsBadge({ drs }: { drs?: number }) {
  // The raw number is the tooltip; without a reading the attribute is left out.
  return (
    <Badge data-status={drsStatusFromChannel(drs)} title={drs?.toString()}>
      DRS
    </Badge>
  )
})

/** The same channel in the seasons of active aerodynamics: the wings, and the extra electric power. */
export const ActiveAeroBadges = memo(function ActiveAeroBadges({ aero }: { aero?: number }) {
  const flags = decodeAeroChannelFlags(aero)
  // One open wing is enough to light the badge.
  const areWingsOpen = flags.StraightLineModeFrontWing || flags.StraightLineModeRearWing
  // Overtake takes precedence: with both flags set the badge reads OT, and BO appears for a boost
  // alone. A boost lights the badge even while overtake isn't enabled, as `statusOf` looks at
  // activity first.
  const isBoosting = flags.BoostActive && !flags.OvertakeActive
  return (
    <span style={{ display: 'inline-flex', gap: 2 }}>
      <Badge
        data-status={statusOf(areWingsOpen, flags.StraightLineModeAvailable)}
        title="Straight-line mode"
      >
        SM
      </Badge>
      <Badge
        data-status={statusOf(flags.OvertakeActive || isBoosting, flags.OvertakeEnabled)}
        title={isBoosting ? 'Boost' : 'Overtake mode'}
      >
        {isBoosting ? 'BO' : 'OT'}
      </Badge>
    </span>
  )
})

/**
 * Being active outweighs being available. DISABLED is never returned, so these badges don't get
 * the diagonal bar.
 */
function statusOf(isActive: boolean, isAvailable: boolean): DrsStatus {
  if (isActive) return DrsStatus.ENABLED
  return isAvailable ? DrsStatus.ELIGIBLE : DrsStatus.NOT_ELIGIBLE
}
