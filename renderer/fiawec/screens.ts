export { FIAWECLiveTiming } from './FIAWECLiveTiming.tsx'
export { FIAWECLiveTimingLapTimeSeriesPage } from './FIAWECLiveTimingLapTimeSeriesPage.tsx'
export { FIAWECLiveTimingRaceControlPage } from './FIAWECLiveTimingRaceControlPage.tsx'
export { FIAWECLiveTimingTrackMapPage } from './map/FIAWECLiveTimingTrackMapPage.tsx'
