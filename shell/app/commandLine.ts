const switches = new Map<string, string>()

/** The process's own switches and those that the application adds. Chromium is started with all of them. */
export const commandLine: Electron.CommandLine = {
  appendSwitch: (name, value = '') => void switches.set(name, value),
  appendArgument(argument) {
    const [, name, value] = /^--([^=]+)(?:=(.*))?$/s.exec(argument) ?? []
    if (name) commandLine.appendSwitch(name, value)
  },
  getSwitchValue: (name) => switches.get(name) ?? '',
  hasSwitch: (name) => switches.has(name),
  removeSwitch: (name) => void switches.delete(name),
}

export function getSwitches(): Record<string, string> {
  return Object.fromEntries(switches)
}

/** Windows exist and paint, but no screen shows them. */
export function isHeadless(): boolean {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env
  return switches.has('headless') || (process.platform === 'linux' && !DISPLAY && !WAYLAND_DISPLAY)
}

for (const argument of process.argv.slice(2)) commandLine.appendArgument(argument)
