/*
 * Offers a pill that skips to the session start, shown while the page isn't idle and playback is
 * behind that point.
 */
import SkipNextIcon from '@mui/icons-material/SkipNext'
import { KeyboardKey } from '../../main_window/kit/KeyboardKey.tsx'
import { PlayerPill } from '../PlayerPill.tsx'
import type { SessionStart } from './useSessionStart.ts'

interface SkipToSessionStartButtonProps {
  idle: boolean
  sessionStart: SessionStart
}

/**
 * The pill stays rendered and is switched through `show`. The click handler is passed on as it is,
 * so it mustn't depend on `this`.
 */
export function SkipToSessionStartButton({ idle, sessionStart }: SkipToSessionStartButtonProps) {
  return (
    <PlayerPill
      show={!idle && sessionStart.isBehind}
      tooltip={
        <>
          Or press <KeyboardKey>Shift</KeyboardKey> + <KeyboardKey>G</KeyboardKey>
        </>
      }
      onClick={sessionStart.skipToSessionStart}
    >
      Skip to session start
      <SkipNextIcon fontSize="small" />
    </PlayerPill>
  )
}
