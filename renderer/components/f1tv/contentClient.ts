/*
 * Builds one content client when the module loads and exports its methods as separate functions.
 * The config, the tokens and the manifest cache are looked up at each call.
 */
import { createContentClient } from '../../../shared/f1tv/contentClient.ts'
import { CONFIG_SOURCE } from '../../main_window/kit/useConfig.tsx'
import { readMainProcessValue } from '../../main_window/kit/useMainProcessValue.ts'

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
  getConfig: () => readMainProcessValue(CONFIG_SOURCE),
  getTokens: () => window.f1rv.f1tvAuth.getTokens(),
  // The wrapper matters: a browser's `fetch` throws when it is called as a method of another
  // object.
  fetch: (url, init) => fetch(url, init),
  manifestCache: {
    getCache: (...args) => window.f1rv.tmeManifestCache.getCache(...args),
    setCache: (...args) => window.f1rv.tmeManifestCache.setCache(...args),
  },
})
