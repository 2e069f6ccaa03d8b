export { LiveTimingChampionshipPredictions } from './LiveTimingChampionshipPredictions.tsx'
export { LiveTimingSectorsLeaderboard } from './LiveTimingSectorsLeaderboard.tsx'
export { LiveTimingSpeedtrapLeaderboard } from './LiveTimingSpeedtrapLeaderboard.tsx'
