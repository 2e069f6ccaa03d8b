/*
 * Shows the IndyCar timing window: session header, layout tabs, timing table and delay control.
 * The delay is local state that goes into the feed hook, and the state that comes back fills the
 * header and the table. The parts appear as their data does: the header needs a heartbeat, the
 * table any state at all. Once the feed has given up, an alert above the tabs offers a button to
 * start it again.
 */
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { INDYCAR_SERIES } from '../../shared/indycar/state.ts'
import { DelayField } from '../components/timing-window/DelayField.tsx'
import { EditLiveTimingLayoutsButton } from '../components/timing-window/EditLiveTimingLayoutsButton.tsx'
import { LayoutTabs } from '../components/timing-window/LayoutTabs.tsx'
import { TimingToolbar } from '../components/timing-window/TimingToolbar.tsx'
import { useLayouts } from '../components/timing-window/useLayouts.ts'
import { TimingPage } from '../main_window/frame/TimingPage.tsx'
import { DebugTreeOnKey } from '../main_window/kit/DebugTreeOnKey.tsx'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { useConfig } from '../main_window/kit/useConfig.tsx'
import { DEFAULT_DELAY_MS } from './feed/IndycarRealtimeFeed.ts'
import { useIndycarFeed } from './feed/useIndycarFeed.ts'
import { IndycarSessionHeader } from './IndycarSessionHeader.tsx'
import { maskApiKey } from './mobileCDN.ts'
import { IndycarTimingTable } from './table/IndycarTimingTable.tsx'

const EDIT_LAYOUTS = <EditLiveTimingLayoutsButton />
/**
 * One shared array, so that a missing layout doesn't hand the table a new reference on each
 * render.
 */
const NO_COLUMNS: readonly string[] = []

export function IndyCarLiveTiming() {
  return (
    <TimingPage>
      <TimingWindow />
    </TimingPage>
  )
}

/**
 * Holds the state below `TimingPage`, so a new timing state re-renders this component and not the
 * page around it. That matters because the feed can tick 30 times a second.
 */
function TimingWindow() {
  const { config } = useConfig()
  const [delayMs, setDelayMs] = useState(DEFAULT_DELAY_MS)
  const { state, configuration, hasGivenUp, tryAgain } = useIndycarFeed(delayMs)
  // Just the layout asked for. The tabs and the columns both use the `activeLayout` that comes
  // back for it, so the highlighted tab matches the table.
  const [layoutId, setLayoutId] = useState(0)
  const { layouts, activeLayout } = useLayouts(INDYCAR_SERIES, layoutId)
  // An empty list gives undefined, just as a missing one does, and the header is left out.
  const heartbeat = state?.heartbeats?.[0]

  return (
    <>
      {heartbeat && <IndycarSessionHeader heartbeat={heartbeat} />}
      {hasGivenUp && (
        <Alert
          severity="error"
          sx={{ m: 1 }}
          action={
            <Button color="inherit" size="small" onClick={tryAgain}>
              Try again
            </Button>
          }
        >
          The connection to IndyCar's live timing was lost, and Ravelton has stopped reconnecting.
        </Alert>
      )}
      <LayoutTabs
        layouts={layouts}
        value={activeLayout?.id}
        onChange={setLayoutId}
        action={EDIT_LAYOUTS}
      />
      {state ? (
        <IndycarTimingTable
          state={state}
          columns={activeLayout?.indycarTableColumns ?? NO_COLUMNS}
        />
      ) : (
        <EmptyState
          title="No data yet"
          description="Waiting for data to arrive, depending on if the session is live, and the delay configured, this may take some time."
        />
      )}
      <DebugTreeOnKey
        isShownAtFirst={config.environment === 'development'}
        data={{ state, apiConfiguration: maskApiKey(configuration) }}
      />
      <TimingToolbar>
        <DelayField id="indycar-delay" delayMs={delayMs} onChange={setDelayMs} />
      </TimingToolbar>
    </>
  )
}
