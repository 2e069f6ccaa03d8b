import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import type { EnginePortEvent } from '../../../shared/ipc/ltEngine.ts'
import type {
  EngineFeedConfig,
  LookaheadRequest,
} from '../../../shared/liveTiming/engineProtocol.ts'
import {
  type EngineView,
  emptyEngineView,
  reduceEngineEvent,
  reduceSliceEvent,
} from '../../../shared/liveTiming/engineView.ts'
import type { LiveTimingTopic } from '../../../shared/liveTiming/state.ts'
import type { Remover } from '../../../shared/remover.ts'

export type FeedControls = ReturnType<typeof createFeedControls>

let subscriptionCount = 0

export function nextLtSubscriptionId(): string {
  return `lt-sub-${++subscriptionCount}`
}

/**
 * A series as the engine plays it, cut to `topics` (absent: all), and the commands that steer it.
 *
 * The commands keep their identity and work while the hook isn't `enabled`. Only a change of
 * `enabled` or of `lookahead` subscribes anew, and the view lasts through that.
 */
export function useLtEngine(
  series: string,
  topics?: readonly LiveTimingTopic[],
  enabled = true,
  lookahead?: LookaheadRequest,
): { readonly view: EngineView } & FeedControls {
  const [view, setView] = useState(emptyEngineView)

  const subscribe = useEffectEvent((): Remover => {
    const { ltEngine } = window.f1rv
    const id = nextLtSubscriptionId()
    ltEngine.connect()
    const stopListening = ltEngine.on(id, (event) => setView((held) => reduce(held, event)))
    ltEngine.subscribe(id, series, topics, undefined, lookahead)
    return () => {
      ltEngine.unsubscribe(id)
      stopListening()
    }
  })
  const lookaheadKey = getLookaheadKey(lookahead)
  useEffect(() => (enabled ? subscribe() : undefined), [enabled, lookaheadKey])

  const controls = useMemo(() => createFeedControls(series), [series])
  return { view, ...controls }
}

function reduce(view: EngineView, event: EnginePortEvent): EngineView {
  return event.type === 'slice' ? reduceSliceEvent(view, event) : reduceEngineEvent(view, event)
}

function getLookaheadKey(lookahead: LookaheadRequest | undefined): string | undefined {
  if (!lookahead || lookahead.windowMs <= 0 || lookahead.topics.length === 0) return undefined
  return `${lookahead.windowMs}:${lookahead.topics.toSorted().join(',')}`
}

function createFeedControls(series: string) {
  const send: typeof window.f1rv.ltEngine.command = (command) => {
    // Without a subscription nobody has asked for the port, and the command would wait for ever.
    window.f1rv.ltEngine.connect()
    window.f1rv.ltEngine.command(command)
  }
  return {
    startLive: (config: EngineFeedConfig, authToken?: string) =>
      send({ type: 'start-live', series, authToken, config }),
    startReplay: (
      sessionPath: string,
      config: EngineFeedConfig,
      domain?: string,
      authToken?: string,
    ) => send({ type: 'start-replay', series, sessionPath, domain, authToken, config }),
    stop: () => send({ type: 'stop', series }),
    setUserDelay: (delayMs: number) => send({ type: 'set-user-delay', series, delayMs }),
    seek: (toTs: number) => send({ type: 'replay-seek', series, toTs }),
    play: () => send({ type: 'replay-play', series }),
    pause: () => send({ type: 'replay-pause', series }),
    setRate: (rate: number) => send({ type: 'replay-set-rate', series, rate }),
  }
}
