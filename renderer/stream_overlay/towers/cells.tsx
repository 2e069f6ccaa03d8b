/*
 * Maps the overlay tower's column ids to cells: a component that draws the value, with an optional
 * alignment and minimum width. A cell's Content takes a whole OverlayRow as its props and picks
 * the fields it needs. Gap, lap and sector columns go through timeCell, which passes a reader's
 * MarkedTime on to Time for colouring; the other columns draw their own content. Because the table
 * is a Record over OverlayTowerColumn, a new column without a cell here fails the type check.
 */
import { styled } from '@mui/material/styles'
import type { ComponentType } from 'react'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import type { Driver, Stint, TimingAppLine, TimingLine } from '../../../shared/liveTiming/state.ts'
import { LapTimeText } from '../../components/timing/LapTimeText.tsx'
import { getPlacesGained, PositionDiff } from '../../components/timing/PositionDiff.tsx'
import { TyreIcon } from '../../components/timing/TyreIcon.tsx'
import {
  getPitStopCount,
  readBestLap,
  readGap,
  readInterval,
  readTimingValue,
} from '../../components/timing/timingMarks.ts'
import { useTimingStatusColors } from '../../components/timing/timingStatus.ts'
import { isUsedSet, TyreCompound } from '../../components/timing/tyreCompounds.ts'
import type { Alignment, OverlayTowerColumn } from './columns.ts'
import { OverlayDriverTag } from './OverlayDriverTag.tsx'

export interface OverlayRow {
  readonly driverNumber: string
  readonly driver: Driver
  readonly timingData: TimingLine
  readonly timingAppData: TimingAppLine
  /** Only the sets that were really driven on: see `countedStints`. */
  readonly stints: readonly Stint[]
  readonly sessionPart?: number
  readonly noEntries?: FeedList<number>
  readonly overallFastestLapTime?: string
  readonly teamColor: string
}

interface Cell {
  readonly Content: ComponentType<OverlayRow>
  readonly align?: Alignment
  readonly minWidth?: string
}

/**
 * The result of a timing reader, spread as the props of Time, so a renamed member has to change in
 * both places.
 */
interface MarkedTime {
  readonly value?: string
  readonly overallFastest?: boolean
  readonly personalFastest?: boolean
}

export const overlayTowerCells: Readonly<Record<OverlayTowerColumn, Cell>> = {
  driver_tag: {
    Content: ({ driver, timingData, teamColor }) => (
      <OverlayDriverTag line={timingData.Position} tla={driver.Tla} teamColor={teamColor} />
    ),
  },
  interval: timeCell((row) => readInterval(row.timingData, row.sessionPart), '6em'),
  gap_to_leader: timeCell((row) => readGap(row.timingData, row.sessionPart)),
  tire_compound: {
    align: 'center',
    // The last stint is the current set. Before the first counted stint the list is empty, at(-1)
    // is undefined and the compound falls back to UNKNOWN.
    Content: ({ stints }) => (
      <TyreIcon
        compound={stints.at(-1)?.Compound ?? TyreCompound.UNKNOWN}
        used={isUsedSet(stints.at(-1))}
        height={28}
        style={{ verticalAlign: 'middle' }}
      />
    ),
  },
  tire_age: { align: 'right', Content: ({ stints }) => stints.at(-1)?.TotalLaps ?? '?' },
  stops: {
    align: 'center',
    // Without counted stints the feed's own number is shown. The ?? keeps a real 0, so '?' stands
    // for a missing count and not for a car that hasn't stopped.
    Content: ({ timingData, stints }) =>
      stints.length > 0
        ? getPitStopCount(timingData, stints)
        : (timingData.NumberOfPitStops ?? '?'),
  },
  last_lap_time: timeCell((row) => readTimingValue(row.timingData.LastLapTime)),
  best_lap_time: timeCell((row) => readBestLap(row.timingData, row.overallFastestLapTime)),
  position_diff: {
    Content: ({ timingData, timingAppData: { GridPos } }) => {
      // The 0 stands in when no gain can be worked out. It goes unused without a grid position,
      // where the cell reads 'N/A'.
      const diff = getPlacesGained(timingData.Position, GridPos) ?? 0
      return GridPos ? <PositionDiff diff={diff} style={{ fontSize: 'inherit' }} /> : 'N/A'
    },
  },
  sector_1_time: sectorCell(0),
  sector_2_time: sectorCell(1),
  sector_3_time: sectorCell(2),
  laps_completed: { align: 'right', Content: ({ timingData }) => timingData.NumberOfLaps ?? '?' },
}

/**
 * The index counts from 0, so S1 reads Sectors[0]. This and timeCell must stay function
 * declarations: the table above calls them while the module loads, before a const down here would
 * have its value.
 */
function sectorCell(index: number): Cell {
  return timeCell((row) => readTimingValue(row.timingData.Sectors?.[index]))
}

function timeCell(read: (row: OverlayRow) => MarkedTime, minWidth = '7em'): Cell {
  return { align: 'right', minWidth, Content: (row) => <Time {...read(row)} /> }
}

const Pill = styled('span')(({ theme }) => ({
  display: 'inline-block',
  // The fill reaches into the cell's padding, so the digits stay under their header.
  margin: '0 -6px',
  padding: '1px 6px',
  borderRadius: 4 * Number(theme.shape.borderRadius),
}))

/**
 * The overall best wins when both flags are set, so the filled pill replaces the personal colour.
 * Without a value both styles are falsy, and the style ends up undefined.
 */
function Time({ value, overallFastest, personalFastest }: MarkedTime) {
  const colors = useTimingStatusColors()
  // The feed leaves best flags set on empty values.
  const overall = value &&
    overallFastest && { backgroundColor: colors.overallFastest, color: '#fff' }
  const personal = value && personalFastest && { color: colors.personalFastest }
  return (
    <Pill style={overall || personal || undefined}>
      <LapTimeText value={value} />
    </Pill>
  )
}
