import { useEffect, useState } from 'react'
import useSWR from 'swr'
import { INDYCAR_SERIES, type IndycarTimingState } from '../../../shared/indycar/state.ts'
import { changedStateKeys } from '../../../shared/records.ts'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'
import { fetchApiConfiguration } from '../mobileCDN.ts'
import { IndycarRealtimeFeed } from './IndycarRealtimeFeed.ts'

/** Runs the feed while the caller is mounted, and publishes its state to the universal store. */
export function useIndycarFeed(delayMs: number) {
  // The cache keeps the document's identity for as long as its content stays the same.
  const { data: configuration } = useSWR('indycar/apiconfiguration', fetchApiConfiguration, {
    onError: (error) => console.warn('[indycar] The API configuration was not fetched:', error),
  })
  const [state, setState] = useState<IndycarTimingState>()
  const [hasGivenUp, setHasGivenUp] = useState(false)
  const [feed] = useState(
    () => new IndycarRealtimeFeed({ onState: setState, onGiveUp: () => setHasGivenUp(true) }),
  )

  useEffect(() => feed.play(delayMs), [feed, delayMs])
  useEffect(
    () => (hasGivenUp ? undefined : feed.connect(configuration)),
    [feed, configuration, hasGivenUp],
  )
  useChangeEffect(state, publish)

  return { state, configuration, hasGivenUp, tryAgain: () => setHasGivenUp(false) }
}

function publish(previous?: IndycarTimingState, state?: IndycarTimingState): void {
  const keys = changedStateKeys(previous, state)
  if (state && keys.length > 0)
    void window.f1rv.universalLiveTiming.set(INDYCAR_SERIES, state, keys)
}
