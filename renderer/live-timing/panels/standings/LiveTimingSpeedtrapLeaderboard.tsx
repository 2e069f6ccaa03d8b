/*
 * Draws a window that ranks the drivers at each speed trap, one column per trap. PanelWindow
 * passes the live state to isEmpty and to the child, and both call rankSpeed over the same TRAPS.
 * The empty notice and the columns therefore agree: the notice needs every column to be empty, so
 * one measured speed is enough to show the board.
 */
import SpeedTwoTone from '@mui/icons-material/SpeedTwoTone'
import { memo } from 'react'
import type { F1LiveTimingState, SpeedTrap } from '../../../../shared/liveTiming/state.ts'
import { convertSpeed } from '../../../../shared/units.ts'
import { Speed } from '../../../components/timing/SpeedValue.tsx'
import { speedTrapLabels } from '../../../components/timing/speedTrapLabels.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { Leaderboard } from './Leaderboard.tsx'
import { rankSpeed } from './rankings.ts'

const TOPICS = ['TimingStats', 'DriverList', 'SessionInfo'] as const
/**
 * The columns stand in this order.
 */
const TRAPS: readonly SpeedTrap[] = ['I1', 'I2', 'FL', 'ST']

export function LiveTimingSpeedtrapLeaderboard() {
  useSetupWindowState('f1.live-timing.speedtrap-leaderboard')
  return (
    <PanelWindow
      title="Speed Trap Leaderboard"
      topics={TOPICS}
      isEmpty={(state) => TRAPS.every((trap) => rankSpeed(state, trap).length === 0)}
      empty={{
        Icon: SpeedTwoTone,
        title: 'No speeds yet',
        reason: "Each driver's top speeds appear here once they are measured.",
      }}
    >
      {(state) => <Speeds state={state} />}
    </PanelWindow>
  )
}

const Speeds = memo(function Speeds({ state }: { state: F1LiveTimingState }) {
  const { units } = useConfig().config
  // If the units leave 331.2 and 329.6 as they are, the gap is 331 − 329 = 2, not 1.6, so that it
  // agrees with the two numbers beside it.
  function describeGap(kph: number, bestKph: number): string {
    // The gap is that between the numbers on screen, which are rounded down.
    const gap = Math.floor(convertSpeed(bestKph, units)) - Math.floor(convertSpeed(kph, units))
    // Speeds that look equal on screen, the best one's own included, get no gap.
    return gap > 0 ? `−${gap}` : ''
  }
  return (
    <>
      <PanelHeader title="Top speeds" state={state} />
      <Leaderboard
        columns={TRAPS.map((trap) => ({
          title: speedTrapLabels[trap],
          ranking: rankSpeed(state, trap),
        }))}
        driverList={state.DriverList}
        renderValue={(kph) => <Speed kph={kph} />}
        describeGap={describeGap}
      />
    </>
  )
})
