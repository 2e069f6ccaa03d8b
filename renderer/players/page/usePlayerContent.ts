/*
 * Requests the content for the route's ids, finds the wanted stream in it and has the caller's
 * `buildSource` turn the playback answer into a source. A failure of either step ends up in
 * `failure`, while an answer that denies playback sets `isRefused` and yields no source. `retry`
 * repeats the request, and its new answer triggers a new build through the effect in `useSource`.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import useSWR from 'swr'
import type { Config } from '../../../shared/config/config.ts'
import { errorMessage } from '../../../shared/errors.ts'
import type { F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import { F1TVApiError } from '../../../shared/f1tv/contentRequest.ts'
import type { ContentPlayResponse, F1TVPlaybackResult } from '../../../shared/f1tv/playbackModel.ts'
import { buildStreamData, getStreamLatencyOffset } from '../../../shared/players/streamData.ts'
import { MAIN_FEED_TITLE } from '../../../shared/players/syncStreams.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import {
  fetchPlayerContent,
  getPlayerContentKey,
  type PlayerRouteParams,
} from './playerContentRequest.ts'

/**
 * The source is unknown here, so code that takes this type works with the content of either
 * engine.
 */
export type PlayerContent = ReturnType<typeof usePlayerContent<unknown>>

export type SourceBuilder<Source> = (
  config: Config,
  response: ContentPlayResponse,
  urlPrefix: string | undefined,
  playFromStart: boolean,
  latencyOffset: number,
) => Promise<Source>

interface SourceOptions<Source> {
  readonly buildSource: SourceBuilder<Source>
  readonly playFromStart: boolean
  /** Goes in front of the manifest's address. */
  readonly urlPrefix?: string
}

/** From the ids of the route to a source that can be played, or to the reason why there is none. */
export function usePlayerContent<Source>(
  params: PlayerRouteParams,
  options: SourceOptions<Source>,
) {
  const { config } = useConfig()
  const key = getPlayerContentKey(params, config)
  const { contentId, channelId } = key
  // A ref and not state, because `retry` must read the outcome right after its await, where state
  // would still be that of the old render.
  const hasFailed = useRef(false)
  // Revalidation on focus and reconnect is off because each new answer builds a new source, which
  // would restart a running video.
  const { data, error, mutate } = useSWR<F1TVPlaybackResult, unknown>(key, fetchPlayerContent, {
    revalidateOnFocus: false,
    revalidateOnReconnect: false,
    shouldRetryOnError: false,
    // Trying again builds the source again, also from an answer that says the same.
    compare: Object.is,
    onError(failure) {
      hasFailed.current = true
      logRequestFailure(failure)
    },
  })

  const { contentDetails, playbackData, manifestV2 = false } = data ?? {}
  const stream = findStream(contentDetails, channelId)
  const streamData = useMemo(
    () => stream && buildStreamData(stream, contentId, contentDetails, manifestV2),
    [stream, contentId, contentDetails, manifestV2],
  )
  const built = useSource(playbackData, options, getStreamLatencyOffset(stream))

  /** Rejects when the request fails again. `mutate` alone resolves in either case. */
  async function retry(): Promise<void> {
    // Must be cleared before the request, or the failure of the previous attempt would make a
    // successful one reject.
    hasFailed.current = false
    await mutate()
    if (hasFailed.current) throw new Error('The content request failed again')
  }

  return {
    contentId,
    channelId,
    contentDetails,
    playbackData,
    isRefused: playbackData !== undefined && !isUsablePlayResponse(playbackData),
    stream,
    streamData,
    source: built.source,
    failure: error ?? built.failure,
    retry,
  }
}

function isUsablePlayResponse({ message, resultObj }: ContentPlayResponse): boolean {
  // Either sign is enough: an answer with another message still counts as usable if it brings an
  // address. With neither, it is a refusal.
  return message === '200' || Boolean(resultObj?.url)
}

/** The text of a refusal quotes the answer's body, which is for the dialog alone. */
function logRequestFailure(failure: unknown): void {
  const reason =
    failure instanceof F1TVApiError
      ? `HTTP status ${failure.response.status} from ${URL.parse(failure.response.url)?.host}`
      : errorMessage(failure)
  console.error(`[player] The content request failed: ${reason}`)
}

function findStream(details: F1TVContentContainer | undefined, channelId: string | undefined) {
  // The route's id is text, so the stream's is converted before comparing. Without a channel in
  // the route the main feed is found by its title. Undefined if the details are missing or nothing
  // matches.
  return details?.metadata?.additionalStreams?.find((stream) =>
    channelId ? String(stream.channelId) === channelId : stream.title === MAIN_FEED_TITLE,
  )
}

/** Only a new response or prefix builds a new source: a change of a setting mustn't restart the video. */
function useSource<Source>(
  response: ContentPlayResponse | undefined,
  { buildSource, playFromStart, urlPrefix }: SourceOptions<Source>,
  latencyOffset: number,
) {
  const { config } = useConfig()
  const [built, setBuilt] = useState<{ source?: Source; failure?: unknown }>({})
  // Reads the settings as they are when a build starts. The response and the prefix are passed in
  // because they alone trigger the effect.
  const build = useEffectEvent((usable: ContentPlayResponse, prefix: string | undefined) =>
    buildSource(config, usable, prefix, playFromStart, latencyOffset),
  )

  useEffect(() => {
    if (!response) return
    // A refusal also drops the source or failure of an earlier answer.
    if (!isUsablePlayResponse(response)) return setBuilt({})
    // Builds may finish out of order. If a second response arrives while the first is still
    // building, the cleanup sets the first one's flag to false, and its late result is logged but
    // not stored.
    let isCurrent = true
    build(response, urlPrefix).then(
      (source) => {
        const { streamType, url = '' } = response.resultObj ?? {}
        console.info(`[player] Playing ${streamType} from ${URL.parse(url)?.host}`)
        if (isCurrent) setBuilt({ source })
      },
      (failure) => {
        console.error(`[player] Couldn't build the source: ${errorMessage(failure)}`)
        // Replaces the whole state, so a failed build leaves no earlier source behind.
        if (isCurrent) setBuilt({ failure })
      },
    )
    return () => {
      isCurrent = false
    }
  }, [response, urlPrefix])

  return built
}
