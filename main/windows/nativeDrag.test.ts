/*
 * Starts a window drag with a native add-on that works, is unsupported, is missing or fails, and
 * checks who ends up moving the window and which warnings are printed.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPage, restartMainProcess } from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'

/**
 * Vitest moves its mocks above the imports, so the function that they use must be created up there
 * too.
 */
const load = vi.hoisted(() => vi.fn())
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
// The add-on is loaded through createRequire, so replacing that lets each case decide what loading
// gives.
vi.mock('node:module', () => ({ createRequire: () => load }))

const working = () => ({ isSupported: () => true, startDrag: () => true })
function fail(): never {
  throw new Error('Broken')
}

// The Linux case would throw and warn if the add-on were loaded, so the absence of a warning shows
// that it wasn't.
test.each<
  [name: string, platform: NodeJS.Platform, component: () => object, expected: readonly string[]]
>([
  ['works', 'win32', working, ['system']],
  ['is never loaded on Linux', 'linux', fail, ['manual']],
  ['is unsupported', 'darwin', () => ({ ...working(), isSupported: () => false }), ['manual']],
  [
    'is missing',
    'darwin',
    fail,
    ['manual', '[native-drag] unavailable, falling back to manual drag'],
  ],
  [
    'fails',
    'win32',
    () => ({ ...working(), startDrag: fail }),
    ['manual', '[native-drag] startDrag failed'],
  ],
])('a window moves when the native drag %s', async (_name, platform, component, expected) => {
  // The result of loading is kept for the life of the module, so each case needs freshly imported
  // modules.
  await restartMainProcess()
  const { updateConfig } = await import('../config/store.ts')
  const { startWindowDrag } = await import('./windowDrag.ts')
  await updateConfig({ experimentalNativeWindowDragEnabled: true })
  pretendProcess({ platform })
  load.mockImplementation(component)
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  const dragged = openPage()

  startWindowDrag(dragged)

  // Only the manual way calls moveTop, after the native drag has declined, which tells the two
  // apart.
  const mover = vi.mocked(dragged.moveTop).mock.calls.length > 0 ? 'manual' : 'system'
  expect([mover, ...warn.mock.calls.map(([text]) => text)]).toEqual(expected)
})
