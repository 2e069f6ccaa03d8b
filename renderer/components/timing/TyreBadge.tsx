/*
 * Shows the tyre of one lap as a small icon with its age beside it in a pill, and describes it in
 * full in a tooltip.
 */
import { alpha, styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { TyreIcon } from './TyreIcon.tsx'
import { describeLapTyre, type LapTyre } from './tyreAtLap.ts'

/**
 * Sets the icon's size as well as the pill's height and radius, so the round icon fills the
 * rounded left end. The icon's upward shift follows too: 22 / 38 is about 0.58 pixels.
 */
const HEIGHT_PX = 22

const Pill = styled('span')(({ theme }) => ({
  display: 'inline-flex',
  alignItems: 'center',
  flex: 'none',
  gap: 1.27,
  height: HEIGHT_PX,
  paddingRight: 5.05,
  borderRadius: HEIGHT_PX / 2,
  backgroundColor: theme.palette.mode === 'dark' ? alpha('#fff', 0.16) : alpha('#000', 0.54),
  color: '#fff',
  fontSize: 11.15,
  fontWeight: 700,
  lineHeight: 1,
  // The icon's ring lies one of its 38 units below its middle.
  '& svg': { position: 'relative', top: -HEIGHT_PX / 38, overflow: 'visible' },
}))

/** The compound and the age of the tyres on one lap. */
export function TyreBadge({ tyre }: { tyre: LapTyre }) {
  const description = describeLapTyre(tyre)
  // `describeChild` makes the tooltip a description and not the pill's name. The bare number gets
  // the same text as its label, since an age alone says little when read aloud.
  return (
    <Tooltip title={description} describeChild>
      <Pill>
        <TyreIcon
          compound={tyre.compound}
          used={!tyre.fresh}
          width={HEIGHT_PX}
          height={HEIGHT_PX}
        />
        <span role="img" aria-label={description}>
          {tyre.age}
        </span>
      </Pill>
    </Tooltip>
  )
}
