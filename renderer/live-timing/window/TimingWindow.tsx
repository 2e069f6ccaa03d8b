/*
 * Assembles the timing window from one engine view: the timing itself, the toolbar and the dialog
 * that offers further windows. The view's `state` and `clock` go down to the parts as props, while
 * the layout, the driver selection and the configuration come from hooks whose callbacks are
 * handed to the tabs, the field and the toolbar. A placeholder replaces the timing as a whole.
 * Toolbar and dialog stand outside both the placeholder and the error boundary, so they stay in
 * place when the timing can't be drawn.
 */
import { type ReactNode, useCallback, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import type { LiveTimingLayout } from '../../../shared/config/liveTimingLayouts.ts'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { sessionTypeFromSessionInfo } from '../../../shared/liveTiming/sessionInfo.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import { isRace } from '../../components/timing/timingStatus.ts'
import { getTrackTimeZone } from '../../components/timing/trackTime.ts'
import { EditLiveTimingLayoutsButton } from '../../components/timing-window/EditLiveTimingLayoutsButton.tsx'
import { LayoutTabs } from '../../components/timing-window/LayoutTabs.tsx'
import { PopoutWindowsDialog } from '../../components/timing-window/PopoutWindowsDialog.tsx'
import { TimingToolbar } from '../../components/timing-window/TimingToolbar.tsx'
import { useFieldRoom } from '../../components/timing-window/useFieldRoom.ts'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { UNLESS_TYPING } from '../../main_window/kit/hotkeyOptions.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { isRestoredWindow } from '../../main_window/kit/useSetupWindowState.ts'
import { LiveTimingUnavailable, UnreadableTiming } from '../feed/LiveTimingUnavailable.tsx'
import type { FieldProps } from '../fieldProps.ts'
import { DynamicGrid } from '../grid/DynamicGrid.tsx'
import { TimingHeader } from '../header/TimingHeader.tsx'
import { useSlowDrivers } from '../hooks/useSlowDrivers.ts'
import { RaceControlMessageList } from '../race-control/RaceControlMessageList.tsx'
import { TEAM_RADIO_HEIGHT_PX, TeamRadioStrip } from '../radio/TeamRadioStrip.tsx'
import { defaultF1TimingTableColumns } from '../table/f1Columns.ts'
import { TimingTable } from '../table/TimingTable.tsx'
import { F1ToolbarButtons } from './F1ToolbarButtons.tsx'
import { useCopyState } from './useCopyState.ts'
import { useDriverSelection } from './useDriverSelection.ts'
import { useF1Layouts } from './useF1Layouts.ts'
import { LiveTimingWindowCatalogue } from './windowCatalogue.ts'

interface TimingWindowProps {
  readonly view: EngineView
  /** Stands in the timing's place while the feed has nothing that may be shown. */
  readonly placeholder?: ReactNode
  /** The placeholder tells of a failure, in a dialog of its own. */
  readonly hasFailed?: boolean
  /** What steers the feed, for the toolbar. */
  readonly controls?: ReactNode
}

export const TIMING_WINDOW_TOPICS: readonly LiveTimingTopic[] = [
  'CarData',
  'DriverList',
  'ExtrapolatedClock',
  'LapCount',
  'RaceControlMessages',
  'SessionInfo',
  'TeamRadio',
  'TimingAppData',
  'TimingData',
  'TimingStats',
  'TrackStatus',
  'WeatherData',
]

/**
 * Created once for the module, so the tabs get the same `action` element on each render.
 */
const EDIT_LAYOUTS = <EditLiveTimingLayoutsButton />
const DebugTree = codeGroup(() => import('../../main_window/kit/DebugTree.tsx'))('DebugTree')

/** What the live and the replay page have in common. */
export function TimingWindow({ view, placeholder, hasFailed, controls }: TimingWindowProps) {
  const { config } = useConfig()
  const { state, clock } = view
  const { layouts, activeLayout, chooseLayout } = useF1Layouts()
  const { selection, toggleDriver, toggleFilter } = useDriverSelection()
  const copyState = useCopyState(view)
  // The topic's presence counts, not its content: a `TeamRadio` without messages still shows the
  // strip. The same flag decides about the height passed to useFieldRoom and about the strip
  // further down, and the two must agree.
  const showsRadio = config.telemetryTeamRadioEnabled && state.TeamRadio !== undefined
  const room = useFieldRoom(!config.telemetryHideRCMInMain, showsRadio ? TEAM_RADIO_HEIGHT_PX : 0)

  // The initial value is taken on the first render only, so a later change of the setting doesn't
  // open the dialog. The state records who opened it because a failed feed holds back the dialog
  // of the start, but not one that the user asked for.
  const [dialogOpenedBy, setDialogOpenedBy] = useState<'start' | 'user' | undefined>(
    // A setup brings the other windows along.
    config.telemetryShowPopoutWindowDialogOnStart && !isRestoredWindow() ? 'start' : undefined,
  )
  const openDialog = useCallback(() => setDialogOpenedBy('user'), [])
  const closeDialog = useCallback(() => setDialogOpenedBy(undefined), [])
  // The environment sets the starting value only; from then on the `d` key switches the tree.
  const [isDebugShown, setIsDebugShown] = useState(config.environment === 'development')
  useHotkeys('d', () => setIsDebugShown((isShown) => !isShown), UNLESS_TYPING)

  // Stays undefined while the feed has sent no `SessionInfo`.
  const sessionType = state.SessionInfo && sessionTypeFromSessionInfo(state.SessionInfo)
  const dimsSlowLaps = config.liveTimingHotLapDimming && !placeholder && !isRace(sessionType)
  // A hook has to run on every render, so the condition goes in as an argument; the call can't be
  // skipped.
  const slowDrivers = useSlowDrivers(state, clock, dimsSlowLaps)
  // Built even when a placeholder will be shown. That only creates elements: the parts mount, and
  // their hooks run, once `timing` is what the boundary below contains. Without any `Lines` the
  // notice takes the place of header, tabs and field alike.
  const timing = state.TimingData?.Lines ? (
    <>
      <TimingHeader state={state} clock={clock} />
      <LayoutTabs
        layouts={layouts}
        value={activeLayout.id}
        onChange={chooseLayout}
        action={EDIT_LAYOUTS}
      />
      <Field
        layout={activeLayout}
        state={state}
        clock={clock}
        room={room}
        selection={selection}
        onDriverClick={toggleDriver}
        slowDrivers={slowDrivers}
      />
      {showsRadio && (
        <TeamRadioStrip
          TeamRadio={state.TeamRadio}
          DriverList={state.DriverList}
          SessionInfo={state.SessionInfo}
        />
      )}
      {!config.telemetryHideRCMInMain && (
        <RaceControlMessageList
          variant="split"
          raceControlMessages={state.RaceControlMessages?.Messages}
          timeZone={getTrackTimeZone(state.SessionInfo)}
        />
      )}
    </>
  ) : (
    <LiveTimingUnavailable
      title="No session active"
      description="There is no timing data at this moment. It appears here as soon as there is."
    />
  )

  // The reset keys give the boundary a new try after an error: on another state, on another
  // layout, and when the placeholder comes or goes. The placeholder counts as a boolean there,
  // since a parent may create a new element on each render, which would look like a change every
  // time.
  return (
    <>
      <ErrorBoundary
        fallback={<UnreadableTiming />}
        resetKeys={[state, activeLayout.id, !placeholder]}
      >
        {placeholder ?? timing}
      </ErrorBoundary>
      {isDebugShown && <DebugTree data={{ state, delay: view.delay }} />}
      {/* A replay's controls come after its load, when the bar has long slid away: it starts anew. */}
      <TimingToolbar key={controls ? 'with-controls' : 'bare'}>
        {controls}
        <F1ToolbarButtons
          selection={selection}
          onToggleFilter={toggleFilter}
          onCopyState={copyState}
          onOpenWindows={openDialog}
        />
      </TimingToolbar>
      <PopoutWindowsDialog
        tiles={LiveTimingWindowCatalogue.filter(({ isOffered }) => isOffered?.(config) ?? true)}
        settingKey="telemetryShowPopoutWindowDialogOnStart"
        open={dialogOpenedBy === 'user' || (dialogOpenedBy === 'start' && !hasFailed)}
        onClose={closeDialog}
      />
    </>
  )
}

/**
 * Splits `layout` off and passes the remaining props unchanged to the grid or the table, so both
 * must accept the same FieldProps.
 */
function Field({ layout, ...field }: FieldProps & { layout: LiveTimingLayout }) {
  if (layout.type === 'dynamic-grid') return <DynamicGrid {...field} />
  // An empty column list is treated like a missing one, because a length of 0 is falsy; the table
  // then gets the default columns.
  const columns = layout.tableColumns?.length ? layout.tableColumns : defaultF1TimingTableColumns
  return <TimingTable columns={columns} {...field} />
}
