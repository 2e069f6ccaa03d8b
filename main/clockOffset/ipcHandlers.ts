import { getClockOffsetMs } from '../../shared/clockOffset.ts'
import { ClockOffsetChannel } from '../../shared/ipc/clockOffset.ts'
import { CLOCK_LOG_PREFIX } from '../../shared/logPrefixes.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { globalConfig, onMainConfigChange } from '../config/store.ts'
import { broadcastToAllWindows } from '../ipc/events.ts'
import { handleRequest } from '../ipc/requests.ts'
import { ClockMeter } from './ClockMeter.ts'

const RETRY_DELAYS_MS = [5000, 15_000, 45_000, 120_000]
const SCHEDULE_MS = 900_000

export function registerClockOffsetIPCHandlers(): Remover {
  const meter = new ClockMeter((offsetMs) =>
    broadcastToAllWindows(ClockOffsetChannel.CHANGE, offsetMs),
  )
  return joinRemovers(
    handleRequest(ClockOffsetChannel.GET, () => getClockOffsetMs()),
    startFirstMeasurement(meter),
    startSchedule(meter),
    followSetting(meter),
  )
}

/** The network often comes up after the application, so the first measurement is tried a few times. */
function startFirstMeasurement(meter: ClockMeter): Remover {
  let isRunning = true
  let retry: NodeJS.Timeout | undefined

  async function attempt(count: number): Promise<void> {
    if (!isRunning || (await meter.measure()) || meter.hasMeasured || !isRunning) return
    const delayMs = RETRY_DELAYS_MS[count - 1]
    if (delayMs) {
      retry = setTimeout(() => attempt(count + 1).catch(reportFailure), delayMs)
    } else {
      console.warn(
        `${CLOCK_LOG_PREFIX} no clock offset after ${count} attempts, waiting for the next scheduled measurement`,
      )
    }
  }

  meter
    .restore()
    .then(() => attempt(1))
    .catch(reportFailure)
  return () => {
    isRunning = false
    clearTimeout(retry)
  }
}

function startSchedule(meter: ClockMeter): Remover {
  const timer = setInterval(() => meter.measure().catch(reportFailure), SCHEDULE_MS)
  return () => clearInterval(timer)
}

function followSetting(meter: ClockMeter): Remover {
  let isOn = globalConfig.correctClockSkew
  return onMainConfigChange(() => {
    if (isOn === globalConfig.correctClockSkew) return
    isOn = globalConfig.correctClockSkew
    meter.measure().catch(reportFailure)
  })
}

function reportFailure(error: unknown): void {
  console.error(`${CLOCK_LOG_PREFIX} measuring the clock offset failed:`, error)
}
