/*
 * Lays out one driver's card: identity and marks, optional telemetry, four lap and gap values, the
 * sectors and the tyres. Most of it comes from the driver's timing line, which the `marks` readers
 * turn into props for the value pills, and which also sets the data attributes that the root's
 * styles react to. The settings decide whether telemetry, wing badges and best sectors appear. The
 * card is memoised and holds no state of its own.
 */
import SportsScore from '@mui/icons-material/SportsScore'
import { alpha, styled } from '@mui/material/styles'
import { type ComponentProps, memo } from 'react'
import { FIRST_ACTIVE_AERO_SEASON } from '../../../shared/liveTiming/carChannels.ts'
import type { DriverTimingCore } from '../../../shared/liveTiming/driverTiming.ts'
import type { CarDataEntry } from '../../../shared/liveTiming/state.ts'
import { countedStints } from '../../../shared/liveTiming/stints.ts'
import { CarDataChannel, isTakenChequered } from '../../../shared/liveTiming/timingCodes.ts'
import { CardTimingValuePill } from '../../components/timing/CardTimingValuePill.tsx'
import { isInEliminationZone, isOut } from '../../components/timing/classification.ts'
import { DriverPositionTag } from '../../components/timing/DriverPositionTag.tsx'
import { ActiveAeroBadges, DrsBadge } from '../../components/timing/DrsBadge.tsx'
import { getPlacesGained, PositionDiff } from '../../components/timing/PositionDiff.tsx'
import { SectorBlock } from '../../components/timing/SectorBlock.tsx'
import * as marks from '../../components/timing/timingMarks.ts'
import { DIMMED_OPACITY } from '../../components/timing/timingStyle.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CardStints } from './CardStints.tsx'
import { CardTelemetry } from './CardTelemetry.tsx'

/**
 * The div's own `onClick` is left out because the card's callback takes a driver number, not an
 * event. The other div props are kept and reach the root element.
 */
export interface DriverCardProps extends DriverTimingCore, Omit<ComponentProps<'div'>, 'onClick'> {
  /** The car's entry in the frame to show. */
  readonly carData?: CarDataEntry
  /** How long that frame lasts, in milliseconds. */
  readonly carDataDuration?: number
  /**
   * Chooses between the DRS and the active aero badges. Without it the season counts as 0, which
   * gives the DRS badge.
   */
  readonly season?: number
  readonly highlighted?: boolean
  readonly dimmed?: boolean
  readonly onClick?: (driverNumber: string) => void
}

/**
 * The height has to be set: under `contain: 'strict'` the content doesn't count towards the card's
 * size, so the card would collapse without it.
 */
export const CARD_HEIGHT_PX = 76

/**
 * Stands for a sector without a best time while best sectors are shown; undefined means that they
 * are switched off. As a constant it stays the same object across renders, where a literal in the
 * JSX would be a new prop each time.
 */
const NO_BEST = {}

/**
 * The order of the state rules matters, since they are equally specific: a driver who is both
 * dimmed and out gets the later opacity of 0.45. Danger sets the background image and highlighting
 * the background colour, so both can be seen at once.
 */
const Card = styled('div')(({ theme: { palette, shape, transitions } }) => ({
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'space-between',
  gap: 10,
  height: CARD_HEIGHT_PX,
  paddingInline: 8,
  borderRadius: shape.borderRadius,
  backgroundColor: palette.mode === 'dark' ? 'rgba(255, 255, 255, 0.07)' : palette.background.paper,
  boxShadow: palette.mode === 'dark' ? undefined : `inset 0 0 0 1px ${palette.divider}`,
  // No value can then cost more than its own card's layout.
  contain: 'strict',
  userSelect: 'none',
  transition: transitions.create('opacity'),
  '&[data-danger="true"]': {
    backgroundImage: `linear-gradient(90deg, ${alpha(palette.error.main, 0.35)}, transparent 70%)`,
  },
  '&[data-highlighted="true"]': {
    backgroundColor: alpha(palette.info.main, 0.2),
    boxShadow: `inset 0 0 0 2px ${palette.info.main}`,
  },
  '&[data-dimmed="true"]': { opacity: DIMMED_OPACITY },
  '&[data-out="true"]': { opacity: 0.45, filter: 'grayscale(1)' },
  '& .identity': { flex: '0 0 98px', display: 'grid', gap: 6 },
  '& .plate': { zoom: 1.3, display: 'flex' },
  '& .marks': {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 18,
    zoom: 1.2,
  },
  '& .telemetry': { flex: '0 0 96px' },
  '& .summary': {
    flex: '0 0 188px',
    display: 'grid',
    gridAutoFlow: 'column',
    gridTemplate: 'auto auto / 1fr 1fr',
    // The rows stand well apart, so that a label is read with the value under it.
    gap: '7px 4px',
    alignSelf: 'stretch',
    alignContent: 'space-evenly',
    '& > *': { minWidth: 0 },
  },
  '& .sectors': {
    flex: '0 1 270px',
    minWidth: 0,
    display: 'grid',
    gridTemplateColumns: 'repeat(3, minmax(0, 1fr))',
    gap: 8,
  },
  '& .stints': { flex: '0 0 67px', paddingTop: 4 },
}))

