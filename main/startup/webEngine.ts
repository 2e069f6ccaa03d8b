/*
 * Prepares the web engine before the shell is ready, by turning the settings and the platform into
 * command-line switches and by giving the web schemes their privileges. Neither exported function
 * returns anything: the results live in Electron's command line and its protocol registry. The
 * settings are read once, at the call, so a later change of them has no effect on the switches
 * until the next start.
 */
import { app, type Privileges, protocol } from 'electron'
import type { Config } from '../../shared/config/config.ts'
import { ColorTheme } from '../../shared/config/enumerations.ts'
import { applyLinuxSecretStore } from '../system/secretStorage.ts'
import { OZONE_SWITCH } from './displayServer.ts'

const privileges: Privileges = {
  standard: true,
  bypassCSP: true,
  allowServiceWorkers: true,
  supportFetchAPI: true,
  stream: true,
  corsEnabled: false,
}

// Players and timing must keep running in windows that are covered or unfocused.
const ALWAYS_RUNNING_SWITCHES = [
  'disable-background-timer-throttling',
  'disable-renderer-backgrounding',
  'disable-background-media-suspend',
  'disable-backgrounding-occluded-windows',
]

/** Takes effect only before the shell is ready. The tests are exact, since a hand-edited file can hold anything. */
export function applyCommandLineSwitches(config: Config): void {
  const { commandLine } = app
  if (config.hardwareAcceleration === false) commandLine.appendSwitch('disable-gpu')
  if (config.disableGPUVsync === true) commandLine.appendSwitch('disable-gpu-vsync')
  if (process.platform === 'linux') applyLinuxSwitches(config)
  if (config.colorTheme === ColorTheme.DARK) commandLine.appendSwitch('force-dark-mode')
  if (config.hardwareAcceleratedVideoDecode === false)
    commandLine.appendSwitch('disable-accelerated-video-decode')
  if (config.forceHighPerformanceGPU === true)
    commandLine.appendSwitch('force_high_performance_gpu')

  // Gathered into one list because a repeated switch replaces the earlier one instead of adding to
  // it. On Windows with media keys disabled, the value names all three features, separated by
  // commas.
  const disabledFeatures = [
    ...(config.disableMediaKeys === true
      ? ['HardwareMediaKeyHandling', 'MediaSessionService']
      : []),
    ...(process.platform === 'win32' ? ['CalculateNativeWinOcclusion'] : []),
  ]
  if (disabledFeatures.length > 0)
    commandLine.appendSwitch('disable-features', disabledFeatures.join(','))

  for (const name of ALWAYS_RUNNING_SWITCHES) commandLine.appendSwitch(name)
  commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required')

  // Any local program can steer the application through this port, so a packaged one never opens it.
  const debugPort = process.env.RV_REMOTE_DEBUG_PORT ?? ''
  // Digits alone are accepted: "9222" and "0" pass, while an unset variable, "-1" or
  // "localhost:9222" opens no port.
  if (!app.isPackaged && /^\d+$/.test(debugPort))
    commandLine.appendSwitch('remote-debugging-port', debugPort)
}

export function registerSchemePrivileges(): void {
  // Electron accepts this call once, and only before its ready event, so all four schemes go in
  // together.
  protocol.registerSchemesAsPrivileged(
    ['http', 'https', 'ws', 'wss'].map((scheme) => ({ scheme, privileges })),
  )
}

function applyLinuxSwitches(config: Config): void {
  if (config.forceNoSandboxOnLinux === true) app.commandLine.appendSwitch('no-sandbox')
  app.commandLine.appendSwitch('gtk-version', '3')
  applyLinuxSecretStore(config.linuxSecretStore)
  if (app.commandLine.getSwitchValue(OZONE_SWITCH) === 'wayland') {
    console.warn(
      "Running on native Wayland: window positions won't stick, so setups restore window sizes but not positions, and windows can't be dragged. Install or enable XWayland to run under it, where both work.",
    )
  }
}
