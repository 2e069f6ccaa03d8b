/*
 * Connects a player page to a watch party, with the keys deciding the role. Any member polls the
 * party's state, but only a guest, who has no private key, passes it on to `followHost`. A host
 * publishes its position on the engine's events instead. Each role is an effect that starts again
 * when the party, the engine or the page's content changes, and its cleanup ends the earlier
 * polling, following or listening.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { correctedNow } from '../../../shared/clockOffset.ts'
import type { WatchPartyState } from '../../../shared/maker/watchParty.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { useWatchPartyKeys } from '../../main_window/kit/useWatchPartyKeys.tsx'
import type { SdkPlayer } from '../classic/engine/SdkPlayer.ts'
import { useIsReady } from '../classic/engine/useIsReady.ts'
import { followHost } from './followHost.ts'
import { type Party, pollParty, publishState } from './partyService.ts'

interface WatchPartyInputs {
  /** The ids in the page's route. */
  readonly contentId: string
  readonly channelId?: string
  readonly meetingKey?: string | number
  readonly sessionKey?: string | number
  readonly engine: SdkPlayer | null
  /** Lines up the user's other players with this one. */
  readonly onSync: () => void
}

const DEFAULT_CHANNEL_ID = '1025'
const NOTICE_MS = 5000

/** A host's player publishes where it stands, and a guest's player follows that. */
export function useWatchPartySync(inputs: WatchPartyInputs): void {
  const apiEndpoint = useConfig().config.f1rvAPIEndpoint
  const { watchPartyPublicKey: publicKey, watchPartyPrivateKey: privateKey } =
    useWatchPartyKeys().keyPair
  // `party` is an effect dependency and is compared by identity in `usePartyState`. A new object
  // on each render would restart the polling every time a state arrives.
  const party = useMemo(
    () => (publicKey ? { apiEndpoint, publicKey } : undefined),
    [apiEndpoint, publicKey],
  )

  const state = usePartyState(party, inputs.contentId, Boolean(privateKey))
  // A host gets no state here, so it never follows its own reports. Its polling still runs, at the
  // slower host's pace.
  useFollowing(privateKey ? undefined : state, inputs)
  useHosting(party, privateKey, inputs)
}

/** The result keeps its identity for as long as the polls bring the same state. */
function usePartyState(party: Party | undefined, contentId: string, isHost: boolean) {
  // The party is stored with the state, so that what was polled for an earlier party is ignored as
  // soon as the keys change.
  const [polled, setPolled] = useState<{ party: Party; state?: WatchPartyState }>()
  useEffect(
    () => party && pollParty(party, { contentId, isHost }, (state) => setPolled({ party, state })),
    [party, contentId, isHost],
  )
  // Each poll parses a new object. Without the deep comparison an unchanged state would tear down
  // and restart `followHost`, which applies the state at once.
  return useDeepEqualMemo(polled?.party === party ? polled?.state : undefined)
}

function useFollowing(state: WatchPartyState | undefined, inputs: WatchPartyInputs): void {
  const { engine, contentId, channelId } = inputs
  const isReady = useIsReady(engine)
  // As effect events, both callbacks run in their latest form without being dependencies that
  // restart the following.
  const onSync = useEffectEvent(inputs.onSync)
  const onPauseChange = useEffectEvent(usePauseNotice())

  useEffect(() => {
    if (!state) return undefined
    if (!engine || !isReady) console.info('[watch-party] player not loaded')
    else if (state.channelId !== channelId)
      console.info('[watch-party] Not syncing different channel')
    else if (state.contentId !== contentId)
      console.info('[watch-party] Not syncing different content')
    else return followHost(engine, state, { onPauseChange, onSync })
    return undefined
  }, [state, engine, isReady, contentId, channelId])
}

function usePauseNotice(): (isPaused: boolean) => void {
  const { enqueue, close } = useNotifications()
  const shown = useRef<{ isPaused: boolean; key: number; untilTs: number }>(undefined)

  return (isPaused) => {
    // A restarted `followHost` may ask for the same notice again. One shown at 0 ms blocks its
    // repeat until 5000 ms, while the opposite message replaces it at once.
    if (shown.current?.isPaused === isPaused && Date.now() < shown.current.untilTs) return
    // Notices are shown one at a time, and the last one is no longer true.
    if (shown.current) close(shown.current.key)
    const message = isPaused
      ? 'Player is paused because the host paused the video'
      : 'Player is playing because the host started playing'
    const key = enqueue(message, {
      variant: 'info',
      autoHideDuration: NOTICE_MS,
      anchorOrigin: { vertical: 'top', horizontal: 'center' },
    })
    shown.current = { isPaused, key, untilTs: Date.now() + NOTICE_MS }
  }
}

function useHosting(
  party: Party | undefined,
  privateKey: string | undefined,
  { engine, contentId, channelId, meetingKey, sessionKey }: WatchPartyInputs,
): void {
  useEffect(() => {
    if (!party || !privateKey || !contentId) return undefined
    // A page without a channel id may host as well. Only a different channel is turned away.
    if (channelId && channelId !== DEFAULT_CHANNEL_ID) {
      return void console.info('[watch-party] Not acting as host for non-default channel')
    }
    if (!engine) return void console.info('[watch-party] no player')

    const publish = () => {
      const position = engine.getCurrentTime()
      // A position that is NaN or infinite can't be followed, so nothing is sent.
      if (!Number.isFinite(position)) return
      // The time is taken from `correctedNow`, the clock by which `followHost` measures how long
      // ago a position was true. The position goes out as text with five decimals, so 12.3456789
      // becomes "12.34568".
      void publishState(party, privateKey, {
        content_id: contentId,
        channel_id: channelId,
        meeting_key: meetingKey,
        session_key: sessionKey,
        paused: engine.isPaused(),
        current_time: position.toFixed(5),
        current_time_updated_at: new Date(correctedNow()).toISOString(),
      })
    }
    // No timer is needed here, because guests add the elapsed time themselves between two events.
    return engine.listen(() => ({ onPlaying: publish, onPaused: publish, onSeeked: publish }))
  }, [party, privateKey, engine, contentId, channelId, meetingKey, sessionKey])
}
