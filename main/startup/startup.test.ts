/*
 * Runs startup steps of the main process against a fake Electron: the data folder, the switches,
 * the restart under X11, the single-instance lock, relaunches and the exit after failed readiness.
 * The tests share the fake's mocks and switches, the arguments and environment of the process, and
 * a real folder on disk, userDataDir. A test sets some of these, calls the step and reads what it
 * left there. The hook after each test resets switches, environment, mocks and clock.
 */
import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import type { ConfigLayer } from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { app, commandLineSwitches, dialog, userDataDir } from '../../test/support/fakeElectron.ts'
import { pretendProcess } from '../../test/support/platform.ts'
import { exitAfterFailedReadiness } from '../system/drmComponents.ts'
import { relaunchApp } from '../system/relaunch.ts'
import { requireWritableDataFolder } from './dataFolder.ts'
import { shouldRelaunchUnderX11 } from './displayServer.ts'
import { acquireSingleInstanceLock } from './singleInstance.ts'
import { applyCommandLineSwitches } from './webEngine.ts'

vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))
// As spies, the functions of node:fs still do their real work, yet the test of the full disk can
// replace writeFileSync alone.
vi.mock('node:fs', { spy: true })

afterEach(() => {
  commandLineSwitches.clear()
  vi.unstubAllEnvs()
  vi.resetAllMocks()
  vi.useRealTimers()
})

test("the user-data folder's switch holds for a shell that ignores it, also with a new folder", async () => {
  const folder = join(userDataDir, 'trials/first')
  onTestFinished(() => rmSync(join(folder, '..'), { recursive: true }))
  commandLineSwitches.set('user-data-dir', folder)
  // The module does its work while it loads, so the switch must be set before this import. A
  // static import at the top would run too early.
  await import('./dataFolderSwitch.ts')
  expect(app.setPath.mock.calls).toEqual([['userData', folder]])
  expect(existsSync(folder)).toBe(true)
})

describe('switches', () => {
  // Returns the switches that depend on settings, platform or environment. The pattern drops the
  // five that every start gets: four contain "background", the fifth is the autoplay policy.
  function conditionalSwitches(settings: ConfigLayer = {}) {
    applyCommandLineSwitches({ ...defaultConfig, ...settings })
    return Object.fromEntries(
      [...commandLineSwitches].filter(([name]) => !/background|autoplay/.test(name)),
    )
  }

  test.each<[NodeJS.Platform, ConfigLayer, Record<string, string>]>([
    ['darwin', { linuxSecretStore: 'kwallet', forceNoSandboxOnLinux: true }, {}],
    [
      'linux',
      { linuxSecretStore: 'kwallet', forceNoSandboxOnLinux: true, hardwareAcceleration: false },
      { 'disable-gpu': '', 'no-sandbox': '', 'gtk-version': '3', 'password-store': 'kwallet' },
    ],
    [
      'win32',
      { disableMediaKeys: true },
      {
        'disable-features':
          'HardwareMediaKeyHandling,MediaSessionService,CalculateNativeWinOcclusion',
      },
    ],
  ])('on %s for %j', (platform, settings, expected) => {
    pretendProcess({ platform })
    expect(conditionalSwitches(settings)).toEqual({ 'force-dark-mode': '', ...expected })
  })

  test.each([
    [false, '0'],
    [true, undefined],
  ])('the debugging port, when packaged is %s', (isPackaged, expected) => {
    vi.stubEnv('RV_REMOTE_DEBUG_PORT', '0')
    app.isPackaged = isPackaged
    // A plain property of the shared fake, which resetting the mocks wouldn't put back.
    onTestFinished(() => void Object.assign(app, { isPackaged: false }))
    expect(conditionalSwitches()['remote-debugging-port']).toBe(expected)
  })
})

// Just the first row restarts. Each of the others changes one thing in it, the session's type, the
// display or the arguments, and so shows that this alone is enough to prevent the restart.
test.each([
  ['wayland', 'other:0', [], true],
  ['wayland', 'other:0', ['--ozone-platform=x11'], false],
  ['wayland', 'other:0', ['--ozone-platform-hint=auto'], false],
  ['wayland', ':98765', [], false],
  ['wayland', '', [], false],
  ['x11', 'other:0', [], false],
])(
  'a %s session with the display %j and the arguments %j restarts under X11: %s',
  (type, display, args, expected) => {
    pretendProcess({ platform: 'linux', argv: ['ravelton', ...args] })
    vi.stubEnv('XDG_SESSION_TYPE', type)
    vi.stubEnv('WAYLAND_DISPLAY', '')
    vi.stubEnv('DISPLAY', display)
    expect(shouldRelaunchUnderX11()).toBe(expected)
  },
)

