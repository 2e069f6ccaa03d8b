/*
 * Frames the team radio strip in a window and shows a notice until there is a clip to play.
 * Emptiness is judged by the strip's own getRadioClips, so captures without a path count as none
 * and the strip never opens with no buttons.
 */
import HeadsetMicTwoTone from '@mui/icons-material/HeadsetMicTwoTone'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import { PanelWindow } from '../panels/PanelWindow.tsx'
import { getRadioClips, TeamRadioStrip } from './TeamRadioStrip.tsx'

const TOPICS = ['TeamRadio', 'DriverList', 'SessionInfo'] as const

export function LiveTimingTeamRadio() {
  useSetupWindowState('f1.live-timing.team-radio')
  return (
    <PanelWindow
      title="Team radio"
      topics={TOPICS}
      isEmpty={(state) => getRadioClips(state.TeamRadio).length === 0}
      empty={{
        Icon: HeadsetMicTwoTone,
        title: 'No team radio yet',
        reason: 'Messages appear here as they are broadcast.',
      }}
    >
      {({ TeamRadio, DriverList, SessionInfo }) => (
        <TeamRadioStrip {...{ TeamRadio, DriverList, SessionInfo }} />
      )}
    </PanelWindow>
  )
}
