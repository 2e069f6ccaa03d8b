/*
 * Lists the cars that race control has named for track limits, with a count and a chip for each
 * lap deleted. The records come from getTrackLimitsRecords, already sorted by count and each with
 * its deletions by lap, so the order here is simply kept. The same call decides whether the window
 * is empty, and describe words each chip from whatever details the message gave.
 */
import RemoveRoadTwoTone from '@mui/icons-material/RemoveRoadTwoTone'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import { memo } from 'react'
import type { F1LiveTimingState } from '../../../../shared/liveTiming/state.ts'
import { driverName } from '../../../components/drivers/driverNames.ts'
import { figures } from '../../../components/timing/timingStyle.ts'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { PanelDriverTag } from '../panelDrivers.tsx'
import { type Deletion, getTrackLimitsRecords } from './trackLimits.ts'

const TOPICS = ['RaceControlMessages', 'DriverList', 'SessionInfo'] as const

/**
 * The class names are those that TrackLimits sets on its elements. The flag is a box split along
 * its diagonal into black and white, and the outline keeps both halves visible on a dark or a
 * light background.
 */
const Records = styled('ul')(({ theme }) => ({
  margin: 0,
  padding: 0,
  '& li': {
    display: 'grid',
    gap: 6,
    padding: theme.spacing(1, 2, 1.25),
    borderBottom: `1px solid ${theme.palette.divider}`,
  },
  '& .driver': { display: 'flex', alignItems: 'center', gap: 10, fontSize: 15, fontWeight: 500 },
  '& .count': { ...figures, marginLeft: 'auto', fontSize: 20 },
  '& .flag': {
    width: 24,
    height: 16,
    borderRadius: 2,
    background: 'linear-gradient(to bottom right, #000 50%, #fff 50%)',
    outline: `1px solid ${theme.palette.text.secondary}`,
  },
  '& .laps': { display: 'flex', flexWrap: 'wrap', gap: 4 },
  '& .laps span': {
    padding: '1px 7px',
    borderRadius: 4,
    backgroundColor: theme.palette.action.selected,
    fontSize: 12,
  },
}))

export function LiveTimingTrackLimits() {
  useSetupWindowState('f1.live-timing.track-limits')
  return (
    <PanelWindow
      title="Track Limits"
      topics={TOPICS}
      isEmpty={(state) => getTrackLimitsRecords(state.RaceControlMessages?.Messages).length === 0}
      empty={{
        Icon: RemoveRoadTwoTone,
        title: 'No laps deleted',
        reason: 'Laps that race control deletes for track limits appear here.',
      }}
    >
      {(state) => <TrackLimits state={state} />}
    </PanelWindow>
  )
}

const TrackLimits = memo(function TrackLimits({ state }: { state: F1LiveTimingState }) {
  // A car can be here for its flag alone, without a standing deletion. It then shows a count of 0
  // and no chips, and the window doesn't count as empty.
  const records = getTrackLimitsRecords(state.RaceControlMessages?.Messages)
  return (
    <>
      <PanelHeader title="Track limits" state={state} />
      <Records>
        {records.map(({ driverNumber, deletions, hasWarningFlag }) => (
          <li key={driverNumber}>
            <div className="driver">
              <PanelDriverTag driverList={state.DriverList} driverNumber={driverNumber} />
              {driverName(state.DriverList?.[driverNumber])}
              {hasWarningFlag && (
                <Tooltip title="Black and white flag">
                  <span role="img" className="flag" />
                </Tooltip>
              )}
              <span className="count">{deletions.length}</span>
            </div>
            <div className="laps">
              {deletions.map((deletion) => (
                <span key={deletion.id} title={deletion.time}>
                  {describe(deletion)}
                </span>
              ))}
            </div>
          </li>
        ))}
      </Records>
    </>
  )
})

/**
 * The time is used only where the lap is unknown; otherwise it is left to the chip's tooltip.
 */
function describe({ lap, turn, time }: Deletion): string {
  // Lap 9 and turn 4 give "Lap 9 · Turn 4". With neither lap nor turn, a time of 1:38.100 stands
  // alone.
  const details = [lap ? `Lap ${lap}` : time, turn && `Turn ${turn}`]
  // Missing details are dropped before joining, so no stray separator is left. With none at all
  // the text would be empty, hence the fallback.
  return details.filter(Boolean).join(' · ') || 'Lap deleted'
}
