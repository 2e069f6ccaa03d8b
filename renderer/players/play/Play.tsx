/*
 * Turns the route's reference and query into a player source and plays it in a plain player frame.
 * `Play` reads the route and hands both parts to `StreamPage`, which resolves them and shows
 * either the video or an error dialog. One instance ref links the video, the frame, the latency
 * tracker and the shortcuts. The playlist filter goes onto an engine's network when that engine is
 * created.
 */
import { useEffect, useRef } from 'react'
import { useParams, useSearchParams } from 'react-router'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { StreamErrorDialog } from '../dialogs/StreamErrorDialog.tsx'
import type { OpenPlayerInstance } from '../engine/playerInstance.ts'
import { useLatencyTracker } from '../latency/useLatencyTracker.ts'
import { PlainPlayerFrame, PlainVideo } from '../PlainPlayer.tsx'
import { usePlayerShortcuts } from '../shortcuts/usePlayerShortcuts.ts'
import { createPlaylistRewrite } from './growingPlaylist.ts'
import { readNumberParameter, readPlaySource } from './playSource.ts'

const UNREADABLE_REFERENCE = {
  errorDescription: 'Error',
  message: 'The link holds neither the address of a stream nor a player source',
}

/** Plays any DASH or HLS stream that the route names. */
export function Play() {
  const { '*': reference = '' } = useParams()
  const [query] = useSearchParams()
  // The key holds both parts, so a change of either remounts the page with a fresh instance ref
  // instead of reusing the old one.
  return <StreamPage key={`${reference}?${query}`} reference={reference} query={query} />
}

function StreamPage({ reference, query }: { reference: string; query: URLSearchParams }) {
  const { config } = useConfig()
  const readNumber = (name: string) => readNumberParameter(query, name)
  const source = readPlaySource(reference, query, config.clearKeys)
  // `readPlaySource` builds a new object on each render. This flag stays equal, so the effect
  // below runs again only when readability changes.
  const hasSource = source !== undefined
  useEffect(() => {
    if (!hasSource) console.error(`[player] ${UNREADABLE_REFERENCE.message}`)
  }, [hasSource])

  const playerInstanceRef = useRef<OpenPlayerInstance>(null)
  // The link's parameters win over the settings. Without `targetLatencyEnabled` tracking starts
  // enabled; a value other than exactly `true`, such as `1`, turns it off.
  const latencyTracker = useLatencyTracker({
    playerInstanceRef,
    precision: readNumber('targetLatencyPrecision') ?? config.targetLatencyPrecision,
    defaultTargetLatency: readNumber('targetLatency') ?? config.baseTargetLatency,
    defaultEnabled: (query.get('targetLatencyEnabled') ?? 'true') === 'true',
  })
  usePlayerShortcuts({ playerInstanceRef, latencyTracker })

  // The filter must see the first playlist already, and it ends with its engine.
  function installRewrite({ player }: OpenPlayerInstance): void {
    // The filter remembers the segments it has seen, so each engine gets one of its own.
    const rewrite = createPlaylistRewrite(config.environment === 'development')
    const network = player.getNetworkingEngine()
    if (network) network.registerResponseFilter(rewrite)
    else console.warn('[player] Network engine not available')
  }

  return (
    <PlainPlayerFrame
      playerInstanceRef={playerInstanceRef}
      latencyTracker={latencyTracker}
      offersReturnToLive
    >
      {source ? (
        <PlainVideo
          playerInstanceRef={playerInstanceRef}
          source={source}
          playerConfig={{
            playRangeStart: readNumber('playRangeStart') ?? 0,
            playRangeEnd: readNumber('playRangeEnd') ?? Infinity,
          }}
          onEngineCreated={installRewrite}
        />
      ) : (
        <StreamErrorDialog playbackData={UNREADABLE_REFERENCE} />
      )}
    </PlainPlayerFrame>
  )
}
