import { spawnSync } from 'node:child_process'
import { CHROMIUM_VARIABLE, findChromium } from '../shell/browser/installation.ts'

/** For each package manager, the commands that bring Chromium. */
const INSTALLATIONS = [
  ['apt-get update', 'apt-get install -y --no-install-recommends chromium'],
  ['dnf install -y chromium'],
  ['zypper --non-interactive install chromium'],
  ['pacman -S --noconfirm --needed chromium'],
  ['apk add chromium'],
]

/** The installed Chromium. Installs it where that needs no password, and else fails with one line. */
export function ensureChromium(): string {
  const named = process.env[CHROMIUM_VARIABLE]
  if (!named && !findChromium()) install()
  const executable = findChromium()
  if (executable) return executable
  throw new Error(
    named
      ? `${CHROMIUM_VARIABLE} names "${named}", which doesn't exist.`
      : `Ravelton needs Chromium: install the package "chromium", or name a browser in ${CHROMIUM_VARIABLE}.`,
  )
}

function install(): void {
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
}
