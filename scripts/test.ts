/*
 * Runs the project's checks in turn and stops at the first that fails.
 */
import { spawnSync } from 'node:child_process'
import { projectRoot } from './paths.ts'

const isQuick = process.argv.includes('--quick')

const steps = [
  'tsc',
  'biome ci --error-on-warnings --colors=off',
  'node scripts/importLayers.ts',
  isQuick ? 'vitest run --project unit --project pages' : 'vitest run',
]

for (const step of steps) {
  console.log(`> ${step}`)
  const { status } = spawnSync(step, { cwd: projectRoot, shell: true, stdio: 'inherit' })
  // A step ended by a signal has a null status, which becomes 1.
  if (status !== 0) process.exit(status ?? 1)
}
