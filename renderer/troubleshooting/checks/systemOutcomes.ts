/*
 * Decides what the system rows say, working only on values passed in. Missing input is generally
 * handled first, as unknown or as a failure, and then thresholds or comparisons choose between
 * success, info, warning and failure. Resources, versions and logs split the work: a private
 * helper picks the verdict or wording, and the exported judge adds the details for the report.
 * Sizes, time differences and log counts have their own formatters.
 */
import parseVersion from 'semver/functions/parse.js'
import type { Config, OtaConfigResponse } from '../../../shared/config/config.ts'
import type { LogRecord } from '../../../shared/ipc/logging.ts'
import type { SetupSnapshot } from '../../../shared/ipc/setupManager.ts'
import type { StreamerDetection } from '../../../shared/ipc/streamerMode.ts'
import type { SystemInfo } from '../../../shared/ipc/utils.ts'
import { CLOCK_LOG_PREFIX, isPlaybackHealthLine } from '../../../shared/logPrefixes.ts'
import type { SyncData } from '../../../shared/maker/sessionDocument.ts'
import { countOf } from '../../../shared/text.ts'
import { failure, info, type Outcome, success, unknown, warning } from '../framework/outcome.ts'
import type { Read } from '../framework/useReads.ts'

/**
 * Both versions are optional because they come from reads that may be pending or have failed. The
 * platform plays no part in the comparison and is only reported in the details.
 */
interface Versions {
  readonly latestVersion?: string
  readonly appVersion?: string
  readonly platform: string
  readonly updateChannel: string
}

type LogCounts = Record<'warningsAndErrors' | 'playbackHealth' | 'clock', number>

const MIN_MEMORY_BYTES = 8 * 1024 ** 3
/**
 * Three days of 86,400 seconds, which is 259,200.
 */
const LONG_UPTIME_SECONDS = 3 * 86_400
/**
 * The position equals the power of 1024, which `formatBytes` relies on, so the order must not
 * change.
 */
const BYTE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB']
const FEWER_STREAMS = 'This may limit the number of streams you can watch at once'

export function judgeDisplays(setup: SetupSnapshot | undefined): Outcome {
  if (!setup) return unknown('Unable to display information')

  const { displays, windows } = setup
  const details = { displays, openWindows: windows }
  // The first display is the reference for all the others: factors 1, 1 and 2 give a warning,
  // while 2 and 2 give a success.
  const scaleFactor = displays[0]?.scaleFactor
  return displays.every((display) => display.scaleFactor === scaleFactor)
    ? success(
        `Detected ${countOf(displays.length, 'display')} with a common scale factor of ${scaleFactor}`,
        details,
      )
    : warning(
        "You have displays with different scale factors. This may cause issues with Ravelton's setup logic",
        details,
      )
}

export function judgeServerConfig(
  { data, isLoading }: Read<OtaConfigResponse | undefined>,
  config: Config,
): Outcome {
  // Built before the loading test so that all three outcomes carry the same shape, with an empty
  // object standing for an absent answer.
  const details = { otaConfig: data ?? {}, config }
  if (isLoading) return unknown('Checking server config...', details)
  // The read's error isn't consulted: once loading is over, having no data is what counts as a
  // failure.
  return data
    ? success('No issues getting server config', details)
    : failure("Wasn't able to retrieve server config", details)
}

export function judgeServerSyncs({ data, isLoading }: Read<SyncData | undefined>): Outcome {
  const details = { syncData: data ?? {} }
  if (isLoading) return unknown('Checking sync data...', details)
  return data
    ? success('No issues getting server syncs', details)
    : failure("Wasn't able to retrieve syncs", details)
}

export function judgeStreamingSoftware(detection: StreamerDetection | undefined): Outcome {
  if (!detection) return unknown('Unable to determine streamer processes')

  // A command line can hold a stream key, so processes are reported by name only.
  const streamerProcesses = detection.streamerProcesses.map(({ streamerSoftware, process }) => ({
    streamerSoftware,
    process: { name: process.name },
  }))
  const details = { detected: detection.detected, streamerProcesses }
  // Several processes can belong to one program, so the set keeps its name from being listed more
  // than once.
  const names = [...new Set(streamerProcesses.map(({ streamerSoftware }) => streamerSoftware.name))]
  return names.length > 0
    ? warning(
        `Ravelton detected ${names.join(', ')}, this may cause videos to show up as black`,
        details,
      )
    : success('No streaming/screen recording software detected', details)
}

