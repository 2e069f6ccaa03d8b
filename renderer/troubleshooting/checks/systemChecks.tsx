/*
 * Draws the troubleshooting rows about the computer, the application and its server. Each row
 * reads its data through `useSource` and `useReads`, then lets a judge from `systemOutcomes.ts`
 * decide what to show. The resources and uptime rows draw on one system information source, while
 * the version row chains two reads. Clock offset and latest release are fetched here from the
 * configured API endpoint; the other readers come from the `window.f1rv` bridge or from hooks.
 */
import { bestOffset, type ClockSample } from '../../../shared/clockOffset.ts'
import { getLatestReleasePath, readLatestVersion } from '../../../shared/maker/releases.ts'
import { readServerTime, TIME_DOCUMENT_PATH } from '../../../shared/maker/time.ts'
import { getPlatformSegment } from '../../../shared/platformSegment.ts'
import { DownloadUpdateButton } from '../../components/updates/DownloadUpdateButton.tsx'
import { useAppVersion } from '../../main_window/kit/useAppVersion.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CheckRow } from '../framework/CheckRow.tsx'
import { CHECK_BUTTON_LOOK } from '../framework/checkButtons.tsx'
import { TroubleshootingStatus } from '../framework/outcome.ts'
import { type CheckProps, TroubleshootingCheck } from '../framework/results.ts'
import { useReads, useSource } from '../framework/useReads.ts'
import {
  judgeAppVersion,
  judgeClockAccuracy,
  judgeDisplays,
  judgeRecentLogs,
  judgeServerConfig,
  judgeServerSyncs,
  judgeStreamingSoftware,
  judgeSystemResources,
  judgeSystemUptime,
} from './systemOutcomes.ts'

/** A past session that is known to have sync data. */
const SYNCED_SESSION = { meetingKey: '1258', sessionKey: '10022' }
/**
 * The requests run one after another, so a higher count makes the clock row take longer to settle.
 */
const CLOCK_SAMPLE_COUNT = 3

export function DisplaysCheck(props: CheckProps) {
  const [setup] = useReads(useSource('setup', window.f1rv.setupManager.getSetup))
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.DISPLAYS}
      title="Displays"
      waitingText="Checking your displays..."
      isLoading={setup.isLoading}
      outcome={judgeDisplays(setup.data)}
    />
  )
}

export function ServerConfigCheck(props: CheckProps) {
  const { config } = useConfig()
  // The reader is `updateOTA` itself, so opening or re-running this row calls it. Its answer is
  // then judged alongside the config the application is using now.
  const [remote] = useReads(useSource('ota-config-payload', window.f1rv.config.updateOTA))
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.OTA_CONFIG}
      title="Server config"
      waitingText="Checking server config..."
      isLoading={remote.isLoading}
      outcome={judgeServerConfig(remote, config)}
    />
  )
}

export function ServerSyncsCheck(props: CheckProps) {
  const { meetingKey, sessionKey } = SYNCED_SESSION
  // Both keys are constants, so the source key needs no parameters. If the session ever became
  // variable, its keys would have to join 'sync-api' to keep the answers apart.
  const [syncs] = useReads(
    useSource('sync-api', () => window.f1rv.syncManager.getSyncData(meetingKey, sessionKey)),
  )
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SYNC_API}
      title="Server syncs"
      waitingText="Checking server syncs..."
      hidesSpinner
      isLoading={syncs.isLoading}
      outcome={judgeServerSyncs(syncs)}
    />
  )
}

export function StreamingSoftwareCheck(props: CheckProps) {
  const [detection] = useReads(
    useSource('streamerProcesses', window.f1rv.streamerMode.getProcesses),
  )
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.STREAMING_SOFTWARE}
      title="Streaming/screen capture software"
      waitingText="Checking for streaming software..."
      isLoading={detection.isLoading}
      outcome={judgeStreamingSoftware(detection.data)}
    />
  )
}

export function SystemResourcesCheck(props: CheckProps) {
  const [system] = useReads(useSystemInfo())
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SYSTEM_RESOURCES}
      title="System resources"
      waitingText="Checking your system resources..."
      isLoading={system.isLoading}
      outcome={judgeSystemResources(system.data)}
    />
  )
}

export function SystemUptimeCheck(props: CheckProps) {
  const [system] = useReads(useSystemInfo())
  // The uptime is undefined until system information arrives, which the judge reports as unknown
  // instead of as a short uptime.
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SYSTEM_UPTIME}
      title="System uptime"
      waitingText="Checking your system uptime..."
      isLoading={system.isLoading}
      outcome={judgeSystemUptime(system.data?.uptime)}
    />
  )
}

