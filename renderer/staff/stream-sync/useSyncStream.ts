/*
 * Fetches one stream for a player and prepares what the page needs to play it. The request goes
 * through SWR, and its playback data then passes through a second asynchronous step that builds
 * the player source. The raw result and the details of the stream come straight from the fetched
 * data, so they can be there before the source is.
 */
import { useEffect, useState } from 'react'
import useSWR from 'swr'
import { errorMessage } from '../../../shared/errors.ts'
import type { F1TVPlayer } from '../../../shared/f1tv/enumerations.ts'
import type { ContentPlayResponse } from '../../../shared/f1tv/playbackModel.ts'
import { buildStreamData } from '../../../shared/players/streamData.ts'
import { fetchPlaybackURLAndContentDetails } from '../../components/f1tv/contentClient.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import {
  type OpenPlayerSource,
  openPlayerGetSourceConfig,
} from '../../players/sources/openPlayerSource.ts'

interface SyncStreamRequest {
  readonly contentId: string
  /** The channel that plays. */
  readonly channelId: string
  /** Whether to ask without naming the channel, as a player of the main feed does. */
  readonly isDefaultChannel?: boolean
  readonly player: F1TVPlayer
  readonly urlPrefix?: string
  /** Whether the previous stream stays until the next one has been fetched. */
  readonly keepPreviousData?: boolean
}

export type SyncPageStream = ReturnType<typeof useSyncStream>

/** The stream of one of the page's players. It has no source while it loads, and after a failure. */
export function useSyncStream(request: SyncStreamRequest) {
  const { contentId, channelId, isDefaultChannel, player, urlPrefix, keepPreviousData } = request
  const { config } = useConfig()
  // SWR serialises the key, so an equal object from the next render starts no new request.
  // Refetching on focus, reconnect and error is off, because a different answer would rebuild the
  // source under a running player.
  const { data: result, error } = useSWR(
    {
      contentId,
      channelId: isDefaultChannel ? undefined : channelId,
      playbackFormat: config.f1tvContentPlayFormat,
      playerOverride: player,
    },
    (query) => fetchPlaybackURLAndContentDetails(query),
    {
      shouldRetryOnError: false,
      revalidateOnFocus: false,
      revalidateOnReconnect: false,
      keepPreviousData,
    },
  )
  // SWR can still hold older data next to an error, so the error is checked first and takes the
  // source away.
  const source = useSource(error ? undefined : result?.playbackData, urlPrefix)

  // The lookup uses `channelId` even when the request left it out, so a default channel gets its
  // details too.
  const stream = result?.contentDetails?.metadata?.additionalStreams?.find(
    (one) => String(one.channelId) === channelId,
  )
  const streamData =
    result && stream && buildStreamData(stream, contentId, result.contentDetails, result.manifestV2)
  return { result, streamData, source }
}

function useSource(response: ContentPlayResponse | undefined, urlPrefix: string | undefined) {
  const { config } = useConfig()
  const [source, setSource] = useState<OpenPlayerSource>()
  // A newer response can arrive while a source is being built; the flag then drops the late one.
  // As `catch` comes before `then`, a failed build yields `undefined` and clears the previous
  // source.
  useEffect(() => {
    if (!response) return setSource(undefined)
    let isCurrent = true
    void openPlayerGetSourceConfig(config, response, urlPrefix)
      .catch((error) => void console.error(`[staff] No source: ${errorMessage(error)}`))
      .then((built) => isCurrent && setSource(built))
    return () => {
      isCurrent = false
    }
  }, [config, response, urlPrefix])
  return source
}