export function judgeSystemResources(systemInfo: SystemInfo | undefined): Outcome {
  if (!systemInfo) return unknown('Unable to retrieve system information')
  // Zero or missing memory is left unformatted, since `formatBytes` takes a logarithm and has no
  // unit for zero.
  const totalMemoryFormatted = systemInfo.totalmem ? formatBytes(systemInfo.totalmem) : undefined
  return { ...findBottleneck(systemInfo), details: { systemInfo, totalMemoryFormatted } }
}

export function judgeSystemUptime(uptimeSeconds: number | undefined): Outcome {
  // Compares with undefined instead of testing for a falsy value, because 0 seconds is a valid
  // uptime.
  if (uptimeSeconds === undefined) return unknown('Unable to retrieve system uptime')
  // The limit is inclusive: 259,200 seconds warns, 259,199 doesn't.
  return uptimeSeconds >= LONG_UPTIME_SECONDS
    ? warning(
        'Your computer has been running for over 3 days. Restarting your computer may help with performance issues',
        { uptimeSeconds },
      )
    : success('System was restarted recently', { uptimeSeconds })
}

/** A positive offset means that the computer's clock is behind. */
export function judgeClockAccuracy(offsetMs: number | undefined): Outcome {
  if (offsetMs === undefined) return unknown('Unable to determine clock accuracy')

  // Limits apply to the size of the offset, while its sign is kept for the wording. An offset of
  // -1500 becomes 1500 and reads "1.5 seconds fast", which is a warning.
  const timeDiff = Math.abs(offsetMs)
  const details = { timeDiff }
  if (timeDiff < 100) return success('Your clock is correct to within 100ms', details)

  const description = `Your clock is ${formatTimeDiff(timeDiff)} ${offsetMs < 0 ? 'fast' : 'slow'}`
  // From 100 ms up to a second the deviation is named but still counts as a success. The advice is
  // added from 1000 ms, and from 10,000 ms the outcome is a failure.
  if (timeDiff < 1000) return success(description, details)

  const advice = `${description}. Turn on automatic time syncing in your system settings to fix it.`
  return timeDiff < 10_000 ? warning(advice, details) : failure(advice, details)
}

export function judgeAppVersion(versions: Versions): Outcome {
  return { ...compareVersions(versions), details: versions }
}

export function judgeRecentLogs({ data: records, error }: Read<readonly LogRecord[]>): Outcome {
  if (error) return unknown("Couldn't read the recent log messages")
  // No error and no records means that the read hasn't delivered yet, which differs from an empty
  // list: that one goes on and counts as quiet.
  if (!records) return unknown()

  const counts: LogCounts = { warningsAndErrors: 0, playbackHealth: 0, clock: 0 }
  // Each record raises exactly one counter, so the three counts add up to the number of records.
  for (const { message } of records) counts[classifyLogLine(message)]++

  // Clock lines are left out on purpose of the verdict: a log holding nothing else is still a
  // success, though the summary mentions them.
  const isQuiet = counts.warningsAndErrors === 0 && counts.playbackHealth === 0
  return (isQuiet ? success : info)(summariseLogCounts(counts), { counts, records })
}

/**
 * Returns the first problem found, so the order sets the priority and later ones stay unmentioned.
 * A computer with 4 cores that runs on battery hears only about its cores. Both failures come
 * before the warnings.
 */
