import Button from '@mui/material/Button'
import { useState } from 'react'
import { EmptyState } from '../main_window/kit/EmptyState.tsx'
import { isEngineError, isRecoverableError } from '../players/engine/engineErrors.ts'
import { watchFirstPicture } from '../players/engine/firstPicture.ts'
import { OpenVideoPlayer } from '../players/engine/OpenVideoPlayer.tsx'
import type { OpenPlayerInstance } from '../players/engine/playerInstance.ts'

const PLAYER_DATA = { muted: false, volume: 100 }
const CLICKS = { doubleClickForFullscreen: true, singleClickForPlayAndPause: true }

/** Plays a video of the sport's website in the positioned box around it. */
export function ClipPlayer({ src }: { src: string }) {
  const [failure, setFailure] = useState<string>()

  function report(error: unknown): void {
    if (!isEngineError(error)) setFailure('The player failed unexpectedly')
    else if (!isRecoverableError(error)) {
      setFailure(`Error code ${error.code} (category ${error.category})`)
    }
  }

  function onEngineCreated(instance: OpenPlayerInstance, signal: AbortSignal): void {
    watchFirstPicture(instance, signal, (isOverdue) => {
      if (isOverdue) setFailure("The video's host doesn't answer")
    })
  }

  if (failure) {
    return (
      <EmptyState
        title="This video can't be played"
        description={failure}
        action={<Button onClick={() => setFailure(undefined)}>Try again</Button>}
        containerProps={{
          role: 'alert',
          sx: { position: 'absolute', inset: 0, minHeight: 0, gap: 2, bgcolor: 'background.paper' },
        }}
      />
    )
  }
  return (
    <OpenVideoPlayer
      isInline
      source={{ src }}
      playerData={PLAYER_DATA}
      uiConfig={CLICKS}
      recoversStreaming={false}
      onEngineCreated={onEngineCreated}
      onError={report}
    />
  )
}
