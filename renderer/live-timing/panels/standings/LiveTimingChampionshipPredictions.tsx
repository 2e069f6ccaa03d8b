/*
 * Shows the predicted championship standings of drivers and teams in two tables. Both predictions
 * are ranked by `rankPredictions` and turned into rows of the same shape, in which only the name
 * cell differs. One table component then renders either kind and works out the places and points
 * gained from the standing itself.
 */
import EmojiEventsTwoTone from '@mui/icons-material/EmojiEventsTwoTone'
import { styled } from '@mui/material/styles'
import { memo, type ReactNode } from 'react'
import type { F1LiveTimingState, PredictedStanding } from '../../../../shared/liveTiming/state.ts'
import { driverName } from '../../../components/drivers/driverNames.ts'
import { PositionDiff } from '../../../components/timing/PositionDiff.tsx'
import { resolveTeamColor } from '../../../components/timing/teamColor.ts'
import { caption, figures } from '../../../components/timing/timingStyle.ts'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useSetupWindowState } from '../../../main_window/kit/useSetupWindowState.ts'
import { PanelHeader, PanelWindow } from '../PanelWindow.tsx'
import { PanelDriverTag } from '../panelDrivers.tsx'
import { rankPredictions } from './rankings.ts'

/**
 * The name arrives as finished markup, so the table needn't know whether a row is a driver or a
 * team.
 */
interface StandingRow {
  readonly key: string
  readonly name: ReactNode
  readonly standing: PredictedStanding
}

const TOPICS = ['ChampionshipPrediction', 'DriverList', 'SessionInfo'] as const

/**
 * With the fixed layout, widths come from the `col` elements and not from the content. The one
 * column without a width, the name, takes what is left and cuts long names off with an ellipsis.
 */
const Table = styled('table')(({ theme }) => ({
  flex: 'none',
  width: '100%',
  borderCollapse: 'collapse',
  tableLayout: 'fixed',
  fontSize: 14,
  '& th, & td': { height: 26, padding: '0 8px', textAlign: 'right' },
  '& thead th': { ...caption, height: 36, color: theme.palette.text.secondary, fontSize: 11 },
  '& thead th:first-of-type': {
    paddingLeft: 16,
    color: theme.palette.text.primary,
    fontSize: 13,
    textAlign: 'left',
  },
  '& tbody tr:nth-of-type(odd)': { backgroundColor: theme.palette.action.hover },
  '& td': figures,
  '& tbody th div': {
    display: 'flex',
    alignItems: 'center',
    gap: 10,
    fontWeight: 500,
    whiteSpace: 'nowrap',
  },
  '& tbody th span': { overflow: 'hidden', textOverflow: 'ellipsis' },
  '& tbody th i': { flex: 'none', width: 5, height: 18, borderRadius: 2 },
  '& .now': { color: theme.palette.text.secondary, fontWeight: 500 },
  // A narrow window keeps the driver's code readable beside the prediction.
  '@media (width < 480px)': { '& .now': { display: 'none' } },
  '& .gain': { paddingRight: 16, color: theme.palette.success.main },
}))

/**
 * Either drivers or teams are enough to show the panel. The two are merged merely to count keys,
 * and a missing prediction or half of one spreads to nothing.
 */
export function LiveTimingChampionshipPredictions() {
  useSetupWindowState('f1.live-timing.championship-predictions')
  return (
    <PanelWindow
      title="Championship Predictions"
      topics={TOPICS}
      isEmpty={({ ChampionshipPrediction: { Drivers, Teams } = {} }) =>
        Object.keys({ ...Drivers, ...Teams }).length === 0
      }
      empty={{
        Icon: EmojiEventsTwoTone,
        title: 'No predictions yet',
        reason: 'The standings are predicted during races and sprints only.',
      }}
    >
      {(state) => <Predictions state={state} />}
    </PanelWindow>
  )
}

