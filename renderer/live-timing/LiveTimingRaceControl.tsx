/*
 * Lists the race control messages of the session being played, or a placeholder when there are
 * none. TimingPanel supplies the state for the chosen topics, and the list takes its messages and
 * time zone from it.
 */
import { listLength } from '../../shared/liveTiming/feedList.ts'
import { getTrackTimeZone } from '../components/timing/trackTime.ts'
import { NoRaceControlMessages, RaceControlPage } from '../main_window/frame/RaceControlPage.tsx'
import { useSetupWindowState } from '../main_window/kit/useSetupWindowState.ts'
import { TimingPanel } from './feed/TimingPanel.tsx'
import { RaceControlMessageList } from './race-control/RaceControlMessageList.tsx'

/**
 * SessionInfo is here only for the track's time zone; without it getTrackTimeZone would have no
 * session to read.
 */
const TOPICS = ['RaceControlMessages', 'SessionInfo'] as const

/** The messages of whatever session the timing window plays. It starts no feed itself. */
export function LiveTimingRaceControl() {
  useSetupWindowState('f1.live-timing.race-control')
  return (
    <RaceControlPage>
      <RaceControlPanel />
    </RaceControlPage>
  )
}

function RaceControlPanel() {
  return (
    <TimingPanel
      topics={TOPICS}
      isEmpty={(state) => listLength(state.RaceControlMessages?.Messages) === 0}
      empty={<NoRaceControlMessages />}
    >
      {({ state }) => (
        <RaceControlMessageList
          raceControlMessages={state.RaceControlMessages?.Messages}
          timeZone={getTrackTimeZone(state.SessionInfo)}
        />
      )}
    </TimingPanel>
  )
}
