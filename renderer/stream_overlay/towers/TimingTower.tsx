/*
 * Draws a narrow table with a row for each car in order, showing its line or the word PIT, a strip
 * in the team's colour and the driver's code. A car is listed even when its driver or timing entry
 * is missing, and its row then falls back to defaults. Whether the car has finished, is out or is
 * in the elimination zone decides how the row looks.
 */
import { styled } from '@mui/material/styles'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import type { Driver, F1LiveTimingState, TimingLine } from '../../../shared/liveTiming/state.ts'
import { isTakenChequered } from '../../../shared/liveTiming/timingCodes.ts'
import { getDriversInOrder, isOut } from '../../components/timing/classification.ts'
import { teamColorOfDriver } from '../../components/timing/teamColor.ts'
import { isInDanger, useRowAnimation } from './towerRows.ts'

interface TimingTowerRowProps {
  readonly driverNumber: string
  /**
   * Without it the row has a black strip and no code.
   */
  readonly driver?: Driver
  readonly timingData?: TimingLine
  readonly sessionPart?: number
  readonly noEntries?: FeedList<number>
}

/**
 * Stands in for a missing position in the danger check alone; the number on screen comes from
 * `Line`.
 */
const LAST_POSITION = '20'
const SQUARE = 'rgba(255, 255, 255, 0.2)'
/**
 * Each gradient paints one corner triangle of a 14px tile. Shifted by half a tile, 7px, the
 * triangles join into squares, so the size and the offsets must change together.
 */
const CHEQUERED = {
  backgroundImage: [
    `linear-gradient(45deg, ${SQUARE} 25%, transparent 25%)`,
    `linear-gradient(-45deg, ${SQUARE} 25%, transparent 25%)`,
    `linear-gradient(45deg, transparent 75%, ${SQUARE} 75%)`,
    `linear-gradient(-45deg, transparent 75%, ${SQUARE} 75%)`,
  ].join(),
  backgroundSize: '14px 14px',
  backgroundPosition: '0 0, 0 7px, 7px -7px, -7px 0',
}

/**
 * CSS treats the height of a table row as a minimum, so the rows stretch when the table is taller
 * than their sum.
 */
const Tower = styled('table')(({ theme }) => ({
  width: '100%',
  height: '100%',
  borderCollapse: 'collapse',
  fontFamily: `'League Spartan', ${theme.typography.fontFamily}`,
  textAlign: 'center',
  '& tr': { height: 27 },
  '& td': { padding: 0 },
  '& .number': {
    minWidth: '4ch',
    fontWeight: 900,
    fontVariantNumeric: 'tabular-nums',
    backgroundColor: 'rgba(0, 0, 0, 0.9)',
  },
  '& .pit': {
    margin: 2,
    paddingBlock: 1,
    backgroundColor: 'rgba(255, 255, 255, 0.6)',
    color: '#000',
  },
  '& .team': { width: 6, minWidth: 6 },
  '& .code': { width: '100%', fontWeight: 'bold', backgroundColor: 'rgba(0, 0, 0, 0.8)' },
}))

/** The compact tower: running order, team colour and code. */
export function TimingTower({ state }: { state: F1LiveTimingState }) {
  const { Lines, SessionPart, NoEntries } = state.TimingData ?? {}
  return (
    <Tower className="rv-timing-tower">
      <tbody ref={useRowAnimation()}>
        {getDriversInOrder(state).map((driverNumber) => (
          <TimingTowerRow
            key={driverNumber}
            driverNumber={driverNumber}
            driver={state.DriverList?.[driverNumber]}
            timingData={Lines?.[driverNumber]}
            sessionPart={SessionPart}
            noEntries={NoEntries}
          />
        ))}
      </tbody>
    </Tower>
  )
}

function TimingTowerRow(props: TimingTowerRowProps) {
  const { driverNumber, driver, timingData, sessionPart, noEntries } = props
  const { Position = LAST_POSITION, Line, InPit, Status = 0 } = timingData ?? {}
  // A finished car gets the chequered ground and keeps its number, even when it is in the pit.
  const hasFinished = isTakenChequered(Status)
  const isDisabled = isOut(timingData)
  // `Position` is text and has its default by now, so a car without timing data is checked as
  // number 20.
  const isDanger = isInDanger(Number.parseInt(Position, 10), sessionPart, noEntries)
  return (
    <tr
      data-driver={driverNumber}
      style={{
        opacity: isDisabled ? 0.5 : 1,
        backgroundColor: isDanger ? 'rgb(255, 0, 0)' : 'rgba(0, 0, 0, 0.7)',
      }}
    >
      <td className="number" style={hasFinished ? CHEQUERED : undefined}>
        {InPit && !isDisabled && !hasFinished ? <div className="pit">PIT</div> : Line}
      </td>
      <td
        className="team"
        style={{ backgroundColor: driver?.TeamColour ? teamColorOfDriver(driver, []) : '#000' }}
      />
      <td className="code">{driver?.Tla}</td>
    </tr>
  )
}
