export { LiveTiming } from './LiveTiming.tsx'
export { LiveTimingRaceControl } from './LiveTimingRaceControl.tsx'
export { ReplayLiveTiming } from './ReplayLiveTiming.tsx'
