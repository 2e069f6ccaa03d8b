/*
 * Shows the lap times of the cars in a grid that fills the window, or an empty state as long as
 * there is no session or no car has a lap. The series from useLapTimeSeries are reshaped into the
 * grid's own car format, and each lap is drawn with a mark looked up from its state.
 */
import Timeline from '@mui/icons-material/Timeline'
import { memo, useMemo } from 'react'
import { type FIAWECLapTimeSeries, FIAWECSectorStatus } from '../../shared/fiawec/state.ts'
import { LapGrid } from '../components/lap-grid/LapGrid.tsx'
import { LapGridTime, type LapMark } from '../components/lap-grid/LapGridTime.tsx'
import { PageLayout } from '../main_window/frame/PageLayout.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useDocumentTitle } from '../main_window/kit/useDocumentTitle.ts'
import { useFIAWECTiming } from './useFIAWECTiming.ts'
import { useLapTimeSeries } from './useLapTimeSeries.ts'

/**
 * A state without an entry gives undefined, so its lap is drawn with no mark.
 */
const MARKS: Readonly<Partial<Record<FIAWECSectorStatus, LapMark>>> = {
  [FIAWECSectorStatus.OVERALL_BEST]: 'overallBest',
  [FIAWECSectorStatus.PERSONAL_BEST]: 'personalBest',
  [FIAWECSectorStatus.INVALID]: 'invalid',
}

export function FIAWECLiveTimingLapTimeSeriesPage() {
  useDocumentTitle('Lap Time Series — Ravelton')
  const { session } = useFIAWECTiming(['session']).state
  const cars = useLapTimeSeries()
  // Cars can be listed before they have a lap, so the length of the list alone would show an empty
  // grid.
  if (session && cars.some(({ laps }) => laps.length > 0)) {
    // The grid fills the window and would cover the page's footer, which the keyboard could still reach.
    return <FIAWECLapTimeSeriesTable cars={cars} />
  }
  return (
    <PageLayout title="Lap time series" hideSidebar hideNavbar hideTitle hideTokenExpiredDialog>
      <EmptyState
        icon={<Timeline color="warning" fontSize="large" />}
        title="No lap times yet"
        description="Make sure the main live timing is open. Once cars start crossing the line, their lap times appear here."
      />
    </PageLayout>
  )
}

/**
 * Memoised, so a session update that leaves the cars array itself unchanged doesn't render the
 * grid again.
 */
const FIAWECLapTimeSeriesTable = memo(function FIAWECLapTimeSeriesTable({
  cars,
}: {
  cars: readonly FIAWECLapTimeSeries[]
}) {
  // Keyed by lap number, not by index, so a gap stays visible: laps 1 and 3 leave 2 without an
  // entry. If a number occurs twice, the later lap wins.
  const gridCars = useMemo(
    () =>
      cars.map((car) => ({
        key: String(car.pid),
        number: String(car.carNumber ?? ''),
        color: car.classColor,
        code: car.driverShort ?? undefined,
        laps: new Map(car.laps.map((lap) => [lap.lapNumber, lap])),
      })),
    [cars],
  )
  return (
    <LapGrid
      cars={gridCars}
      renderLap={(lap) => <LapGridTime timeMs={lap.lapTimeMillis} mark={MARKS[lap.state]} />}
    />
  )
})
