// Runs before every command, on whatever Node.js the machine has: plain JavaScript, no packages.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const root = new URL('..', import.meta.url)
/**
 * Holds the digest of the lock file last installed. It lies in node_modules, so deleting that
 * folder also brings a new installation.
 */
const stamp = new URL('node_modules/.installed-lock', root)
const lockDigest = createHash('sha256')
  .update(readFileSync(new URL('package-lock.json', root)))
  .digest('hex')

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lockDigest) {
  console.log('Installing packages…')
  const { status } = spawnSync('npm install --no-save --include=dev --loglevel=error', {
    cwd: fileURLToPath(root),
    shell: true,
    stdio: 'inherit',
  })
  // The status is null when a signal ended npm, which counts as 1. Leaving before the stamp is
  // written makes the next command try again.
  if (status !== 0) process.exit(status ?? 1)
  writeFileSync(stamp, lockDigest)
}
