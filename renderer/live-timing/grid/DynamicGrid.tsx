/*
 * Joins the timing state with the current frame of car data into the props of each driver's card,
 * and sizes the cards to the window. `arrangeCards` turns the driver count and the room into a row
 * count, a zoom and a card height: the rows go to the grid's template, the other two into one
 * style object that the cards share. The list from `getDriversInOrder` sets the cards' order and
 * is also what `useRowMotion` gets.
 */
import { styled } from '@mui/material/styles'
import { useMemo } from 'react'
import { getOverallFastestLapTime, readDriver } from '../../../shared/liveTiming/driverTiming.ts'
import { seasonFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import { getDriversInOrder, isHighlighted } from '../../components/timing/classification.ts'
import { useRowMotion } from '../../components/timing-window/table/useRowMotion.ts'
import type { Room } from '../../components/timing-window/table/useTableFit.ts'
import { moveInList } from '../../main_window/kit/moveInList.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import type { FieldProps } from '../fieldProps.ts'
import { useCarDataFrame } from '../hooks/useCarDataFrame.ts'
import { CARD_HEIGHT_PX, DriverCard, getCardDesignWidth } from './DriverCard.tsx'

const GAP_PX = 4
/** Cards are made this much smaller before the second column is given up. */
const MIN_TWO_COLUMN_ZOOM = 0.8
const MAX_ZOOM = 2
const MAX_CARD_HEIGHT_PX = 90

const moveInCards = moveInList('[data-driver]')

/**
 * Column flow fills the given rows before it starts another column, so the row count set inline is
 * what decides how many columns appear.
 */
const Grid = styled('div')({
  display: 'grid',
  gridAutoFlow: 'column',
  gridAutoColumns: 'minmax(0, 1fr)',
  gap: GAP_PX,
  paddingInline: GAP_PX,
})

/** A card for every driver, read downwards, in as many columns as the window has room for. */
export function DynamicGrid({ state, clock, selection, room, ...props }: FieldProps) {
  const showsTelemetry = useConfig().config.telemetryShowCarTelemetry
  // With telemetry switched off no entries reach the hook, though it is still called, as hooks
  // must be on each render.
  const frame = useCarDataFrame(showsTelemetry ? state.CarData : undefined, clock)
  const drivers = getDriversInOrder(state, selection)
  const gridRef = useRowMotion<HTMLDivElement>(drivers)
  const overallFastestLapTime = getOverallFastestLapTime(state)
  const season = Number(seasonFromSessionInfo(state.SessionInfo))

  const { rows, zoom, height } = arrangeCards(
    drivers.length,
    getCardDesignWidth(showsTelemetry),
    room,
  )
  const cardStyle = useMemo(() => ({ zoom, height, cursor: 'pointer' }), [zoom, height])

  return (
    <Grid
      ref={gridRef}
      onKeyDown={moveInCards}
      style={{ gridTemplateRows: `repeat(${rows}, auto)` }}
    >
      {drivers.map((driverNumber, index) => {
        const timing = readDriver(state, overallFastestLapTime, driverNumber)
        return (
          // The wrapper moves and the card is zoomed: a zoomed element would move too far.
          <div key={driverNumber}>
            <DriverCard
              {...timing}
              carData={frame?.frame.Cars?.[driverNumber]}
              carDataDuration={frame?.duration}
              season={season}
              highlighted={isHighlighted(driverNumber, selection)}
              dimmed={props.slowDrivers?.includes(driverNumber)}
              onClick={props.onDriverClick}
              tabIndex={index === 0 ? 0 : -1}
              style={cardStyle}
            />
          </div>
        )
      })}
    </Grid>
  )
}

function arrangeCards(count: number, designWidth: number, { width, height }: Room) {
  // Two columns need 1.6 design widths: at a design width of 400 that is 640 px, where each card
  // gets 320 px and a zoom of 0.8.
  const columns = count > 1 && width >= 2 * designWidth * MIN_TWO_COLUMN_ZOOM ? 2 : 1
  // At least one row, so that an empty list neither divides the height by zero nor yields an
  // invalid `repeat(0, auto)`.
  const rows = Math.max(Math.ceil(count / columns), 1)
  // Cards may be scrolled to, but are never made smaller to fit the height.
  const rowPx = Math.max(height / rows - GAP_PX, CARD_HEIGHT_PX)
  const zoom = Math.min(width / columns / designWidth, rowPx / CARD_HEIGHT_PX, MAX_ZOOM)
  // The height is in pixels before zooming, hence the division: a 96 px row at zoom 1.2 gives 80,
  // and at zoom 1 gives 96, cut to 90.
  return { rows, zoom, height: Math.min(Math.floor(rowPx / zoom), MAX_CARD_HEIGHT_PX) }
}