const Predictions = memo(function Predictions({ state }: { state: F1LiveTimingState }) {
  const { colorCustomizations } = useConfig().config
  const { ChampionshipPrediction: prediction, DriverList: driverList } = state

  // The prediction can name a driver whom the session's list lacks. The row stays, with a note in
  // place of the name.
  const drivers = rankPredictions(prediction?.Drivers).map(([driverNumber, standing]) => ({
    key: driverNumber,
    standing,
    name: (
      <>
        <PanelDriverTag driverList={driverList} driverNumber={driverNumber} />
        <span>
          {driverList?.[driverNumber]
            ? driverName(driverList[driverNumber])
            : 'Not in this session'}
        </span>
      </>
    ),
  }))
  // A team without a `TeamName` goes by its key, both on screen and in the search for its colour.
  const teams = rankPredictions(prediction?.Teams).map(([key, standing]) => {
    const teamName = standing.TeamName ?? key
    // The colour is found through the drivers: the first one with exactly this team name supplies
    // it. Without a match it is undefined, and `resolveTeamColor` has just the name and the custom
    // colours to go by.
    const liveTimingColor = Object.values(driverList ?? {}).find(
      (driver) => driver.TeamName === teamName,
    )?.TeamColour
    const backgroundColor = resolveTeamColor({ teamName, liveTimingColor, colorCustomizations })
    return {
      key,
      standing,
      name: (
        <>
          <i style={{ backgroundColor }} />
          <span>{teamName}</span>
        </>
      ),
    }
  })

  return (
    <>
      <PanelHeader title="Championship predictions" state={state} />
      <Standings title="Drivers" rows={drivers} />
      <Standings title="Teams" rows={teams} />
    </>
  )
})

function Standings({ title, rows }: { title: string; rows: readonly StandingRow[] }) {
  if (rows.length === 0) return null
  // The `now` class must stay in step across the columns, the headings and the cells. In a narrow
  // window four columns are left: position, name, prediction and change. The title then spans the
  // first two, because the empty heading cell that sits above the names in a wide window is hidden
  // as well.
  return (
    <Table aria-label={title}>
      <colgroup>
        <col width={40} />
        <col width={48} className="now" />
        <col />
        <col width={48} className="now" />
        <col width={52} className="now" />
        <col width={96} />
        <col width={72} />
      </colgroup>
      <thead>
        <tr>
          <th colSpan={2}>{title}</th>
          <td className="now" />
          <th colSpan={2} className="now">
            Now
          </th>
          <th>Predicted</th>
          <th style={{ paddingRight: 16 }}>Change</th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ key, name, standing }) => {
          // `PredictedPoints` falls back to `CurrentPoints`, which must therefore be destructured
          // before it. A standing without predicted points thus shows no change rather than a loss
          // of all its points.
          const {
            CurrentPosition,
            PredictedPosition,
            CurrentPoints = 0,
            PredictedPoints = CurrentPoints,
          } = standing
          // From 100 to 118 points the cell reads `+18`. At 0 it stays empty.
          const gain = PredictedPoints - CurrentPoints
          // Positive when moving up: from 5th to 3rd gives 2. If either position is missing there
          // is nothing to compare, and 0 hides the marker.
          const placesGained =
            CurrentPosition && PredictedPosition ? CurrentPosition - PredictedPosition : 0
          return (
            <tr key={key}>
              <td>{PredictedPosition}</td>
              <td className="now">{placesGained !== 0 && <PositionDiff diff={placesGained} />}</td>
              <th scope="row">
                <div>{name}</div>
              </th>
              <td className="now">{CurrentPosition ? `P${CurrentPosition}` : '—'}</td>
              <td className="now">{CurrentPoints}</td>
              <td>{PredictedPoints}</td>
              <td className="gain">{gain !== 0 && `${gain > 0 ? '+' : '−'}${Math.abs(gain)}`}</td>
            </tr>
          )
        })}
      </tbody>
    </Table>
  )
}
