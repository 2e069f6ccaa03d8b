import { useEffect, useState } from 'react'
import type { FIAWECLapTimeSeries } from '../../shared/fiawec/state.ts'

const POLL_INTERVAL_MS = 2000

/**
 * The laps of the live session, whatever the delay. A long race has tens of thousands, so each
 * request names the lists that are here already, and only those that changed are sent again.
 */
export function useLapTimeSeries(): readonly FIAWECLapTimeSeries[] {
  const [cars, setCars] = useState<readonly FIAWECLapTimeSeries[]>([])
  useEffect(() => {
    let latest: readonly FIAWECLapTimeSeries[] = []
    async function poll(): Promise<void> {
      const held = new Map(latest.map((car) => [car.lapsRevision, car.laps]))
      try {
        const answer = await window.f1rv.fiawecLiveTiming.getLapTimeSeries([...held.keys()])
        latest = answer.map((car) => ({ ...car, laps: held.get(car.lapsRevision) ?? car.laps }))
        setCars(latest)
      } catch (error) {
        console.warn('[fiawec-lt] could not get the lap times:', error)
      }
    }
    void poll()
    const timer = setInterval(poll, POLL_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [])
  return cars
}
