import { existsSync } from 'node:fs'
import { app } from 'electron'

export const OZONE_SWITCH = 'ozone-platform'

/**
 * Under native Wayland a window can't place itself, which setups and dragging need. So XWayland is
 * taken where there is one, unless the user has chosen.
 */
export function shouldRelaunchUnderX11(): boolean {
  const hasChosen = process.argv
    .slice(1)
    .some((argument) => argument.startsWith(`--${OZONE_SWITCH}`))
  return process.platform === 'linux' && isNativeWayland() && !hasChosen && hasXDisplay()
}

function isNativeWayland(): boolean {
  if (app.commandLine.hasSwitch(OZONE_SWITCH)) {
    return app.commandLine.getSwitchValue(OZONE_SWITCH) === 'wayland'
  }
  return process.env.XDG_SESSION_TYPE === 'wayland' || Boolean(process.env.WAYLAND_DISPLAY)
}

function hasXDisplay(): boolean {
  const { DISPLAY } = process.env
  if (!DISPLAY) return false
  const localNumber = /^(?:unix)?:(\d+)/.exec(DISPLAY)?.[1]
  return localNumber === undefined || existsSync(`/tmp/.X11-unix/X${localNumber}`)
}
