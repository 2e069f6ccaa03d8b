/*
 * Ties a timing window to the players in both directions. A sync that comes in is turned into
 * engine commands, and the "s" key sends the position of the window's playing clock out. Both the
 * subscription and the outgoing sync name the session by the two keys in the engine's state, so
 * neither happens before the session info has arrived.
 */
import { useEffect, useEffectEvent } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { errorMessage } from '../../../shared/errors.ts'
import { SyncManagerChannel } from '../../../shared/ipc/syncManager.ts'
import type { FeedMode } from '../../../shared/liveTiming/clock.ts'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { getPlayingClock, timingSyncCommands } from '../../../shared/liveTiming/syncCommands.ts'
import {
  type SyncPayload,
  timingStreamData,
  timingTitleForMode,
} from '../../../shared/players/syncStreams.ts'
import { UNLESS_TYPING } from '../../main_window/kit/hotkeyOptions.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { syncPlayersToLiveTiming, syncPlayersToReplayTiming } from './syncPlayers.ts'

const SYNCED_NOTICES: Readonly<Record<FeedMode, string>> = {
  live: 'Synced players to live timing',
  replay: 'Synced players to replay live timing',
}

/** Makes a timing window follow the players' syncs, and lead one when "s" is pressed. */
export function useTimingSync(mode: FeedMode, view: EngineView): void {
  const { config } = useConfig()
  const notifications = useNotifications()
  const meetingKey = view.state.SessionInfo?.Meeting?.Key?.toString()
  const sessionKey = view.state.SessionInfo?.Key?.toString()

  // As an effect event it reads the latest mode, view and config, so the listener can be
  // registered once and still act on current values.
  const follow = useEffectEvent((payload: SyncPayload) => {
    for (const command of timingSyncCommands(mode, view, payload, config)) {
      window.f1rv.ltEngine.command(command)
    }
  })
  useEffect(() => window.f1rv.syncManager.on(SyncManagerChannel.SYNC, follow), [])
  useEffect(() => {
    // The effect runs again when a key changes, so a new session gets its own subscription.
    if (!meetingKey || !sessionKey) return
    const title = timingTitleForMode(mode)
    window.f1rv.syncManager.subscribe(timingStreamData(title, { meetingKey, sessionKey }))
  }, [mode, meetingKey, sessionKey])

  const lead = useEffectEvent(async () => {
    // Without a clock the sync functions return false, and the key press leaves no notice.
    const clock = getPlayingClock(mode, view)
    const isSynced = await (mode === 'live'
      ? syncPlayersToLiveTiming(clock, meetingKey, sessionKey)
      : syncPlayersToReplayTiming(clock, view.bounds?.minTs, meetingKey, sessionKey))
    if (isSynced) notifications.enqueue(SYNCED_NOTICES[mode], { variant: 'success' })
  })
  // Nobody awaits the key's callback, so a rejected request is caught here, or it would go
  // unhandled.
  useHotkeys('s', () => void lead().catch(logFailure), UNLESS_TYPING)
}

function logFailure(error: unknown): void {
  console.error(`[sync] The sync failed: ${errorMessage(error)}`)
}
