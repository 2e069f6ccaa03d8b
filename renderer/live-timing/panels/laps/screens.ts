export { LiveTimingLapTimeSeries } from './LiveTimingLapTimeSeries.tsx'
export { LiveTimingTyreStints } from './LiveTimingTyreStints.tsx'
