/*
 * Takes a snapshot of the machine, the process and the power state, joining values from Node with
 * ones from Electron. Nothing is cached, so free memory, uptime and idle time are those of the
 * moment of the call.
 */
import { cpus, freemem, totalmem, uptime } from 'node:os'
import { app, powerMonitor } from 'electron'
import type { SystemInfo } from '../../shared/ipc/utils.ts'

export function getSystemInfo(): SystemInfo {
  return {
    platform: process.platform,
    arch: process.arch,
    version: process.version,
    appVersion: app.getVersion(),
    cpus: cpus(),
    totalmem: totalmem(),
    freemem: freemem(),
    uptime: uptime(),
    // Electron has these two on some systems only.
    runningUnderARM64Translation: app.runningUnderARM64Translation === true,
    currentThermalState: powerMonitor.getCurrentThermalState?.() ?? 'unknown',
    isOnBatteryPower: powerMonitor.isOnBatteryPower(),
    systemIdleTime: powerMonitor.getSystemIdleTime(),
  }
}
