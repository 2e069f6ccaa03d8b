export { LiveTimingRadioTranscriptions } from './LiveTimingRadioTranscriptions.tsx'
export { LiveTimingTeamRadio } from './LiveTimingTeamRadio.tsx'
