/*
 * Draws the playback rows of the troubleshooting screen. The rows that need outside data register
 * a reader with `useSource`, unpack it with `useReads` and pass the result to a judge function,
 * whose outcome `CheckRow` displays; the play-from-start row judges a config value directly. Video
 * playback chains two reads, since the manifest address comes out of the content answer. The cache
 * and token rows can also clear what they found, and then call `mutate` on their own source so
 * that the row reflects the new state.
 */
import type { SessionCookie } from '../../../shared/ipc/utils.ts'
import { services } from '../../../shared/services.ts'
import { fetchPlaybackURLAndContentDetails } from '../../components/f1tv/contentClient.ts'
import { resetWidevineAndRestart } from '../../main_window/kit/resetWidevine.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CheckRow } from '../framework/CheckRow.tsx'
import { CheckActionButton } from '../framework/checkButtons.tsx'
import { TroubleshootingStatus } from '../framework/outcome.ts'
import { type CheckProps, TroubleshootingCheck } from '../framework/results.ts'
import { useReads, useSource } from '../framework/useReads.ts'
import {
  judgeManifestCache,
  judgePlaybackTokens,
  judgePlayFromStart,
  judgeVideoPlayback,
  judgeWidevine,
} from './playbackOutcomes.ts'

interface VideoPlaybackCheckProps extends CheckProps {
  label: string
  contentId: string
  channelId?: string
}

/** Play requests count against the account, so only a re-run repeats them. */
const FETCH_ONCE = {
  shouldRetryOnError: false,
  revalidateOnFocus: false,
  revalidateOnReconnect: false,
}
const MANIFEST_CACHE_REFRESH_MS = 60_000

export function PlayFromStartCheck(props: CheckProps) {
  const { playFromStart } = useConfig().config
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.CONFIG_PLAY_FROM_START}
      title="Play from start"
      waitingText="Checking your config..."
      isLoading={false}
      outcome={judgePlayFromStart(playFromStart)}
    />
  )
}

export function VideoPlaybackCheck({
  label,
  contentId,
  channelId,
  ...props
}: VideoPlaybackCheckProps) {
  // Both format settings belong to the query, and the same object feeds the source key and the
  // request. A changed setting therefore changes the key as well, and an answer for one format
  // isn't taken for another.
  const { f1tvFormat: format, f1tvContentPlayFormat: playbackFormat } = useConfig().config
  const query = { contentId, channelId, format, playbackFormat }
  const contentSource = useSource(
    { type: 'contentData', ...query },
    () => fetchPlaybackURLAndContentDetails(query),
    FETCH_ONCE,
  )
  // Undefined until the content request has answered, and also when it failed. It doubles as the
  // key of the manifest source, which ties the second read to the result of the first.
  const stream = contentSource.data?.playbackData.resultObj
  const [content, manifest] = useReads(
    contentSource,
    useSource(stream, () => fetchManifest(stream?.url), FETCH_ONCE),
  )

  // The label is part of the check key, so two rows for different content need different labels to
  // keep their results apart.
  return (
    <CheckRow
      {...props}
      checkKey={[TroubleshootingCheck.VIDEO_PLAYBACK, label]}
      title={`Video playback for ${label}`}
      waitingText="Checking your video playback capability..."
      isLoading={content.isLoading || manifest.isLoading}
      outcome={judgeVideoPlayback(content, manifest)}
    />
  )
}