function findBottleneck(system: SystemInfo): Outcome {
  const { cpus, totalmem, currentThermalState } = system
  if (system.runningUnderARM64Translation) {
    return failure(
      "You're running Ravelton under ARM64 translation. This is known to break DRM playback on Windows. Please run the app natively on ARM64 instead",
    )
  }
  // Must precede the test for 4 cores, which would otherwise catch 2 cores as well and lower the
  // failure to a warning.
  if (cpus.length <= 2) {
    return failure(
      'Your computer only has 2 or less CPU cores. This is usually not enough to run Ravelton',
    )
  }
  if (cpus.length <= 4) {
    return warning(`Your computer only has 4 or less CPU cores. ${FEWER_STREAMS}`)
  }
  if (totalmem < MIN_MEMORY_BYTES) {
    return warning(`Your computer only has 8GB or less of RAM. ${FEWER_STREAMS}`)
  }
  if (currentThermalState === 'serious' || currentThermalState === 'critical') {
    return warning(
      `Your computer is currently in ${currentThermalState} thermal state. This may impact performance`,
    )
  }
  if (system.isOnBatteryPower) {
    return warning('Your computer is currently using battery power. This may impact performance')
  }
  return success('System has sufficient resources to run Ravelton')
}

function formatBytes(bytes: number): string {
  // Each unit spans ten powers of two, so dividing the logarithm by 10 gives the unit's index. For
  // 1536 bytes it is about 10.58, giving index 1 and "1.50 KB". Values below 1 would give a
  // negative index.
  const exponent = Math.floor(Math.log2(bytes) / 10)
  return `${(bytes / 1024 ** exponent).toFixed(2)} ${BYTE_UNITS[exponent]}`
}

function formatTimeDiff(diffMs: number): string {
  if (diffMs < 1000) return `${Math.round(diffMs)}ms`
  // Seconds are kept up to a minute and a half: 75,000 gives "75.0 seconds", and 90,000 gives "1.5
  // minutes".
  if (diffMs < 90_000) return `${(diffMs / 1000).toFixed(1)} seconds`
  return `${(diffMs / 60_000).toFixed(1)} minutes`
}

function compareVersions({
  latestVersion: latest,
  appVersion: app,
  updateChannel,
}: Versions): Outcome {
  if (!latest) return unknown('Unable to retrieve latest release')
  if (!app) return unknown('Unable to retrieve app version')

  const channel = `${updateChannel} channel`
  const parsedApp = parseVersion(app)
  // Compares the release with the app, so 1 means that the release is newer: release 2.1.0 against
  // app 2.0.3 gives 1, against app 2.2.0 gives -1. If either string isn't valid semver, the order
  // is undefined.
  const order = parsedApp ? parseVersion(latest)?.compare(parsedApp) : undefined
  // The string comparison covers versions that don't parse but are identical.
  if (order === 0 || latest === app) {
    return success(`App version matches latest release version ${latest} (${channel})`)
  }
  if (order === -1) {
    return info(
      `You're using an unreleased version (${app}) of Ravelton, newer than the latest version (${latest}, ${channel})`,
    )
  }
  // An undefined order also ends up here. The wording then drops "outdated", since nothing shows
  // which version is newer.
  const kind = order === 1 ? 'outdated version' : 'version'
  return warning(`You're using ${kind} v${app} and the latest release is v${latest} (${channel})`)
}

/**
 * The playback health test takes precedence over the clock prefix. Whatever matches neither counts
 * as a warning or error; the record's level isn't looked at.
 */
function classifyLogLine(message: string): keyof LogCounts {
  if (isPlaybackHealthLine(message)) return 'playbackHealth'
  return message.startsWith(CLOCK_LOG_PREFIX) ? 'clock' : 'warningsAndErrors'
}

function summariseLogCounts({ warningsAndErrors, playbackHealth, clock }: LogCounts): string {
  // The first part is always present, even at zero, whereas the other two appear only when there
  // is something to count. The summary is therefore never empty.
  const parts = [
    warningsAndErrors > 0
      ? countOf(warningsAndErrors, 'recent warning or error', 'recent warnings and errors')
      : 'No recent warnings or errors',
  ]
  if (playbackHealth > 0) parts.push(countOf(playbackHealth, 'playback health line'))
  if (clock > 0) parts.push(countOf(clock, 'clock line'))
  return parts.join(', ')
}
