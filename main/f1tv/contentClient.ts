/*
 * Binds the shared content client to the main process: its config, its account tokens, Electron's
 * network stack and the manifest cache.
 */
import { net } from 'electron'
import { createContentClient } from '../../shared/f1tv/contentClient.ts'
import { getTokens } from '../auth/f1tv/account.ts'
import { globalConfig } from '../config/store.ts'
import { tmeManifestCache } from '../players/tmeManifestCache.ts'

export const {
  fetchPlaybackURLAndContentDetails,
  fetchUserLocation,
  getContentDetails,
  getOverrides,
  getPageContent,
  getSearchResults,
  getUserSelections,
  mutateUserSelections,
} = createContentClient({
  // A function, so the config is looked up at the time of asking.
  getConfig: () => globalConfig,
  getTokens,
  fetch: (url, init) => net.fetch(url, init),
  manifestCache: tmeManifestCache,
})
