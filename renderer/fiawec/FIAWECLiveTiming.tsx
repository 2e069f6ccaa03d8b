/*
 * Draws the main FIA WEC timing window. The timing hook delivers the state and the delay, the
 * layouts hook the chosen set of columns, and both go down to the parts as props. A new delay
 * takes the opposite way: setDelay hands it to the bridge and not to local state, so delayMs
 * changes here when the hook reports it. Without a session the header is left out and an empty
 * state replaces the table, while the tabs and the toolbar remain.
 */
import Flag from '@mui/icons-material/Flag'
import MapIcon from '@mui/icons-material/Map'
import Timeline from '@mui/icons-material/Timeline'
import { useCallback, useState } from 'react'
import { FIAWEC_SERIES } from '../../shared/fiawec/state.ts'
import { DelayField } from '../components/timing-window/DelayField.tsx'
import { EditLiveTimingLayoutsButton } from '../components/timing-window/EditLiveTimingLayoutsButton.tsx'
import { LayoutTabs } from '../components/timing-window/LayoutTabs.tsx'
import { PopoutWindowsDialog } from '../components/timing-window/PopoutWindowsDialog.tsx'
import { TimingToolbar, ToolbarButtons } from '../components/timing-window/TimingToolbar.tsx'
import { useFieldRoom } from '../components/timing-window/useFieldRoom.ts'
import { useLayouts } from '../components/timing-window/useLayouts.ts'
import type { WindowTile } from '../components/timing-window/WindowTileListItem.tsx'
import { TimingPage } from '../main_window/frame/TimingPage.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { FIAWECTimingHeader } from './header/FIAWECTimingHeader.tsx'
import { RaceControlMessageList } from './RaceControlMessageList.tsx'
import { FIAWECTimingTable } from './table/FIAWECTimingTable.tsx'
import { defaultFiawecTimingTableColumns } from './table/fiawecColumns.ts'
import { useFIAWECTiming } from './useFIAWECTiming.ts'

/**
 * Defined outside the component, so the dialog is given the same array at each render.
 */
const fiawecPopoutWindowTiles: readonly WindowTile[] = [
  {
    key: 'lap-time-series',
    route: '/fiawec/live-timing/lap-time-series',
    Icon: Timeline,
    title: 'Lap time series',
    description: 'Every lap time set by each car',
  },
  {
    key: 'race-control',
    route: '/fiawec/live-timing/race-control',
    Icon: Flag,
    title: 'Race control',
    description: 'Flags, safety cars and session events',
  },
  {
    key: 'map',
    route: '/fiawec/live-timing/map',
    Icon: MapIcon,
    title: 'Track map',
    description: 'Live car positions around the circuit',
  },
]

/**
 * A single element for the module's lifetime, so this prop of LayoutTabs doesn't change when the
 * window renders again.
 */
const EDIT_LAYOUTS = <EditLiveTimingLayoutsButton />

/**
 * The window's hooks live in a component below TimingPage, so their updates don't render the frame
 * again.
 */
export function FIAWECLiveTiming() {
  return (
    <TimingPage>
      <TimingWindow />
    </TimingPage>
  )
}

function TimingWindow() {
  const { config } = useConfig()
  const { state, delayMs } = useFIAWECTiming(['session', 'raceControl'])
  const [layoutId, setLayoutId] = useState(0)
  // layoutId is merely the layout asked for; the tabs and the table follow activeLayout. That can
  // be undefined, or lack FIA WEC columns, and the default columns are used then.
  const { layouts, activeLayout } = useLayouts(FIAWEC_SERIES, layoutId)
  // Must follow the same condition as the message list further down, which takes its place in the
  // window when this setting is off.
  const room = useFieldRoom(!config.telemetryHideRCMInMain)

  // The setting gives the initial value alone. Changing it later neither opens nor closes a dialog
  // through this state.
  const [isDialogOpen, setIsDialogOpen] = useState(config.fiawecShowPopoutWindowDialogOnStart)
  // Both callbacks keep their identity, so a render caused by new timing data passes them on
  // unchanged.
  const openDialog = useCallback(() => setIsDialogOpen(true), [])
  const closeDialog = useCallback(() => setIsDialogOpen(false), [])

  return (
    <>
      {state.session && <FIAWECTimingHeader session={state.session} delayMs={delayMs} />}
      <LayoutTabs
        layouts={layouts}
        value={activeLayout?.id}
        onChange={setLayoutId}
        action={EDIT_LAYOUTS}
      />
      {state.session ? (
        <FIAWECTimingTable
          state={state}
          columns={activeLayout?.fiawecTableColumns ?? defaultFiawecTimingTableColumns}
          room={room}
        />
      ) : (
        <EmptyState
          title="No session active"
          description="There is no live FIA WEC session right now, please check back later."
        />
      )}
      {!config.telemetryHideRCMInMain && (
        <RaceControlMessageList
          variant="split"
          raceControlMessages={state.raceControl}
          timeZone={state.session?.race.timezone ?? undefined}
        />
      )}
      <DebugTreeOnKey
        isShownAtFirst={config.environment === 'development'}
        data={{ state, delay: delayMs }}
      />
      <TimingToolbar>
        <DelayField id="fiawec-delay" delayMs={delayMs} onChange={setDelay} />
        <ToolbarButtons onOpenWindows={openDialog} />
      </TimingToolbar>
      <PopoutWindowsDialog
        tiles={fiawecPopoutWindowTiles}
        settingKey="fiawecShowPopoutWindowDialogOnStart"
        open={isDialogOpen}
        onClose={closeDialog}
      />
    </>
  )
}

/** The store sends the new delay to every FIA WEC window, this one included. */
function setDelay(delayMs: number): void {
  // NaN || 0 is 0, so an entry that isn't a number is sent as no delay, while 30000 goes through
  // unchanged. The call isn't awaited.
  void window.f1rv.universalLiveTiming.setDelay(FIAWEC_SERIES, delayMs || 0)
}
