/*
 * Offers the way back to live while the window is awake and the latency tracker reports that the
 * user has disengaged.
 */
import SkipNextIcon from '@mui/icons-material/SkipNext'
import { KeyboardKey } from '../main_window/kit/KeyboardKey.tsx'
import type { LatencyTracker } from './latency/useLatencyTracker.ts'
import { PlayerPill } from './PlayerPill.tsx'

interface ReturnToLivePillProps {
  idle: boolean
  /**
   * `returnToLive` is passed on detached from the tracker, so it can't rely on `this`.
   */
  latencyTracker: Pick<LatencyTracker, 'userDisengaged' | 'returnToLive'>
}

export function ReturnToLivePill({ idle, latencyTracker }: ReturnToLivePillProps) {
  return (
    <PlayerPill
      show={!idle && latencyTracker.userDisengaged}
      tooltip={
        <>
          Or press <KeyboardKey>L</KeyboardKey>
        </>
      }
      onClick={latencyTracker.returnToLive}
    >
      Return to live
      <SkipNextIcon fontSize="small" />
    </PlayerPill>
  )
}