/** The width that a card is designed for; it takes more, and is scaled down to fit less. */
export function getCardDesignWidth(showsTelemetry: boolean): number {
  // Only the sectors can shrink. With telemetry, the other columns (98 + 96 + 188 + 67), four gaps
  // of 10 and the padding of 16 take 505 of the 720 pixels and leave 215 for the sectors. Without
  // it they take 399 of 600 and leave 201. A change to a column's width belongs here too.
  return showsTelemetry ? 720 : 600
}

/** All about one driver at a glance. */
export const DriverCard = memo(function DriverCard({
  driverNumber,
  driver,
  timingData: line,
  timingStats,
  timingAppData,
  sessionPart,
  noEntries,
  sessionType,
  overallFastestLapTime,
  pitStops: _pitStops,
  carData,
  carDataDuration = 0,
  season = 0,
  highlighted,
  dimmed,
  onClick,
  ...display
}: DriverCardProps) {
  // `pitStops` is taken out of the props above so that it doesn't end up in `display`, which is
  // spread onto the element.
  const { config } = useConfig()
  // Undefined hides the mark, while a difference of 0 is still passed to it.
  const placesGained = getPlacesGained(line?.Position, timingAppData?.GridPos)
  // Both kinds of badge read this same channel; the season and a setting decide how its value is
  // understood.
  const wingChannel = carData?.Channels?.[CarDataChannel.DRS]
  const showsAero = config.telemetryShowAeroSOC && season >= FIRST_ACTIVE_AERO_SEASON
  const wings = showsAero ? <ActiveAeroBadges aero={wingChannel} /> : <DrsBadge drs={wingChannel} />

  // React writes boolean data attributes as the words "true" and "false", which is why the styles
  // compare with "true". `display` is spread last, so a caller's `aria-label` replaces the one set
  // here. In the marks, the chequered flag takes the place of the wing badges, and it shows even
  // with telemetry off.
  return (
    <Card
      role="group"
      aria-label={driver?.FullName ?? driverNumber}
      data-driver={driverNumber}
      data-highlighted={highlighted}
      data-dimmed={dimmed}
      data-out={isOut(line)}
      data-danger={isInEliminationZone(line, sessionPart, noEntries)}
      onClick={onClick && (() => onClick(driverNumber))}
      {...display}
    >
      <div className="identity">
        <div className="plate">
          <DriverPositionTag
            line={line?.Position}
            tla={driver?.Tla}
            teamColor={driver?.TeamColour}
            teamName={driver?.TeamName}
          />
        </div>
        <div className="marks">
          <span style={{ display: 'flex' }}>
            {placesGained !== undefined && <PositionDiff diff={placesGained} />}
          </span>
          {isTakenChequered(line?.Status ?? 0) ? (
            <SportsScore fontSize="small" titleAccess="Finished" />
          ) : (
            config.telemetryShowCarTelemetry && wings
          )}
        </div>
      </div>
      {config.telemetryShowCarTelemetry && (
        <div className="telemetry">
          <CardTelemetry carData={carData} durationMs={carDataDuration} />
        </div>
      )}
      <div className="summary">
        <CardTimingValuePill label="Last" type="last-lap-time" {...marks.readLastLap(line)} />
        <CardTimingValuePill
          label="Best"
          type="best-lap-time"
          {...marks.readBestLap(line, overallFastestLapTime)}
        />
        <CardTimingValuePill
          label="Interval"
          sessionType={sessionType}
          {...marks.readInterval(line, sessionPart)}
        />
        <CardTimingValuePill
          label="Gap"
          type="gap-to-leader"
          {...marks.readGap(line, sessionPart)}
        />
      </div>
      <div className="sectors">
        {marks.SECTOR_INDEXES.map((index) => (
          <SectorBlock
            key={index}
            sector={line?.Sectors?.[index]}
            best={
              config.telemetryShowBestSectors
                ? (timingStats?.BestSectors?.[index] ?? NO_BEST)
                : undefined
            }
          />
        ))}
      </div>
      <div className="stints">
        <CardStints stints={countedStints({ timingAppData, timingData: line, sessionType })} />
      </div>
    </Card>
  )
})
