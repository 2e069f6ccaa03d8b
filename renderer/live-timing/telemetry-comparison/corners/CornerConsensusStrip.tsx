/*
 * Shows a circuit's turns as coloured chips, grouped by effort, with a tooltip on each chip and a
 * legend behind an info button. The strip and the legend share `chipStyle`, so a swatch looks like
 * the chip it explains. Their text colours are worked out separately, because each lies on a
 * different background and must stay readable there. Turns whose consensus is weak get a dashed,
 * fainter chip in both places.
 */
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import Box from '@mui/material/Box'
import IconButton from '@mui/material/IconButton'
import Popover from '@mui/material/Popover'
import { alpha, styled, useTheme } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import type { CSSProperties } from 'react'
import { Fragment, memo } from 'react'
import type { Units } from '../../../../shared/config/enumerations.ts'
import type { CornerEffort } from '../../../../shared/telemetry/circuitCorners.ts'
import { CORNER_EFFORTS } from '../../../../shared/telemetry/circuitCorners.ts'
import type { CornerConsensus } from '../../../../shared/telemetry/cornerConsensus.ts'
import { isWeakConsensus } from '../../../../shared/telemetry/cornerConsensus.ts'
import { cornerEffortLabels } from '../../../../shared/telemetry/cornerEfforts.ts'
import { countOf } from '../../../../shared/text.ts'
import { useMenu } from '../../../main_window/kit/useMenu.ts'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import {
  EFFORT_CHIP_TINT,
  effortColour,
  PANEL_TINT,
  popoverBackground,
  stripBackground,
} from '../colors.ts'
import { formatSpeed, ordinalGear } from '../format.ts'

interface CornerConsensusStripProps {
  readonly consensus: readonly CornerConsensus[]
  readonly units: Units
}

/**
 * Used both for the popover itself and for the background its colours are matched to. The two must
 * agree, since a dark theme lightens a surface according to its elevation.
 */
const LEGEND_ELEVATION = 8

/**
 * The translucent fill uses the same `PANEL_TINT` that `stripBackground` blends in. With a
 * different tint here, the chip colours would be matched to a background that isn't on screen.
 */
const Strip = styled('section')(({ theme: { palette, shape } }) => ({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: '4px 20px',
  padding: '4px 6px 4px 12px',
  borderRadius: shape.borderRadius,
  backgroundColor: alpha(palette.text.primary, PANEL_TINT),
  fontSize: 12,
  '& > div': { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 4 },
}))

/** The circuit's turns, grouped by how most drivers take them. */
export const CornerConsensusStrip = memo(function CornerConsensusStrip({
  consensus,
  units,
}: CornerConsensusStripProps) {
  // The strip's own colour is translucent, so contrast has to be measured against the opaque
  // colour that results from blending the layers.
  const background = stripBackground(useTheme().palette)
  return (
    <Strip aria-label="How the field takes the corners">
      {CORNER_EFFORTS.map((key) => {
        // The order of groups follows `CORNER_EFFORTS`, while turns within a group keep their
        // order in `consensus`.
        const { label, hint, verb } = cornerEffortLabels[key]
        const turns = consensus.filter(({ effort }) => effort === key)
        // An effort that no turn has is dropped with its heading, so no empty group takes up
        // space.
        if (turns.length === 0) return null
        // One colour serves the heading and all chips of the group.
        const color = effortColour(key, background)
        return (
          <div key={key}>
            <Tooltip title={hint} describeChild>
              <b style={{ color, marginRight: 4 }}>{label}</b>
            </Tooltip>
            {turns.map((turn) => (
              <Tooltip
                key={turn.marker.label}
                title={<ConsensusTooltip consensus={turn} verb={verb} units={units} />}
                describeChild
              >
                <b style={chipStyle(color, isWeakConsensus(turn))}>{turn.marker.label}</b>
              </Tooltip>
            ))}
          </div>
        )
      })}
      <CornerColourLegend />
    </Strip>
  )
})

