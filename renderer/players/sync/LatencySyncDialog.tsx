/*
 * Shows the latency dialog, whose body reads the player at a fixed interval and renders from that
 * sample alone. The sample decides between the live and the recording layout: live adds the
 * latency rows, the engine's own rows and the jump button. Buttons act directly on the player or
 * call `sync`, and their effect on the values shows up with the next sample.
 */
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import Tooltip from '@mui/material/Tooltip'
import { type ReactNode, type SyntheticEvent, useLayoutEffect, useState } from 'react'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'
import { LatencyRow, LiveLatencyRows } from './LiveLatencyRows.tsx'

/**
 * Values on screen can lag behind the player by about this much.
 */
const SAMPLE_INTERVAL_MS = 200
/**
 * On narrow windows the 16px taken off the width leave room for the margins on both sides.
 */
const PAPER = {
  opacity: 0.94,
  my: 1,
  '@media (width < 400px)': { mx: 1, width: 'calc(100% - 16px)', maxWidth: 'none' },
}

/** What a page gives the sync button and its dialog, whichever engine plays. */
export interface SyncControls {
  /**
   * `undefined` until the engine exists. The dialog can be open by then: it shows the recording
   * layout, and its sync button still calls `sync`.
   */
  readonly player: SteerablePlayer | undefined
  /**
   * In seconds. The Reset button sets the target to this.
   */
  readonly defaultTargetLatency: number
  /** Starts a sync with this player as the leader. */
  readonly sync: () => void
  /** Further `LatencyRow`s for a live player, about what only its engine knows. */
  readonly engineRows?: ReactNode
}

interface LatencySyncDialogProps extends SyncControls {
  readonly open: boolean
  readonly onClose: () => void
}

/**
 * `open` goes to the dialog alone. The body doesn't get it, as it has no closed state to handle.
 */
export function LatencySyncDialog({ open, ...props }: LatencySyncDialogProps) {
  return (
    <Dialog
      open={open}
      onClose={props.onClose}
      fullWidth
      maxWidth="sm"
      scroll="body"
      // On the rest of the window, a press drags it and a double click makes it full screen.
      onMouseDown={stopPropagation}
      onDoubleClick={stopPropagation}
      slotProps={{ paper: { 'aria-label': 'Sync', sx: PAPER } }}
    >
      <DialogBody {...props} />
    </Dialog>
  )
}

/** It is mounted only while the dialog shows, so a closed dialog samples nothing. */
function DialogBody(props: Omit<LatencySyncDialogProps, 'open'>) {
  const { player, defaultTargetLatency, sync, engineRows, onClose } = props
  // The first render samples no player at all and so gets the values of a recording with
  // everything unknown. The layout effect replaces them before the browser paints, so this state
  // isn't seen when a live player is there.
  const [sample, setSample] = useState(() => takeSample(undefined))
  // A player may only be asked outside of rendering.
  useLayoutEffect(() => {
    // Without this first sample, the dialog would show the empty values until the timer fires.
    setSample(takeSample(player))
    const timer = setInterval(() => setSample(takeSample(player)), SAMPLE_INTERVAL_MS)
    // Runs when the dialog closes and when the player changes, so that an old timer can't
    // overwrite the samples of the new player.
    return () => clearInterval(timer)
  }, [player])

  return (
    <>
      <DialogContent sx={{ px: 1, py: 0 }}>
        <List dense>
          <LatencyRow title="Mode" description="Whether the player is in Live or VoD mode">
            {sample.isLive ? 'Live' : 'Video on Demand'}
          </LatencyRow>
          {sample.isLive && player && (
            <>
              <LiveLatencyRows {...sample} {...{ player, defaultTargetLatency }} />
              {engineRows}
            </>
          )}
        </List>
      </DialogContent>
      <DialogActions sx={{ flexWrap: 'wrap' }}>
        <Tooltip title="Read more about keyboard shortcuts to control latency">
          <IconButton
            href={websiteLink('/docs/usage/keyboard-shortcuts#controlling-the-target-live-latency')}
            {...opensOutside}
            sx={{ mr: 'auto' }}
          >
            <InfoOutlined fontSize="small" />
          </IconButton>
        </Tooltip>
        {sample.isLive && (
          <Tooltip
            describeChild
            title="This can be a bit buggy sometimes. If the latency jumps to close to 0s, try pressing it again, if the low latency state stays 'Suspended', pausing/playing (which you can do with spacebar) should re-engages it."
          >
            <Button color="error" onClick={() => player?.jumpToLive()}>
              Jump to Live
            </Button>
          </Tooltip>
        )}
        <Tooltip
          describeChild
          title={
            sample.isLive
              ? "Uses a live sync-server to retrieve per-player offsets (if available) and syncs all open players to this one, this isn't always perfect but usually gets you close"
              : 'Uses a sync-server to retrieve per-player offsets (if available) and syncs all open players to this one'
          }
        >
          <Button color="success" onClick={() => sync()}>
            {sample.isLive ? 'Live-Sync open players' : 'Sync open players'}
          </Button>
        </Tooltip>
        <Button onClick={onClose}>Close</Button>
      </DialogActions>
    </>
  )
}

/**
 * Reads everything in one go, so that a render never mixes values of different moments. A player
 * with its own compared measure is taken at its word, even when that is `undefined`; falling back
 * to the plain latency would compare two different measures. For other players the plain latency
 * is used, with 0 counted as unknown.
 */
function takeSample(player: SteerablePlayer | undefined) {
  const latency = player?.getLatency()
  return {
    isLive: player?.isLive() ?? false,
    latency,
    comparedLatency: player?.getComparedLatency
      ? player.getComparedLatency()
      : latency || undefined,
    targetLatency: player?.getTargetLatency(),
  }
}

/**
 * The dialog's elements are in a portal outside the page's markup, but React still passes their
 * events to the component's React ancestors. That is why they have to be stopped here.
 */
function stopPropagation(event: SyntheticEvent): void {
  event.stopPropagation()
}
