// First, because shared/services.ts reads the same variable as it is loaded.
import './ownServices.ts'
// Early, because the other modules take a second to load.
import '../main/system/hideDeepLinks.ts'
import { spawnSync } from 'node:child_process'
import { globSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { errorMessage } from '../shared/errors.ts'
import { LOCAL_MAKER_PORT, START_COMMAND_VARIABLE } from '../shared/services.ts'
import { describeAccounts, describeRecording } from '../weekend/describe.ts'
import { SHOWCASE_DEFAULTS } from '../weekend/showcase.ts'
import { startWeekend } from '../weekend/weekend.ts'
import { buildApp } from './build.ts'
import { ensureChromium } from './chromium.ts'
import { followSource } from './followSource.ts'
import { findElectron, type Launched, launchApp, shellEntry } from './launch.ts'
import { ownServices } from './ownServices.ts'
import { appBuildDir, devBuildDir, localDir } from './paths.ts'

const ONLINE = '--online'
const DEV = '--dev'
const RECORDING = '--recording'
/**
 * Options for this script alone: they are kept from the app's arguments, but repeated in the
 * command that the app gets in START_COMMAND_VARIABLE.
 */
const OWN_OPTIONS = [ONLINE, DEV]

try {
  process.exit(await start(process.argv.slice(2)))
} catch (error) {
  console.error(errorMessage(error))
  process.exit(1)
}

async function start(allArgs: readonly string[]): Promise<number> {
  // The option and its folder are cut out as a pair, so the folder isn't taken for an argument of
  // the app. `--recording races --dev` gives recordingArgs `['--recording', 'races']` and args
  // `['--dev']`.
  const at = allArgs.indexOf(RECORDING)
  const recordingArgs = at < 0 ? [] : allArgs.slice(at, at + 2)
  const [, recording] = recordingArgs
  if (at >= 0 && !recording) throw new Error(`${RECORDING} takes a folder of archive files.`)
  const args = at < 0 ? allArgs : allArgs.toSpliced(at, 2)

  const electron = findElectron()
  if (!electron) ensureChromium()

  const buildDir = args.includes(DEV) ? devBuildDir : appBuildDir

  // Open windows load their scripts from the build as they need them.
  const isSecondStart = isBuildInUse(electron, buildDir)
  if (isSecondStart) console.log('Ravelton is running already, so it is not built again.')
  // The weekend and the build don't need each other, so they run side by side; launching needs
  // both. With `--online` there is no weekend, and each later step that uses it is skipped.
  const [weekend] = await Promise.all([
    args.includes(ONLINE) ? undefined : startWeekend({ makerPort: LOCAL_MAKER_PORT, recording }),
    isSecondStart || buildApp(buildDir),
  ])
  // Set before the launch, so that the app finds these values from its first request on. The
  // seasons come from the weekend's own documents and replace any in the showcase defaults.
  await weekend?.control.setRemoteConfig({
    default_config: {
      ...SHOWCASE_DEFAULTS,
      fiaSeasons: await weekend.control.getDocumentSeasons(),
    },
    override_config: {},
  })
  if (weekend && !isSecondStart) console.log(`${describeAccounts(weekend)}\n`)
  if (weekend && recording) console.log(`${await describeRecording(weekend)}\n`)

  // Holds the latest launch, because followSource gets `launch` as a callback and the signal
  // handlers below must reach the process that runs now.
  let launched: Launched | undefined
  function launch(): Launched {
    launched = launchApp({
      buildDir,
      electron,
      weekend,
      services: ownServices,
      // The weekend's sign-ins and settings stay apart from the real ones.
      userDataDir: weekend && resolve(localDir, 'user-data'),
      args: args.filter((argument) => !OWN_OPTIONS.includes(argument)),
      env: {
        [START_COMMAND_VARIABLE]: JSON.stringify([
          process.execPath,
          import.meta.filename,
          ...args.filter((argument) => OWN_OPTIONS.includes(argument)),
          ...recordingArgs,
        ]),
      },
    })
    launched.child.stdout.pipe(process.stdout, { end: false })
    launched.child.stderr.pipe(process.stderr, { end: false })
    return launched
  }
  // A listener replaces Node's default exit on these signals. The app is told to end instead, and
  // `start` goes on to stop the weekend once it has.
  for (const name of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
    process.on(name, () => launched?.signal('SIGINT'))
  }

  // A second start leaves the build alone, so it only launches the app and waits for it, even with
  // `--dev`.
  const followsSource = args.includes(DEV) && !isSecondStart
  const exitCode = await (followsSource ? followSource(buildDir, launch) : launch().ended)
  await weekend?.stop()
  return exitCode
}

function isBuildInUse(electron: string | undefined, buildDir: string): boolean {
  // The build's path is part of the text looked for, so an app running from build/dev doesn't
  // count as a start of build/app.
  const command = electron ? `${electron} ${buildDir}` : `node ${shellEntry(buildDir)}`
  return listCommandLines().some((line) => line.replace('node.exe', 'node').includes(command))
}

function listCommandLines(): string[] {
  // Linux lists its processes as files, so no other program has to be run for this.
  if (process.platform === 'linux') return globSync('/proc/[0-9]*/cmdline').map(readCommandLine)
  const command =
    process.platform === 'win32'
      ? 'powershell -Command "(Get-CimInstance Win32_Process).CommandLine"'
      : 'ps -axww -o command'
  return spawnSync(command, { shell: true, encoding: 'utf8' }).stdout.split('\n')
}

function readCommandLine(path: string): string {
  try {
    // The kernel puts a NUL after each argument; spaces make the line comparable with the command
    // built in isBuildInUse.
    return readFileSync(path, 'utf8').replaceAll('\0', ' ')
  } catch {
    // That process has just ended.
    return ''
  }
}
