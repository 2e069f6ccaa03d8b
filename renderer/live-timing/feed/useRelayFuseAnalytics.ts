/*
 * Polls the main process for the relay's events and passes new ones to analytics, but only while
 * the relay is enabled and the user has given consent.
 */
import { useEffect } from 'react'
import { relayFuseEventToGtagParams } from '../../../shared/liveTiming/relay.ts'
import { trackEvent } from '../../main_window/kit/analytics.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

const CHECK_INTERVAL_MS = 5000

/** Reports the relay's attempts from now on. They stay in the main process, so the page asks for them. */
export function useRelayFuseAnalytics(): void {
  const { analyticsConsent, experimentalLiveTimingRelay } = useConfig().config
  const isOn = experimentalLiveTimingRelay && analyticsConsent === 'granted'

  useEffect(() => {
    if (!isOn) return
    // Starting at the present leaves out older events. Switching off and on again starts anew.
    let reportedUpTo = Date.now()
    async function report(): Promise<void> {
      const events = await window.f1rv.relayFuseTelemetry.get()
      // The filter is done before the loop moves the mark, so events in one answer that share a
      // time are all sent.
      for (const event of events.filter(({ at }) => at > reportedUpTo)) {
        trackEvent('relay_fuse', relayFuseEventToGtagParams(event))
        reportedUpTo = event.at
      }
    }
    const timer = setInterval(report, CHECK_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [isOn])
}
