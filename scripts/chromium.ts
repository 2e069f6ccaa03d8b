import { spawnSync } from 'node:child_process'
import { CHROMIUM_VARIABLE, findChromium, OLDEST_VERSION } from '../shell/browser/installation.ts'

// A machine that has just started may still be running its own updates.
const APT = 'apt-get -o DPkg::Lock::Timeout=120'

/** For each package manager, the commands that bring Chromium. */
const INSTALLATIONS = [
  [`${APT} update`, `${APT} install -y --no-install-recommends chromium`],
  ['dnf install -y chromium'],
  ['zypper --non-interactive install chromium'],
  ['pacman -S --noconfirm --needed chromium'],
  ['apk add chromium'],
]

/** The installed Chromium. Installs it where that needs no password, and else fails with one line. */
export function ensureChromium(): string {
  const named = process.env[CHROMIUM_VARIABLE]
  const executable = findChromium()?.executable ?? (named ? undefined : install())
  if (executable) return executable
  throw new Error(
    named
      ? `${CHROMIUM_VARIABLE} names "${named}", which is no Chromium ${OLDEST_VERSION} or newer.`
      : `Ravelton needs Chromium ${OLDEST_VERSION} or newer: install the package "chromium", or name a browser in ${CHROMIUM_VARIABLE}.`,
  )
}

function install(): string | undefined {
  const succeeds = (command: string) => spawnSync(command, { shell: true }).status === 0
  const isRoot = process.getuid?.() === 0
  if (process.platform !== 'linux' || !(isRoot || succeeds('sudo -n true'))) return
  const commands = INSTALLATIONS.find(([first]) => succeeds(`command -v ${first?.split(' ')[0]}`))
  if (!commands) return

  console.log('Installing Chromium…')
  for (const command of commands) {
    const line = `${isRoot ? '' : 'sudo -n '}env DEBIAN_FRONTEND=noninteractive ${command}`
    spawnSync(line, { shell: true, stdio: ['ignore', 'ignore', 'inherit'] })
  }
  return findChromium()?.executable
}
