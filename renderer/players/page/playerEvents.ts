import { PlayerType } from '../../../shared/config/enumerations.ts'
import { getF1TVEntitlement } from '../../../shared/f1tv/entitlements.ts'
import { getContentDetailContainerTitle } from '../../../shared/f1tv/titles.ts'
import { getCdnType } from '../../../shared/players/cdnType.ts'
import type { StreamData } from '../../../shared/players/records.ts'
import { trackEvent } from '../../main_window/kit/analytics.ts'
import { isEngineError, type RefusedResponse } from '../engine/engineErrors.ts'
import type { PlayerContent } from './usePlayerContent.ts'

// The usage events of the player page.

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

export function trackRefusedPlayRequest({ playbackData, streamData }: PlayerContent): void {
  trackEvent('playback_error', {
    ...streamAnalyticsFields(streamData),
    source: 'api',
    code: playbackData?.message,
    message: playbackData?.errorDescription,
  })
}

export function trackPlayerError(content: PlayerContent, error: unknown): void {
  const { code, category } = isEngineError(error) ? error : {}
  trackEvent('player_error', { ...engineFields(content), code, category })
}

export async function trackConcurrencyError(content: PlayerContent, response: RefusedResponse) {
  trackEvent('concurrency_error', await readRefusalFields(content, response))
}

export async function trackLicenseError(content: PlayerContent, response: RefusedResponse) {
  const { platform, arch, runningUnderARM64Translation } = await window.f1rv.utils.getSystemInfo()
  trackEvent('drm_license_error', {
    ...(await readRefusalFields(content, response)),
    platform,
    arch,
    runningUnderARM64Translation: String(runningUnderARM64Translation),
  })
}

async function readRefusalFields(content: PlayerContent, { status }: RefusedResponse) {
  const windows = await window.f1rv.setupManager.getWindows()
  return {
    ...engineFields(content),
    code: status,
    statusText: status,
    player_count: windows.filter(({ type }) => type === 'f1tv.player').length,
    entitlement: getF1TVEntitlement(await window.f1rv.f1tvAuth.getTokens()),
  }
}

function engineFields({ streamData, playbackData }: PlayerContent) {
  return {
    ...streamAnalyticsFields(streamData),
    source: PlayerType.OPEN,
    cdn_type: getCdnType(playbackData?.resultObj?.url),
  }
}

function streamAnalyticsFields(streamData: StreamData | undefined) {
  return {
    meeting_key: streamData?.meetingKey,
    session_key: streamData?.sessionKey,
    channel_id: streamData?.channelId,
    channel_type: streamData?.type,
    stream_title: streamData?.title,
  }
}
