export { LiveTimingInvestigations } from './LiveTimingInvestigations.tsx'
export { LiveTimingTrackLimits } from './LiveTimingTrackLimits.tsx'