export function ClockAccuracyCheck(props: CheckProps) {
  const { f1rvAPIEndpoint } = useConfig().config
  // A failed measurement leaves no offset, and the judge then says that the accuracy can't be
  // determined. The error itself isn't passed on to it.
  const [offset] = useReads(useSource('clockOffset', () => measureClockOffsetMs(f1rvAPIEndpoint)))
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SYSTEM_CLOCK_ACCURACY}
      title="System clock accuracy"
      waitingText="Measuring system clock accuracy..."
      isLoading={offset.isLoading}
      outcome={judgeClockAccuracy(offset.data)}
    />
  )
}

export function AppVersionCheck(props: CheckProps) {
  const { f1rvAPIEndpoint, updateChannel } = useConfig().config
  const path = getLatestReleasePath(updateChannel)
  const versionSource = useAppVersion()
  // The key of the second source is undefined until the app version is known and then becomes the
  // release path, which ties the release lookup to the first read. The path depends on the update
  // channel, so switching channels changes the key too.
  const [app, latest] = useReads(
    versionSource,
    useSource(versionSource.data && path, () => fetchLatestVersion(new URL(path, f1rvAPIEndpoint))),
  )
  const isLoading = app.isLoading || latest.isLoading
  // Also computed while the reads are pending; missing versions then give an unknown outcome.
  const outcome = judgeAppVersion({
    latestVersion: latest.data,
    appVersion: app.data,
    platform: getPlatformSegment(window.f1rv),
    updateChannel,
  })

  // The download button needs settled reads and a warning. `compareVersions` warns both for an
  // older version and for versions it can't put in order, so the button appears in either case,
  // but not for a build newer than the release.
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.APP_VERSION}
      title="Ravelton version"
      waitingText="Checking for updates..."
      isLoading={isLoading}
      outcome={outcome}
    >
      {!isLoading && outcome.status === TroubleshootingStatus.WARNING && (
        <DownloadUpdateButton {...CHECK_BUTTON_LOOK} campaign="troubleshooting">
          Download latest release
        </DownloadUpdateButton>
      )}
    </CheckRow>
  )
}

export function RecentLogsCheck(props: CheckProps) {
  // Regaining window focus doesn't trigger another read, so the listed messages don't change while
  // the user switches between windows.
  const [records] = useReads(
    useSource('recentLogs', window.f1rv.logs.getRecent, { revalidateOnFocus: false }),
  )
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.RECENT_LOGS}
      title="Recent log messages"
      waitingText="Reading the recent log messages..."
      isLoading={records.isLoading}
      outcome={judgeRecentLogs(records)}
    />
  )
}

/**
 * Gives the resources and uptime rows the same key and reader, so both describe the same source.
 * Changing the key in only one place would split them.
 */
function useSystemInfo() {
  return useSource('systemInfo', window.f1rv.utils.getSystemInfo)
}

/** Measures the system's own clock, without the correction that the application applies to it. */
async function measureClockOffsetMs(endpoint: string): Promise<number | undefined> {
  const samples: ClockSample[] = []
  // Samples are taken in sequence so that the requests don't delay one another. One failed request
  // rejects the whole measurement; no offset is worked out from fewer samples.
  while (samples.length < CLOCK_SAMPLE_COUNT) {
    // The two local timestamps must enclose the request as tightly as possible, because the server
    // read its clock somewhere between them. With 1000 and 1080, that moment is known to within 80
    // ms.
    const requestedAt = Date.now()
    const response = await fetch(new URL(TIME_DOCUMENT_PATH, endpoint), { cache: 'no-store' })
    // Taken before the body is parsed, so that parsing time doesn't widen the interval. The
    // `no-store` option above matters as well: a cached answer would carry an old server time.
    const receivedAt = Date.now()
    if (!response.ok) throw new Error(`Failed to fetch the time (${response.status})`)
    samples.push({ requestedAt, receivedAt, serverTime: readServerTime(await response.json()) })
  }
  return bestOffset(samples)
}

async function fetchLatestVersion(url: URL): Promise<string | undefined> {
  const response = await fetch(url)
  // A 204 means there is no release to report and isn't an error, so it must be tested before the
  // line below, which rejects every status but 200. The judge shows the resulting undefined as an
  // unknown latest release.
  if (response.status === 204) return undefined
  if (response.status !== 200) throw new Error('Failed to fetch update')
  return readLatestVersion(await response.json())
}
