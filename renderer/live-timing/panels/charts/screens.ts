export { LiveTimingLapChart } from './LiveTimingLapChart.tsx'
export { LiveTimingLapTimeChart } from './LiveTimingLapTimeChart.tsx'
export { LiveTimingRaceTrace } from './LiveTimingRaceTrace.tsx'
