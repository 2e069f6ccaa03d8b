/*
 * Turns commands into calls on feeds and passes the feeds' events to `emit`, marked with their
 * series. A start command replaces the feed of its series, and later commands find the new one by
 * that series until a stop or `dispose` ends it. Radio feeds are kept apart, by session key, and
 * hand their events to `emit` directly.
 */
import {
  type EngineCommand,
  type EngineEvent,
  NO_FEED_STATUS,
} from '../../shared/liveTiming/engineProtocol.ts'
import { redactValue } from '../../shared/redaction/redactValue.ts'
import type { EmitFeedEvent, EngineFeed } from './feed.ts'
import { LiveFeed } from './live/liveFeed.ts'
import { RadioFeed } from './radioFeed.ts'
import { ReplayFeed } from './replay/replayFeed.ts'
import { applyTlsBlocklist } from './tlsBlocklist.ts'

export interface Engine {
  /** Never throws. A command for a series without a feed does nothing. */
  handle(command: EngineCommand): void
  dispose(): void
}

/** Keeps one feed for each series, and one for each session's radio, that was asked for. */
export function createEngine(emit: (event: EngineEvent) => void): Engine {
  const feeds = new Map<string, EngineFeed>()
  const radioFeeds = new Map<string, RadioFeed>()

  function stopFeed(series: string): void {
    feeds.get(series)?.dispose()
    feeds.delete(series)
  }

  function startFeed(series: string, create: (emit: EmitFeedEvent) => EngineFeed): void {
    // The old feed is disposed of before the new one is built, so the two don't overlap. If
    // building throws, the series is left without a feed.
    stopFeed(series)
    const feed = create((event) => emit({ ...event, series }))
    feeds.set(series, feed)
  }

  function stopRadio(sessionKey: string): void {
    radioFeeds.get(sessionKey)?.dispose()
    radioFeeds.delete(sessionKey)
  }

  function dispatch(command: EngineCommand): void {
    // A command without a series, or for a series without a feed, gives undefined here, and the
    // `?.` calls below then do nothing.
    const feed = 'series' in command ? feeds.get(command.series) : undefined
    switch (command.type) {
      case 'ping':
        emit({ type: 'pong', nonce: command.nonce })
        break
      case 'start-live':
        startFeed(command.series, (emitEvent) => new LiveFeed(command, emitEvent))
        break
      case 'start-replay':
        startFeed(command.series, (emitEvent) => new ReplayFeed(command, emitEvent))
        break
      case 'stop':
        stopFeed(command.series)
        emit({ type: 'status', series: command.series, status: NO_FEED_STATUS })
        break
      case 'set-user-delay':
        feed?.setUserDelay(command.delayMs)
        break
      case 'set-lookahead':
        feed?.setLookahead(command.request)
        break
      case 'replay-seek':
        // The replay controls are optional on a feed; one that lacks them ignores the command.
        feed?.seek?.(command.toTs)
        break
      case 'replay-play':
        feed?.play?.()
        break
      case 'replay-pause':
        feed?.pause?.()
        break
      case 'replay-set-rate':
        feed?.setRate?.(command.rate)
        break
      case 'set-tls-blocklist':
        applyTlsBlocklist(command.spkiSha256)
        break
      case 'telemetry-query': {
        const result = feed?.telemetry.answer(command.query, command.upToTs)
        // A reply goes out even without a feed, with an undefined result, so the request id still
        // gets its answer.
        emit({ type: 'telemetry-result', requestId: command.requestId, result })
        break
      }

      case 'radio-start': {
        const { sessionKey, config } = command
        // A second start keeps the running feed and its config; another config takes effect only
        // after a stop.
        if (radioFeeds.has(sessionKey)) break
        radioFeeds.set(sessionKey, new RadioFeed({ sessionKey, config, emit }))
        break
      }
      case 'radio-stop':
        stopRadio(command.sessionKey)
        break

      default:
        // `satisfies never` makes the type check fail when a command type has no case above. At
        // run time an unknown command is logged in redacted form and otherwise ignored.
        console.warn('[lt-engine] unknown command', redactValue(command satisfies never))
    }
  }

  return {
    handle(command) {
      try {
        dispatch(command)
      } catch (error) {
        console.error('[lt-engine] command handling failed', error)
      }
    },
    dispose() {
      // A Map allows the current key to be deleted during iteration, and no other entry is skipped
      // by it.
      for (const series of feeds.keys()) stopFeed(series)
      for (const sessionKey of radioFeeds.keys()) stopRadio(sessionKey)
    },
  }
}
