import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { CarData } from '../../../shared/liveTiming/state.ts'
import { TELEMETRY_FRAME_INTERVAL_MS, useTelemetryFrames } from './useTelemetryFrames.ts'

/** The one frame of the whole field's car data that is to be shown now. */
export function useCarDataFrame(carData: CarData | undefined, clock: SeriesClock | undefined) {
  const frames = carData?.Entries
  return useTelemetryFrames({ interval: TELEMETRY_FRAME_INTERVAL_MS, frames, clock }).timeframe
}
