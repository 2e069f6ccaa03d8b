/*
 * Turns the state of a player page into named usage events. Two helpers at the end supply the
 * fields that events share: one describes the stream, the other adds the delivery network to it.
 * Events about failures can also carry account data, which has to be fetched over the
 * `window.f1rv` bridge first. Those functions are asynchronous and reject when the fetch fails, in
 * which case the event isn't sent and the caller has to catch the rejection.
 */
import { PlayerType } from '../../../shared/config/enumerations.ts'
import { getF1TVEntitlement } from '../../../shared/f1tv/entitlements.ts'
import { getContentDetailContainerTitle } from '../../../shared/f1tv/titles.ts'
import { getCdnType } from '../../../shared/players/cdnType.ts'
import type { StreamData } from '../../../shared/players/records.ts'
import { trackEvent, trackFeature } from '../../main_window/kit/analytics.ts'
import {
  describePlayerError,
  getErrorName,
  isEngineError,
  type RefusedResponse,
} from '../engine/engineErrors.ts'
import type { PlayerContent } from './usePlayerContent.ts'

// The usage events of both player pages.

export function trackPlaybackStart(content: PlayerContent, playFromStart: boolean): void {
  const { contentId, contentDetails, playbackData, streamData } = content
  trackEvent('video_playback', {
    ...streamAnalyticsFields(streamData),
    cdn_type: getCdnType(playbackData?.resultObj?.url),
    stream_type: playbackData?.resultObj?.streamType,
    content_id: contentId,
    content_title: contentDetails && getContentDetailContainerTitle(contentDetails),
    play_from_start: String(playFromStart),
  })
}

/**
 * The answer's `message` holds a status such as '200' and so is sent as the code, while the
 * readable text comes from `errorDescription`.
 */
export function trackRefusedPlayRequest({ playbackData, streamData }: PlayerContent): void {
  trackEvent('playback_error', {
    ...streamAnalyticsFields(streamData),
    source: 'api',
    code: playbackData?.message,
    message: playbackData?.errorDescription,
  })
}

export function trackPlayerFeature(
  { streamData }: Pick<PlayerContent, 'streamData'>,
  feature: string,
  fields?: Readonly<Record<string, unknown>>,
): void {
  // The caller's fields come last and win over a stream field of the same name.
  trackFeature(feature, { ...streamAnalyticsFields(streamData), ...fields })
}

/** The two times are the playhead's seconds on the stream's own timeline and since 1970. */
export function trackStall(
  content: PlayerContent,
  type: 'started' | 'ended',
  relativeTime: number | undefined,
  absoluteTime: number | undefined,
): void {
  // `timestamp` is the wall clock in milliseconds, unlike the two playhead times, which are in
  // seconds.
  trackEvent('player_stalled', {
    ...deliveryFields(content),
    type,
    timestamp: Date.now(),
    relative_time: relativeTime,
    absolute_time: absoluteTime,
  })
}

export async function trackPlayerError(content: PlayerContent, source: PlayerType, error: unknown) {
  // Anything can be thrown, so an error that isn't the engine's leaves both fields undefined.
  const { code, category } = isEngineError(error) ? error : {}
  const fields = { ...deliveryFields(content), source, code }
  // The open-source player's event ends here, with the category and without account data, so it
  // needs no fetch. For the other player the name, message and account fields follow.
  if (source === PlayerType.OPEN) return trackEvent('player_error', { ...fields, category })

  trackEvent('player_error', {
    ...fields,
    name: getErrorName(error),
    timestamp: Date.now(),
    message: describePlayerError(error),
    ...(await readAccountFields()),
  })
}

export async function trackConcurrencyError(
  content: PlayerContent,
  source: PlayerType,
  response: RefusedResponse,
) {
  trackEvent('concurrency_error', await readRefusalFields(content, source, response))
}

export async function trackLicenseError(
  content: PlayerContent,
  source: PlayerType,
  response: RefusedResponse,
) {
  // Both this and the refusal fields are awaited before the event goes out, so a failure of either
  // loses the event.
  const { platform, arch, runningUnderARM64Translation } = await window.f1rv.utils.getSystemInfo()
  trackEvent('drm_license_error', {
    ...(await readRefusalFields(content, source, response)),
    platform,
    arch,
    runningUnderARM64Translation: String(runningUnderARM64Translation),
  })
}

async function readRefusalFields(
  content: PlayerContent,
  source: PlayerType,
  { status }: RefusedResponse,
) {
  const accountFields = await readAccountFields()
  return { ...deliveryFields(content), source, code: status, statusText: status, ...accountFields }
}

async function readAccountFields() {
  const windows = await window.f1rv.setupManager.getWindows()
  // Counts the player windows among all windows: two players beside one window of another type
  // give 2. The tokens are read only after the windows have been listed.
  return {
    player_count: windows.filter(({ type }) => type === 'f1tv.player').length,
    entitlement: getF1TVEntitlement(await window.f1rv.f1tvAuth.getTokens()),
  }
}

function deliveryFields({ streamData, playbackData }: PlayerContent) {
  return {
    ...streamAnalyticsFields(streamData),
    cdn_type: getCdnType(playbackData?.resultObj?.url),
  }
}

/**
 * Without stream data each field is undefined, so events can be sent before the stream is known.
 */
function streamAnalyticsFields(streamData: StreamData | undefined) {
  return {
    meeting_key: streamData?.meetingKey,
    session_key: streamData?.sessionKey,
    channel_id: streamData?.channelId,
    channel_type: streamData?.type,
    stream_title: streamData?.title,
  }
}