export function ManifestCacheCheck(props: CheckProps) {
  const { getAll, reset } = window.f1rv.tmeManifestCache
  const source = useSource('tmeManifestCache', getAll, {
    refreshInterval: MANIFEST_CACHE_REFRESH_MS,
  })
  const [cache] = useReads(source)
  // Computed ahead of the markup because the status also decides whether the clear button appears:
  // it is offered only when the judge reports cached manifests.
  const outcome = judgeManifestCache(cache)

  // The reset has to finish before the source is read again, otherwise the row could show the old
  // entries. If the reset rejects, the re-read is skipped and the caller of the action receives
  // the error.
  async function clear(): Promise<void> {
    await reset()
    await source.mutate()
  }

  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.TME_MANIFEST_CACHE}
      title="Manifest cache"
      waitingText="Checking for cached manifests..."
      isLoading={cache.isLoading}
      outcome={outcome}
    >
      {outcome.status === TroubleshootingStatus.INFO && (
        <CheckActionButton
          label="Clear manifest cache"
          tooltip="Clearing the cache sometimes helps with playback issues"
          action={clear}
        />
      )}
    </CheckRow>
  )
}

export function PlaybackTokensCheck(props: CheckProps) {
  const source = useSource('playback-token-cookies', () =>
    window.f1rv.utils.getCookies({ domain: `.${services.sportWebDomain}`, name: 'playToken' }),
  )
  const [cookies] = useReads(source)
  const outcome = judgePlaybackTokens(cookies)

  async function clear(): Promise<void> {
    // Works on the cookies from the latest read, and a read without data counts as an empty list.
    // Removals run in parallel; `mutate` follows only when every one has succeeded, so one
    // rejection skips the refresh without stopping the other removals.
    await Promise.all((cookies.data ?? []).map(removeCookie))
    await source.mutate()
  }

  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.PLAYBACK_TOKENS}
      title="Playback tokens"
      waitingText="Checking for playback tokens..."
      hidesSpinner
      isLoading={cookies.isLoading}
      outcome={outcome}
    >
      {outcome.status === TroubleshootingStatus.INFO && (
        <CheckActionButton
          label="Clear playback tokens"
          tooltip="Clearing playback tokens may help with playback issues, but will break players that are currently playing. To test the ability to play back content, 4 tokens are created in this test, so it's expected that 4 tokens come back, this is expecteds."
          action={clear}
        />
      )}
    </CheckRow>
  )
}

/**
 * `hideActions` is taken out of the props here so that it isn't spread onto `CheckRow`. With it
 * set, the row still reports the CDM but offers no reset.
 */
export function WidevineCheck({ hideActions, ...props }: CheckProps & { hideActions?: boolean }) {
  const [cdm] = useReads(useSource('cdmInformation', window.f1rv.utils.getCDMInformation))
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.WIDEVINE_CDM_VERSION}
      title="Widevine CDM version"
      waitingText="Checking your Widevine CDM status..."
      isLoading={cdm.isLoading}
      outcome={judgeWidevine(cdm.data)}
    >
      {!hideActions && (
        <CheckActionButton
          label="Reset Widevine CDM and restart"
          color="error"
          tooltip="Remove everything related to the current Widevine CDM and restart the application. It's advised to try and reset the persistent licenses before attempting a full reset, but if that doesn't work, this is likely your best option to fix infinite loading."
          action={resetWidevineAndRestart}
        />
      )}
    </CheckRow>
  )
}

/**
 * Returns undefined without a request when there is no address. The body is read before the status
 * is tested because the error message quotes it: a 403 with status text "Forbidden" and an empty
 * body gives "HTTP Error: Forbidden (403): No response body".
 */
async function fetchManifest(url: string | undefined): Promise<string | undefined> {
  if (!url) return undefined
  const response = await fetch(url)
  const body = await response.text()
  if (response.ok) return body
  throw new Error(
    `HTTP Error: ${response.statusText} (${response.status}): ${body || 'No response body'}`,
  )
}

/**
 * Removal goes by URL and name, so the URL is rebuilt from the cookie's own fields. A cookie
 * domain may start with a dot, which doesn't belong in a URL host, so one leading dot is dropped.
 * The scheme follows the `secure` flag, and a missing path becomes "/".
 */
function removeCookie({ secure, domain = '', path, name }: SessionCookie): Promise<void> {
  const host = domain.replace(/^\./, '')
  return window.f1rv.utils.removeCookie(
    `${secure ? 'https' : 'http'}://${host}${path || '/'}`,
    name,
  )
}
