/*
 * Answers questions about idle time and battery without waiting. Once the application is ready, a
 * timer asks the X screen saver extension for the idle time and keeps it in `idleMs`, which
 * `getSystemIdleTime` merely reads; the battery state is read from /sys on each call.
 */
import { EventEmitter } from 'node:events'
import { globSync, readFileSync } from 'node:fs'
import { app } from '../app/app.ts'
import { connectToX } from '../windows/xServer.ts'

type Offered = Pick<
  Electron.PowerMonitor,
  'getCurrentThermalState' | 'getSystemIdleTime' | 'isOnBatteryPower'
>

const IDLE_POLL_MS = 1000

let idleMs = 0

/** Its events never come: Linux tells of sleep and power changes only over D-Bus. */
class PowerMonitor extends EventEmitter implements Offered {
  getCurrentThermalState = () => 'unknown' as const
  /** In seconds; 0 without an X server. */
  getSystemIdleTime = () => Math.floor(idleMs / 1000)
  /**
   * One discharging battery is enough; a machine without battery files gives false.
   */
  isOnBatteryPower = () =>
    globSync('/sys/class/power_supply/BAT*/status').some((path) =>
      readFileSync(path, 'utf8').startsWith('Discharging'),
    )
}

export const powerMonitor = new PowerMonitor()

void app.whenReady().then(async () => {
  const server = await connectToX()
  server?.client.require('screen-saver', (missing, screenSaver) => {
    if (missing) return
    setInterval(() => {
      screenSaver.QueryInfo(server.root, (error, info) => {
        // After a failed query the last known time stays.
        if (!error) idleMs = info.idle
      })
    }, IDLE_POLL_MS)
  })
})
