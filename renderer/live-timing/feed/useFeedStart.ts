import { useEffect, useEffectEvent, useState } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import type { EngineFeedConfig, FeedStatus } from '../../../shared/liveTiming/engineProtocol.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

type StartFeed = (feedConfig: EngineFeedConfig, tokens: F1TVAuthTokens | undefined) => void

/**
 * Starts a feed once the host has `reported` a status, and again when `key` changes or on `restart`.
 * The `status` it gives leaves out a failure from before the start, which the host still holds.
 *
 * The token is read for each start and not followed: its renewal mustn't interrupt a race.
 */
export function useFeedStart(reported: FeedStatus | undefined, key: string, startFeed: StartFeed) {
  const { config } = useConfig()
  const [attempt, setAttempt] = useState<{ statusBefore?: FeedStatus }>()
  const restart = () => setAttempt({ statusBefore: reported })
  if (reported && !attempt) restart()

  const start = useEffectEvent((tokens: F1TVAuthTokens | undefined) => {
    startFeed(getFeedConfig(config), tokens)
  })

  useEffect(() => {
    if (!attempt) return
    let isWanted = true
    void readTokens().then((tokens) => isWanted && start(tokens))
    return () => {
      isWanted = false
    }
  }, [key, attempt])

  const isEarlierFailure = reported?.error && (!attempt || reported === attempt.statusBefore)
  return { status: isEarlierFailure ? undefined : reported, restart }
}

export function getFeedConfig(config: Config): EngineFeedConfig {
  return {
    liveFeedSource: config.f1DefaultLiveTimingSource,
    f1LivetimingProxyBaseURL: config.f1LivetimingProxyBaseURL,
    userAgent: config.userAgent,
    minEdgeDelayMs: config.liveTimingMinEdgeDelay,
    f1rvAPIEndpoint: config.f1rvAPIEndpoint,
    liveTimingRelayBaseURL: config.liveTimingRelayBaseURL,
    relayEnabled: config.experimentalLiveTimingRelay,
    timelineEngineEnabled: config.experimentalTimelineEngine,
    relayMinBufferedEvents: config.liveTimingRelayMinBufferedEvents,
    relayMinBufferedMs: config.liveTimingRelayMinBufferedMs,
    relayMinOverlapMatches: config.liveTimingRelayMinOverlapMatches,
  }
}

async function readTokens(): Promise<F1TVAuthTokens | undefined> {
  try {
    return await window.f1rv.f1tvAuth.getTokens()
  } catch (error) {
    console.warn('[livetiming] starting without the F1 TV sign-in:', error)
    return undefined
  }
}
