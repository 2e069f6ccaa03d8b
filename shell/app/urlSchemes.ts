/*
 * Registers the application as the Linux desktop's handler for URL schemes. A claim notes the
 * scheme, then queues a rewrite of one desktop entry that lists the schemes held at that moment,
 * followed by an `xdg-mime` call that makes this entry the default.
 */
import { execFile } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { sayOnce } from '../limits.ts'
import { isHeadless } from './commandLine.ts'
import { manifest } from './manifest.ts'
import { getPath } from './paths.ts'

const schemes = new Set<string>()
// xdg-mime rewrites one file, so its runs take turns.
let registrations: Promise<unknown> = Promise.resolve()

/** Makes the desktop open links of a scheme with `command`, on this user-data folder. */
export function claimScheme(scheme: string, command: readonly string[]): boolean {
  if (process.platform !== 'linux' || isHeadless()) {
    sayOnce("Links from other programs can't reach the application without a Linux desktop.")
    return false
  }
  schemes.add(scheme)
  const fileName = `${manifest.name}-links.desktop`
  // The catch at the end keeps the chain fulfilled, so one failed registration doesn't block the
  // next.
  registrations = registrations
    .then(() => {
      writeDesktopEntry(fileName, [...command, `--user-data-dir=${getPath('userData')}`])
      return promisify(execFile)('xdg-mime', ['default', fileName, `x-scheme-handler/${scheme}`])
    })
    .catch(() => sayOnce("Links from other programs can't be registered: xdg-mime failed."))
  // The answer comes before the queued work has run; a failure there shows up only as a message.
  return true
}

export function releaseScheme(scheme: string): boolean {
  return schemes.delete(scheme)
}

function writeDesktopEntry(fileName: string, command: readonly string[]): void {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'applications')
  mkdirSync(folder, { recursive: true })
  const lines = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${manifest.productName ?? manifest.name}`,
    `Exec=${command.map(quoteArgument).join(' ')} %u`,
    `MimeType=${[...schemes].map((scheme) => `x-scheme-handler/${scheme};`).join('')}`,
    'NoDisplay=true',
  ]
  writeFileSync(join(folder, fileName), `${lines.join('\n')}\n`)
}

// xdg-open doesn't understand quotes, so they are used only where they must be.
function quoteArgument(argument: string): string {
  if (/^[\w./=:@+-]+$/.test(argument)) return argument
  // Two layers of escaping, in this order: first for the quoted argument, then every backslash
  // again for the entry's string value. So a$b becomes a\\$b, and a lone backslash becomes four.
  // Percent signs are doubled because a single one starts a field code, as in the %u that is added
  // after quoting.
  const escaped = argument.replace(/["`$\\]/g, '\\$&').replaceAll('\\', '\\\\')
  return `"${escaped.replaceAll('%', '%%')}"`
}
