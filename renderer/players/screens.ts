export { PlayerV2 } from './PlayerV2.tsx'
