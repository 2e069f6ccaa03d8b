import { useEffect, useState } from 'react'
import type { DriverTiming } from '../../../shared/liveTiming/driverTiming.ts'
import { F1_SERIES } from '../../../shared/liveTiming/engineProtocol.ts'
import { nextLtSubscriptionId } from '../../live-timing/hooks/useLtEngine.ts'

/**
 * One driver's timing and latest car data; `undefined` while the timing doesn't know the driver.
 *
 * It reads the engine whatever `experimentalLiveTimingEngine` says. The older relay serves only one
 * window for each driver, so a second camera would freeze the first one's header.
 */
export function useDriverState(driverNumber: string): DriverTiming | undefined {
  const [state, setState] = useState<DriverTiming>()

  useEffect(() => {
    const { ltEngine } = window.f1rv
    const id = nextLtSubscriptionId()
    ltEngine.connect()
    const stopListening = ltEngine.on(id, (event) => {
      if (event.type !== 'driver-state') return
      setState(event.timing && { ...event.timing, carData: event.carData })
    })
    ltEngine.subscribe(id, F1_SERIES, undefined, driverNumber)
    return () => {
      ltEngine.unsubscribe(id)
      stopListening()
      setState(undefined)
    }
  }, [driverNumber])

  return state
}
