import { preload } from 'swr'
import type { Config } from '../../../shared/config/config.ts'
import { fetchPlaybackURLAndContentDetails } from '../../components/f1tv/contentClient.ts'

// The route table imports this module, so it must stay clear of the player's own code.

export interface PlayerRouteParams {
  readonly contentId?: string
  readonly channelId?: string
}

type PlayerContentKey = ReturnType<typeof getPlayerContentKey>

export function getPlayerContentKey(
  { contentId = '', channelId }: PlayerRouteParams,
  config: Config,
) {
  return { contentId, channelId, playbackFormat: config.f1tvContentPlayFormat }
}

export function fetchPlayerContent(key: PlayerContentKey) {
  return fetchPlaybackURLAndContentDetails(key)
}

/** Starts the requests of a player window while its code is still loading. */
export async function preloadPlayerContent(params: PlayerRouteParams): Promise<void> {
  const key = getPlayerContentKey(params, await window.f1rv.config.get())
  // The page gets the same failure from the cache, and shows it.
  preload(key, fetchPlayerContent).catch(() => {})
}
