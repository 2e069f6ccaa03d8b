/*
 * Joins the hooks that a player page needs on either engine, with `buildSource` as the part that
 * differs. The order is fixed by what each one takes: the content identifies the window, and the
 * window's saved state supplies the preferences. It also sends the events for a start and for a
 * refusal.
 */
import { useState } from 'react'
import { getStreamLatencyOffset } from '../../../shared/players/streamData.ts'
import { maxVolumePercent } from '../../../shared/players/volume.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useRunOnce } from '../useRunOnce.ts'
import type { PlayerRouteParams } from './playerContentRequest.ts'
import { trackPlaybackStart, trackRefusedPlayRequest } from './playerEvents.ts'
import { type SourceBuilder, usePlayerContent } from './usePlayerContent.ts'
import { readOpenerPlayerData, usePlayerData } from './usePlayerData.ts'
import { usePlayerWindowState } from './usePlayerWindowState.ts'

export type PlayerPage<Source = unknown> = ReturnType<typeof usePlayerPage<Source>>

/** The state that a player page has on either engine: its stream, its window and its preferences. */
export function usePlayerPage<Source>(
  params: PlayerRouteParams,
  buildSource: SourceBuilder<Source>,
  urlPrefix?: string,
) {
  const { config } = useConfig()
  const [openerData] = useState(readOpenerPlayerData)
  // The opener's choice wins even when it is false; the setting applies only if the opener gave
  // none.
  const playFromStart = openerData.playFromStart ?? config.playFromStart

  const content = usePlayerContent(params, { buildSource, playFromStart, urlPrefix })
  const playerWindow = usePlayerWindowState(content)
  const [playerData, changePlayerData] = usePlayerData(
    openerData,
    playerWindow,
    maxVolumePercent(config.playerVolumeBoostEnabled),
  )
  const [idle, setIdle] = useState(true)
  const [hasWoken, setHasWoken] = useState(false)
  // Setting state while rendering makes React render again at once. The check of `hasWoken` ends
  // that after one pass, and the flag never goes back to false.
  if (!idle && !hasWoken) setHasWoken(true)

  const { playbackData, contentDetails, isRefused } = content
  // The second argument holds the event back until both the playback answer and the details are
  // there.
  useRunOnce(() => trackPlaybackStart(content, playFromStart), !playbackData || !contentDetails)
  useRunOnce(() => trackRefusedPlayRequest(content), !isRefused)

  return {
    content,
    playFromStart,
    defaultTargetLatency: config.baseTargetLatency + getStreamLatencyOffset(content.stream),
    playerWindow,
    playerData,
    changePlayerData,
    idle,
    setIdle,
    /** Most players are only watched: the code of what the mouse brings up waits for its first move. */
    hasWoken,
  }
}