function ConsensusTooltip(props: { consensus: CornerConsensus; verb: string; units: Units }) {
  // `agreement` is a share of the laps, so multiplying turns it back into a count: 0.85 of 20 laps
  // reads as 17 of 20. Rounding removes any floating-point remainder.
  const { agreement, laps, drivers, medianSpeed, medianGear } = props.consensus
  return (
    <div style={{ display: 'grid', fontSize: 12, ...tabularNumbersStyle }}>
      <b>
        {props.verb} on {Math.round(agreement * laps)} of {countOf(laps, 'lap')}
      </b>
      <span>
        Slowest point {formatSpeed(medianSpeed, props.units)}, {ordinalGear(medianGear)}
      </span>
      {/* A tooltip is dark in both themes, so the theme's secondary colour wouldn't do. */}
      <span style={{ opacity: 0.75 }}>typical across those laps</span>
      <span style={{ opacity: 0.75 }}>
        {countOf(drivers, 'driver')}, not counting in and out laps
      </span>
    </div>
  )
}

function CornerColourLegend() {
  const { buttonProps, menuProps } = useMenu()
  const { palette } = useTheme()
  // The strip's colours can't be reused here, because the popover has its own background, which in
  // a dark theme also depends on the elevation.
  const colorOf = (effort: CornerEffort) =>
    effortColour(effort, popoverBackground(palette, LEGEND_ELEVATION))
  // The size comes after the spread so that it adds to the chip's style. An empty span takes a
  // width and height here because it is a direct child of the grid, which makes it a block.
  const swatch = (effort: CornerEffort, isWeak: boolean) => (
    <span style={{ ...chipStyle(colorOf(effort), isWeak), width: 30, height: 16 }} />
  )

  // The popover's grid has three columns: swatch, name and hint. Each fragment adds its three
  // items straight to the grid and so fills one row; a wrapping element would take a single cell
  // instead. The sentence beside the weak swatch spans the other two columns, and the closing note
  // spans all three.
  return (
    <>
      <IconButton
        size="small"
        aria-label="What the corner colours mean"
        sx={{ ml: 'auto' }}
        {...buttonProps}
      >
        <InfoOutlined fontSize="inherit" />
      </IconButton>
      <Popover
        {...menuProps}
        elevation={LEGEND_ELEVATION}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      >
        <Box
          sx={{
            display: 'grid',
            gridTemplateColumns: '30px 64px 1fr',
            alignItems: 'center',
            gap: 1,
            maxWidth: 340,
            p: 1.5,
            fontSize: 12,
            color: 'text.secondary',
          }}
        >
          {CORNER_EFFORTS.map((key) => (
            <Fragment key={key}>
              {swatch(key, false)}
              <b style={{ color: colorOf(key) }}>{cornerEffortLabels[key].label}</b>
              <span>{cornerEffortLabels[key].hint}</span>
            </Fragment>
          ))}
          {swatch('flat', true)}
          <span style={{ gridColumn: 'span 2' }}>
            A faded, dotted corner is one that drivers don't all take the same way.
          </span>
          <span style={{ gridColumn: 'span 3' }}>
            Turn numbers are the circuit's own. Based on full laps from several drivers, not
            counting in and out laps.
          </span>
        </Box>
      </Popover>
    </>
  )
}

/**
 * `color` should come from `effortColour`, which checks readability against a chip tinted by
 * `EFFORT_CHIP_TINT`. The normal fill therefore uses that same constant; changing only one of them
 * would make the contrast check miss the real chip. A weak chip's fill is fainter, at 0.05, and
 * its border dashed, so the difference doesn't rest on colour alone.
 */
function chipStyle(color: string, isWeak: boolean): CSSProperties {
  return {
    minWidth: 24,
    padding: '0 4px',
    border: `1px ${isWeak ? 'dashed' : 'solid'} ${alpha(color, 0.7)}`,
    borderRadius: 4,
    backgroundColor: alpha(color, isWeak ? 0.05 : EFFORT_CHIP_TINT),
    color,
    textAlign: 'center',
  }
}
