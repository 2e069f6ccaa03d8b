/*
 * Shows one of the compared players, or a camera-off icon while its stream has no source. The
 * player's instance goes up to the page through a callback and to the debug overlay through a ref.
 * Each newly loaded instance also starts a short wait, after which the page is told that it may
 * move the player. A click anywhere in the cell makes it the active one.
 */
import VideocamOff from '@mui/icons-material/VideocamOff'
import Chip from '@mui/material/Chip'
import { styled } from '@mui/material/styles'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { PlayerDebugOverlay } from '../../players/debug/PlayerDebugOverlay.tsx'
import { OpenVideoPlayer } from '../../players/engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance } from '../../players/engine/playerInstance.ts'
import { SYNC_PLAYER_LABELS, type SyncPlayerType } from './calculateOffset.ts'
import type { SyncPageStream } from './useSyncStream.ts'

/** A player that has just loaded still moves to its starting position by itself. */
const SETTLING_MS = 500

/** Frames are compared by eye, so the picture stays sharp however small its cell is. */
const ENGINE_SETTINGS = {
  abr: {
    clearBufferSwitch: true,
    switchInterval: 0.5,
    restrictions: { minHeight: 720 },
    restrictToElementSize: false,
    restrictToScreenSize: false,
  },
}

/**
 * Kept outside the component so that the player gets the same object with each render.
 */
const FILLING_THE_CELL = { style: { width: '100%', height: '100%' } }

/**
 * Positioned so that the label in the corner is placed against the cell and not against the page.
 */
const Cell = styled('div')({
  position: 'relative',
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  overflow: 'hidden',
  background: 'black',
})

interface PlayerCellProps {
  type: SyncPlayerType
  stream: SyncPageStream
  isActive: boolean
  onActivate: () => void
  onInstanceChange: (instance: OpenPlayerInstance | null) => void
  /** The player has loaded a stream and can be moved. */
  onSettled: () => void
}

export function PlayerCell(props: PlayerCellProps) {
  const { type, stream, isActive } = props
  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  const [loaded, setLoaded] = useState<OpenPlayerInstance>()
  // Runs the callback of the latest render when the wait ends, so the player is aligned with the
  // offsets and players of that moment and not with those from when it loaded.
  const announceSettled = useEffectEvent(props.onSettled)
  useEffect(() => {
    if (!loaded) return
    const timer = setTimeout(announceSettled, SETTLING_MS)
    // Drops the wait when another instance loads or the cell goes away; the new instance then gets
    // a full wait of its own.
    return () => clearTimeout(timer)
  }, [loaded])

  // The click is taken in the capture phase, before it reaches the player, so the cell becomes
  // active even if a control inside stops the event.
  return (
    <Cell role="group" aria-label={SYNC_PLAYER_LABELS[type]} onClickCapture={props.onActivate}>
      {stream.source ? (
        <OpenVideoPlayer
          ref={playerInstanceRef}
          source={stream.source}
          label={type}
          registerPlayerInWindowAs={`player_${type}`}
          playerConfig={ENGINE_SETTINGS}
          containerProps={FILLING_THE_CELL}
          onInstanceChange={props.onInstanceChange}
          onLoad={setLoaded}
        />
      ) : (
        <VideocamOff fontSize="large" sx={{ color: 'grey.700' }} />
      )}
      <PlayerDebugOverlay
        playerInstanceRef={playerInstanceRef}
        source={stream.source}
        streamData={stream.streamData}
      />
      <Chip
        label={SYNC_PLAYER_LABELS[type]}
        sx={{
          position: 'absolute',
          top: 8,
          right: 8,
          zIndex: 'fab',
          fontWeight: 700,
          color: 'white',
          bgcolor: isActive ? 'success.dark' : 'grey.900',
        }}
      />
    </Cell>
  )
}
