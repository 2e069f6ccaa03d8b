/*
 * Builds the renderer's content client with the shared factory: config, tokens and manifest cache
 * come over the window.f1rv bridge, and requests go through the window's own fetch.
 */
import { createContentClient } from '../../shared/f1tv/contentClient.ts'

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
  // The arrow functions look up the bridge at each call, not when this module loads.
  getConfig: () => window.f1rv.config.get(),
  getTokens: () => window.f1rv.f1tvAuth.getTokens(),
  fetch: (url, init) => fetch(url, init),
  manifestCache: {
    getCache: (...args) => window.f1rv.tmeManifestCache.getCache(...args),
    setCache: (...args) => window.f1rv.tmeManifestCache.setCache(...args),
  },
})
