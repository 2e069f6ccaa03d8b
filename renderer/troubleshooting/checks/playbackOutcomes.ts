/*
 * Turns the results of the playback reads into outcomes for the check rows, without fetching or
 * changing anything. The judges test their cases in order and return at the first match, so an
 * early return decides which problem the user hears about when several apply. Most of the outcomes
 * also carry a details object with the data behind the verdict.
 */
import { F1TVApiError } from '../../../shared/f1tv/contentRequest.ts'
import type { F1TVPlaybackResult, TMEManifest } from '../../../shared/f1tv/playbackModel.ts'
import type { CDMInformation } from '../../../shared/ipc/utils.ts'
import { countOf } from '../../../shared/text.ts'
import { formatPlaybackError } from '../../components/f1tv/playbackErrorRules.tsx'
import { failure, info, type Outcome, success, unknown, warning } from '../framework/outcome.ts'
import type { Read } from '../framework/useReads.ts'

export function judgePlayFromStart(playFromStart: boolean): Outcome {
  return playFromStart
    ? warning(
        "You're using the 'Play from start' setting for live streams. This disables all sync controls and can be the cause of issues you're experiencing",
        { playFromStart },
      )
    : success("You're not using the 'Play from start' setting for live streams")
}

export function judgeVideoPlayback(
  content: Read<F1TVPlaybackResult>,
  manifest: Read<unknown>,
): Outcome {
  // Has to come first: until both reads settle, the stream address or manifest may simply not have
  // arrived, and the tests below would report that as a failure.
  if (content.isLoading || manifest.isLoading) {
    return unknown('Loading...', {
      contentDataLoading: content.isLoading,
      manifestDataLoading: manifest.isLoading,
    })
  }

  const { contentDetails, playbackData } = content.data ?? {}
  const playbackError = content.error
  if (playbackError) {
    // Status 451 on an API error is shown as a VPN or proxy message; any other error is shown as
    // its own text.
    const isVPN = playbackError instanceof F1TVApiError && playbackError.response.status === 451
    const message = isVPN
      ? 'F1 TV detected usage of a VPN or proxy. Please disable it and try again.'
      : String(playbackError)
    return failure(message, { playbackError, contentDetails })
  }
  // Reached when the request itself succeeded but brought no address. A message of '200' signals
  // no error that could be explained, so it gets a fixed reason; anything else, including absent
  // data, goes through `formatPlaybackError`.
  if (!playbackData?.resultObj?.url) {
    const reason =
      playbackData?.message === '200'
        ? 'The answer holds no stream address'
        : formatPlaybackError(playbackData)
    return failure(`Failed to retrieve playback URL: ${reason}`, {
      contentDetails,
      formattedErrorDescription: reason,
      errorDescription: playbackData?.errorDescription,
      errorMessage: playbackData?.message,
    })
  }
  // Considered only once an address is known, so a content problem takes precedence. The
  // manifest's text isn't inspected; loading it without an error is enough.
  const manifestError = manifest.error
  return manifestError
    ? failure(`Failed to load manifest: ${manifestError}`, { manifestError, playbackData })
    : success('No playback issues detected', { playbackData })
}

/**
 * A read without data counts as an empty cache. Loading isn't handled here, as
 * `ManifestCacheCheck` passes that flag to its row separately.
 */
export function judgeManifestCache({
  data: cache = {},
  error,
}: Read<Record<string, TMEManifest>>): Outcome {
  if (error) return failure('Failed to load manifest cache', { error })
  const count = Object.keys(cache).length
  return count > 0
    ? info(`Found ${countOf(count, 'manifest')} in the cache`, { cache })
    : success('No manifests cached')
}

/** Only the number of cookies is reported, never their values. */
export function judgePlaybackTokens({
  data,
  error,
  isLoading,
}: Read<readonly unknown[] | undefined>): Outcome {
  if (isLoading) return unknown('Checking for playback tokens...', {})
  if (error) return unknown("Couldn't read the playback tokens")
  const playbackTokenCount = data?.length ?? 0
  return playbackTokenCount > 0
    ? info(`Found ${countOf(playbackTokenCount, 'playback token')}`, { playbackTokenCount })
    : success('No playback tokens found')
}

export function judgeWidevine(cdm: CDMInformation | undefined): Outcome {
  if (!cdm) return unknown('Unable to retrieve CDM information')

  const widevine = cdm.status[cdm.widevineCdmId ?? '']
  // An entry without a version counts as not installed, even if it has a title or status.
  if (!widevine?.version) return failure('Widevine CDM not (correctly) installed', cdm)

  // Only the title and status fall back to the Media Foundation entry, and only where Widevine's
  // own value is empty. The version shown is Widevine's in either case.
  const mediaFoundation = cdm.status[cdm.mediaFoundationWidevineCdmId ?? '']
  const title = widevine.title || mediaFoundation?.title
  const status = widevine.status || mediaFoundation?.status
  return success(`Widevine CDM installed: ${title} v${widevine.version} (${status})`, cdm)
}
