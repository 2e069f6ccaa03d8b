/*
 * Shows what a customisation affects by drawing the real timing components with sample data.
 * `drawSample` wraps the type and colour in a temporary entry and looks the type up in one table
 * after another; each table belongs to a component and says which of its states that type colours.
 * The first hit decides the sample, and types without one get a short notice. Nothing is read from
 * or written to the configuration, so a colour can be previewed before it is stored.
 */
import Box from '@mui/material/Box'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../../shared/config/colorCustomizations.ts'
import { SessionType } from '../../../../shared/liveTiming/sessionInfo.ts'
import { racingSeriesColorCustomizations } from '../../../../shared/series.ts'
import { SeriesLabel } from '../../../components/series/SeriesLabel.tsx'
import {
  CardTimingValuePill,
  cardTimingStatusByColorCustomization,
} from '../../../components/timing/CardTimingValuePill.tsx'
import { DriverPositionTag } from '../../../components/timing/DriverPositionTag.tsx'
import {
  IndycarTyreIcon,
  indycarTyreByColorCustomization,
} from '../../../components/timing/IndycarTyreIcon.tsx'
import { segmentStatusesByColorCustomization } from '../../../components/timing/MiniSectorBars.tsx'
import { SectorBlock } from '../../../components/timing/SectorBlock.tsx'
import {
  TrackStatusBadge,
  trackStatusByColorCustomization,
} from '../../../components/timing/TrackStatusBadge.tsx'
import { TyreIcon } from '../../../components/timing/TyreIcon.tsx'
import { tyreCompoundByColorCustomization } from '../../../components/timing/tyreCompounds.ts'
import { CircleOfDoomPreview } from './CircleOfDoomPreview.tsx'

const SAMPLE_LAP_TIME = '1:38.483'
/** Mini-sectors of every kind, to compare the chosen colour with. */
const SAMPLE_SEGMENT_STATUSES = [0, 0, 0, 2048, 2049, 2051, 2052, 2068, 2064]

/**
 * These types share one picture, which contains all the parts they can colour.
 */
const CIRCLE_OF_DOOM_TYPES = new Set([
  ColorCustomizationType.CIRCLE_OF_DOOM_PIT_WINDOW,
  ColorCustomizationType.CIRCLE_OF_DOOM_RING,
  ColorCustomizationType.CIRCLE_OF_DOOM_MARKERS,
  ColorCustomizationType.CIRCLE_OF_DOOM_TEXT,
  ColorCustomizationType.CIRCLE_OF_DOOM_SELECTED_DRIVER,
])

/** A sample of what a type of customisation changes, drawn in `color`. */
export function ColorCustomizationPreview({
  type,
  color,
}: {
  type: ColorCustomizationType
  color: string
}) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 2, fontSize: 18 }}>
      {drawSample({ type, colorHex: color })}
    </Box>
  )
}

/**
 * The order of the tests matters if a type occurs in more than one table, since the first match
 * returns. A new type needs an entry in one of these tables or a test of its own here to get a
 * sample.
 */
function drawSample(entry: ColorCustomization): ReactNode {
  const { type, colorHex } = entry
  // Components that take a list of customisations get just this entry, so the user's stored ones
  // don't influence the sample.
  const colored = { colorCustomizations: [entry] }
  // The tables are partial: a type that is missing gives undefined and falls through to the next
  // test. The comma after `Value` lets a TSX file parse this as a generic function and not as a
  // tag.
  const lookUp = <Value,>(table: Partial<Record<ColorCustomizationType, Value>>) => table[type]

  if (type === ColorCustomizationType.TEAM)
    return <DriverPositionTag line={1} tla="TLA" teamColor={colorHex} />

  const compound = lookUp(tyreCompoundByColorCustomization)
  if (compound) {
    // Team and tyre samples take the colour directly as a prop, unlike the components below that
    // search a list of customisations.
    const tyre = { compound, height: 24, colorOverride: colorHex }
    return (
      <>
        <TyreIcon {...tyre} />
        <TyreIcon {...tyre} used />
      </>
    )
  }

  const indycarTyre = lookUp(indycarTyreByColorCustomization)
  if (indycarTyre)
    return <IndycarTyreIcon compound={indycarTyre} height={24} colorOverride={colorHex} />

  const segmentStatuses = lookUp(segmentStatusesByColorCustomization)
  // A table value can be a single status or a list of them; `[x].flat()` makes a list of either,
  // so 5 becomes [5] and [5, 6] stays [5, 6].
  if (segmentStatuses) return <SectorSample entry={entry} statuses={[segmentStatuses].flat()} />

  const status = lookUp(cardTimingStatusByColorCustomization)
  if (status) {
    // Apart from 'withinDRS', the status name doubles as the name of the pill's flag, so
    // 'personalFastest' would become `personalFastest: true`. For 'withinDRS' no flag is set, and
    // the pill gets a gap of 0.894 in a race session instead.
    const pill =
      status === 'withinDRS'
        ? { label: 'Gap', value: '0.894' }
        : { label: 'Last', value: SAMPLE_LAP_TIME, [status]: true }
    return <CardTimingValuePill sessionType={SessionType.RACE} {...pill} {...colored} />
  }

  const trackStatus = lookUp(trackStatusByColorCustomization)
  if (trackStatus) return <TrackStatusBadge trackStatus={{ Status: trackStatus }} {...colored} />

  const series = lookUp(racingSeriesColorCustomizations)
  if (series) return <SeriesLabel series={series} {...colored} />

  if (CIRCLE_OF_DOOM_TYPES.has(type)) return <CircleOfDoomPreview entry={entry} />
  return <Typography color="textDisabled">(no preview available)</Typography>
}

function SectorSample({
  entry,
  statuses,
}: {
  entry: ColorCustomization
  statuses: readonly number[]
}) {
  // Both flags are false for the other mini-sector types, which then show the sector block without
  // the extra "Best" pill.
  const personalFastest = entry.type === ColorCustomizationType.PERSONAL_BEST
  const overallFastest = entry.type === ColorCustomizationType.OVERALL_BEST
  // The statuses that the chosen type colours come first, followed by the nine fixed ones. A type
  // with one status thus gives ten mini-sectors.
  const sector = {
    Value: '38.483',
    PersonalFastest: personalFastest,
    OverallFastest: overallFastest,
    Status: 0,
    Stopped: false,
    Segments: [...statuses, ...SAMPLE_SEGMENT_STATUSES].map((Status) => ({ Status })),
  }
  return (
    <>
      <SectorBlock sector={sector} colorCustomizations={[entry]} />
      {(personalFastest || overallFastest) && (
        <CardTimingValuePill
          label="Best"
          value={SAMPLE_LAP_TIME}
          personalFastest={personalFastest}
          overallFastest={overallFastest}
          colorCustomizations={[entry]}
        />
      )}
    </>
  )
}
