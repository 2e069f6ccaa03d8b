/*
 * Shows each driver's best times in the three sectors, ranked side by side. Both the check for
 * emptiness and the columns use `rankSector`, so the panel counts as empty only while all three
 * rankings are.
 */
import TimerTwoTone from '@mui/icons-material/TimerTwoTone'
import { memo } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { Leaderboard } from './Leaderboard.tsx'
import { rankSector } from './rankings.ts'

const TOPICS = ['TimingStats', 'DriverList', 'SessionInfo'] as const
/**
 * Counted from 0 for the lookup; the titles add one.
 */
const SECTOR_INDEXES = [0, 1, 2]

export function LiveTimingSectorsLeaderboard() {
  useSetupWindowState('f1.live-timing.sectors-leaderboard')
  return (
    <PanelWindow
      title="Sectors Leaderboard"
      topics={TOPICS}
      isEmpty={(state) => SECTOR_INDEXES.every((index) => rankSector(state, index).length === 0)}
      empty={{
        Icon: TimerTwoTone,
        title: 'No sector times yet',
        reason: "Each driver's best sectors appear here once they are timed.",
      }}
    >
      {(state) => <Sectors state={state} />}
    </PanelWindow>
  )
}

/**
 * Gaps are measured from the sector's best, not from the driver ahead: 28.512 against a best of
 * 28.4 reads `+0.112`.
 */
const Sectors = memo(function Sectors({ state }: { state: F1LiveTimingState }) {
  return (
    <>
      <PanelHeader title="Best sectors" state={state} />
      <Leaderboard
        columns={SECTOR_INDEXES.map((index) => ({
          title: `Sector ${index + 1}`,
          ranking: rankSector(state, index),
        }))}
        driverList={state.DriverList}
        renderValue={(seconds) => seconds.toFixed(3)}
        describeGap={(seconds, best) => `+${(seconds - best).toFixed(3)}`}
      />
    </>
  )
})
