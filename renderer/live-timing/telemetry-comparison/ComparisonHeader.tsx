/*
 * Builds the heading above the comparison charts: a title, one legend entry for each lap and the
 * notes. The notes are computed once and shown in one of two ways, written out beside the title
 * for a screenshot or collected behind an icon in a window. A lap that `partial` marks as
 * unfinished changes two places: its legend entry says "in progress", and the line below names the
 * driver and how much is completed.
 */
import Box from '@mui/material/Box'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { PropsWithChildren, ReactNode } from 'react'
import { memo } from 'react'
import type { Units } from '../../../shared/config/enumerations.ts'
import { DriverTag } from '../../components/drivers/DriverTag.tsx'
import { TyreBadge } from '../../components/timing/TyreBadge.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { tabularNumbersStyle } from '../tabularNumbersStyle.ts'
import type { ComparisonAnalysis } from './analysis.ts'
import { formatTenthsLapTime } from './format.ts'
import type { BySide, ComparisonSide, Side } from './lapVocabulary.ts'
import { SIDES } from './lapVocabulary.ts'
import { HeaderNotesIcon } from './notes/LapNotes.tsx'
import { buildHeaderNotes } from './notes/noteTexts.ts'
import { LineSample } from './tags.tsx'

interface ComparisonHeaderProps {
  readonly analysis: ComparisonAnalysis
  readonly colors: BySide<string>
  readonly pitColor: string
  readonly sessionLabel: string | undefined
  readonly units: Units
  /**
   * Chooses between written notes and the icon. It also drops the reserved 22px of the second
   * line, since nothing appears later in a still image.
   */
  readonly forScreenshot: boolean
  readonly notesIcon: ReactNode
}

/**
 * The gap is 2px between wrapped lines and 16px between neighbours. Rows are nested, so the title
 * and the legend can each wrap on their own.
 */
const WrappingRow = styled('div')({
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: '2px 16px',
})

/** Title, legend and notes on the laps. The children are the buttons after the legend. */
export function ComparisonHeader(props: PropsWithChildren<ComparisonHeaderProps>) {
  const { analysis, colors, pitColor, sessionLabel, units, forScreenshot } = props
  const { comparison, sides, labels, partial } = analysis
  // The text of a note is also its React key in a screenshot, so no two notes may read the same.
  const notes = buildHeaderNotes(analysis, units)
  // Empty once both laps are finished, which hides the progress text. With both running, the names
  // are joined by "and" and share a single percentage: a coverage of 0.426 reads "43% completed".
  const running = SIDES.filter((side) => partial[side]).map((side) => labels[side])

  return (
    <header>
      <WrappingRow>
        <WrappingRow style={{ flex: '1 1 240px' }}>
          <Typography variant="h5" component="h1" sx={displayHeading}>
            {buildTitle(sides, sessionLabel)}
          </Typography>
          {forScreenshot &&
            notes.map((note) => (
              <Typography
                key={note}
                variant="caption"
                color="textSecondary"
                style={tabularNumbersStyle}
              >
                {note}
              </Typography>
            ))}
        </WrappingRow>
        <WrappingRow style={{ justifyContent: 'flex-end' }}>
          {SIDES.map((side) => (
            <LegendEntry
              key={side}
              side={side}
              lap={sides[side]}
              color={colors[side]}
              pitColor={pitColor}
              measuredMs={partial[side] ? undefined : comparison[side].lapTimeMs}
            />
          ))}
          {props.children}
        </WrappingRow>
      </WrappingRow>
      {/* In a window this line keeps its height, so that the charts don't jump when a note appears. */}
      <WrappingRow
        style={{
          justifyContent: 'space-between',
          minHeight: forScreenshot ? 0 : 22,
          paddingRight: 5,
        }}
      >
        <Typography
          variant="caption"
          component="p"
          color="textSecondary"
          style={tabularNumbersStyle}
        >
          {running.length > 0 && (
            <>
              {running.join(' and ')} still on this lap,{' '}
              <Typography variant="inherit" component="span" color="textDisabled">
                {Math.round(comparison.coverage * 100)}% completed{' '}
              </Typography>
            </>
          )}
          {!forScreenshot && notes.length > 0 && <HeaderNotesIcon notes={notes} />}
        </Typography>
        {props.notesIcon}
      </WrappingRow>
    </header>
  )
}

/**
 * Names the driver only if both laps are by the same car. For a driver labelled ABC, laps 12 and
 * 15 give "ABC lap 12 vs lap 15"; for two cars it is "Lap 12 vs lap 15", or just "Lap 12" if both
 * are on that lap.
 */
function buildTitle({ reference, comparison }: BySide<ComparisonSide>, sessionLabel?: string) {
  const isSameLap = reference.lap === comparison.lap
  const opening =
    reference.driverNumber === comparison.driverNumber ? `${reference.label} lap` : 'Lap'
  const laps = isSameLap
    ? `Lap ${reference.lap}`
    : `${opening} ${reference.lap} vs lap ${comparison.lap}`
  // A session label goes in front, as in "Race — Lap 12". Without one, a lone lap number would say
  // too little, so "telemetry" is added; a title with two laps stays as it is.
  if (sessionLabel) return `${sessionLabel} — ${laps}`
  return isSameLap ? `${laps} telemetry` : laps
}

interface LegendEntryProps {
  readonly side: Side
  readonly lap: ComparisonSide
  readonly color: string
  readonly pitColor: string
  /** Absent while the lap is running. */
  readonly measuredMs: number | undefined
}

/**
 * `lap` is the only object among the props, so the memo holds only as long as the same description
 * object is passed in again.
 */
const LegendEntry = memo(function LegendEntry(props: LegendEntryProps) {
  const { side, color, pitColor, measuredMs } = props
  const { label, driverNumber, lap, lapTime, pit, tyre } = props.lap
  // The header leaves out `measuredMs` for a partial lap, and that alone decides the state. A
  // running lap therefore reads "in progress" even if a published time is already there.
  const isRunning = measuredMs === undefined
  // For a finished lap the published time takes precedence, and the measured one is formatted only
  // if there is none. Times of in and out laps are dimmed like those in progress, as they don't
  // compare with a normal lap.
  return (
    <Box
      role="group"
      aria-label={`${side} lap`}
      sx={{
        display: 'flex',
        flex: 'none',
        alignItems: 'center',
        gap: 0.75,
        fontSize: 13,
        ...tabularNumbersStyle,
      }}
    >
      <LineSample side={side} color={color} width={18} />
      <DriverTag tla={label} driverNumber={driverNumber} color={color} />
      {lap !== undefined && <b>L{lap}</b>}
      {pit && (
        <Label size="small" customColor={pitColor}>
          {pit} lap
        </Label>
      )}
      {tyre && <TyreBadge tyre={tyre} />}
      <Typography variant="inherit" color={isRunning || pit ? 'textDisabled' : 'textSecondary'}>
        {isRunning ? 'in progress' : (lapTime ?? formatTenthsLapTime(measuredMs))}
      </Typography>
    </Box>
  )
})
