import type { Config } from '../../../shared/config/config.ts'
import { TIME_PATH } from '../../../shared/maker/time.ts'

const RETRY_TIMING = { timeout: 10_000, fuzzFactor: 0.5 }

export function getEngineSettings(config: Config) {
  return {
    abr: {
      // Starts with the best picture; the browser's own guess would replace this estimate.
      defaultBandwidthEstimate: 200_000_000,
      useNetworkInformation: false,
      restrictToElementSize: config.limitPlaybackResolutionToWindowSize,
    },
    streaming: {
      lowLatencyMode: true,
      inaccurateManifestTolerance: 0,
      rebufferingGoal: 0.1,
      bufferingGoal: config.forwardBufferDurationSeconds,
      bufferBehind: config.backwardBufferDurationSeconds,
      segmentPrefetchLimit: 5,
      ignoreTextStreamFailures: true,
      startAtSegmentBoundary: true,
      gapDetectionThreshold: 0.1,
      durationBackoff: 0,
      // With a factor of 2, the last waits would hold the picture for up to 77 s after the network has returned.
      retryParameters: { ...RETRY_TIMING, maxAttempts: 10, baseDelay: 200, backoffFactor: 1.5 },
    },
    manifest: {
      retryParameters: { ...RETRY_TIMING, maxAttempts: 5, baseDelay: 1000, backoffFactor: 2 },
      dash: {
        ignoreSuggestedPresentationDelay: true,
        ignoreMinBufferTime: true,
        clockSyncUri: URL.parse(TIME_PATH, config.f1rvAPIEndpoint)?.href,
      },
      hls: { liveSegmentsDelay: 1 },
    },
  }
}
