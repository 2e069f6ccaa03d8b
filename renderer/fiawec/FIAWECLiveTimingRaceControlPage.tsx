/*
 * Shows the race control messages in a window of their own, in the list's default variant and with
 * times in the race's time zone.
 */
import { NoRaceControlMessages, RaceControlPage } from '../main_window/frame/RaceControlPage.tsx'
import { RaceControlMessageList } from './RaceControlMessageList.tsx'
import { useFIAWECTiming } from './useFIAWECTiming.ts'

export function FIAWECLiveTimingRaceControlPage() {
  return (
    <RaceControlPage>
      <RaceControlPanel />
    </RaceControlPage>
  )
}

function RaceControlPanel() {
  const { raceControl, session } = useFIAWECTiming(['raceControl', 'session']).state
  // Covers both cases: no messages received yet, and an empty list.
  if (!raceControl?.length) {
    return <NoRaceControlMessages />
  }
  return (
    <RaceControlMessageList
      raceControlMessages={raceControl}
      timeZone={session?.race.timezone ?? undefined}
    />
  )
}