// The second number is the fake time of the outcome. With the lock free at 900 ms, the tries at 0
// and 500 fail and the one at 1000 succeeds. Without it, the try at 5000 is the last, since the
// deadline is then no longer ahead.
test.each([
  ['a link leaves at once', { link: true, relaunch: false, freeAtMs: 900 }, [false, 0]],
  [
    'a relaunch waits despite its old link',
    { link: true, relaunch: true, freeAtMs: 900 },
    [true, 1000],
  ],
  ['any other gives up after 5 s', { link: false, relaunch: false, freeAtMs: 9000 }, [false, 5000]],
])('while the lock is held, %s', async (_name, { link, relaunch, freeAtMs }, expected) => {
  vi.useFakeTimers({ now: 0 })
  pretendProcess({ platform: 'win32', argv: ['ravelton', link ? 'ravo://app/settings' : '--x'] })
  app.requestSingleInstanceLock.mockImplementation(() => Date.now() >= freeAtMs)
  // Leaves the mark in this process's own environment, where the lock's code finds it as a
  // successor would. The arguments still hold the link.
  if (relaunch) relaunchApp()

  const outcome = acquireSingleInstanceLock().then((isGranted) => [isGranted, Date.now()])
  await vi.runAllTimersAsync()

  expect(await outcome).toEqual(expected)
  expect(process.env.RV_RELAUNCH).toBeUndefined()
})

test('a data folder that takes no files is named to the user, from another folder', async () => {
  await requireWritableDataFolder()
  expect(readdirSync(userDataDir)).toEqual([])

  const folder = join(userDataDir, 'missing')
  vi.spyOn(app, 'getPath').mockImplementation((name) => (name === 'userData' ? folder : tmpdir()))
  await expect(requireWritableDataFolder()).rejects.toThrow(`"${folder}"`)
  // Without a call of setPath, the substitute is undefined and rmSync throws, so this clean-up
  // also proves that another folder was chosen.
  const [[, substitute] = []] = app.setPath.mock.calls
  rmSync(substitute, { recursive: true })
})

test('a full disk, which still takes empty files, is told at the start', async () => {
  vi.spyOn(app, 'getPath').mockReturnValue(userDataDir)
  // Creates the file but refuses any content, so a check that wrote an empty file would pass and
  // miss the full disk.
  vi.mocked(writeFileSync).mockImplementation((file, data) => {
    closeSync(openSync(String(file), 'w'))
    if (data !== '') throw new Error('ENOSPC: no space left on device, write')
  })
  await expect(requireWritableDataFolder()).rejects.toThrow("the disk isn't full")
  // The web engine can't show the message from a folder that is full as well.
  expect(app.setPath).not.toHaveBeenCalled()
  expect(readdirSync(userDataDir).filter((name) => name.endsWith('.tmp'))).toEqual([])
})

test('a relaunch leaves followed links behind, but hands on those that it is given', () => {
  pretendProcess({ platform: 'win32', argv: ['ravelton', '--x', 'ravo://app/reset-widevine'] })
  app.hasSingleInstanceLock.mockReturnValue(false)

  relaunchApp()
  relaunchApp(process.argv.slice(1))

  expect(app.relaunch.mock.calls).toEqual([
    [{ args: ['--x'] }],
    [{ args: ['--x', 'ravo://app/reset-widevine'] }],
  ])
  // Marked, the successor would hand its link to a running instance at every try for the lock.
  expect(process.env.RV_RELAUNCH).toBeUndefined()
})

test('a shell that cannot become ready loses its DRM files, and the user is told which', async () => {
  const folder = join(userDataDir, 'WidevineCdm')
  mkdirSync(join(folder, '4.10'), { recursive: true })

  await exitAfterFailedReadiness(new Error('no components'))

  expect(existsSync(folder)).toBe(false)
  expect(dialog.showErrorBox.mock.lastCall?.[1]).toContain(`\n- ${folder}\n`)
  expect(app.exit).toHaveBeenCalledWith(1)
})
