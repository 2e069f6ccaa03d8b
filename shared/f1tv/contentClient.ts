import {
  fetchUserLocation,
  getPageContent,
  getSearchResults,
  getUserSelections,
  mutateUserSelections,
} from './catalogueRequests.ts'
import { getContentDetails } from './contentDetails.ts'
import type { ContentClientHost } from './contentRequest.ts'
import { fetchPlaybackURLAndContentDetails } from './playback.ts'
import { type ContentRequestOptions, resolveOverrides } from './requestOverrides.ts'

/**
 * The client of F1 TV's content API. The main process and the pages each make one; it keeps no state,
 * so a changed setting or token applies to the next request.
 */
export function createContentClient(host: ContentClientHost) {
  return {
    fetchPlaybackURLAndContentDetails: fetchPlaybackURLAndContentDetails.bind(null, host),
    fetchUserLocation: fetchUserLocation.bind(null, host),
    getContentDetails: getContentDetails.bind(null, host),
    getPageContent: getPageContent.bind(null, host),
    getSearchResults: getSearchResults.bind(null, host),
    getUserSelections: getUserSelections.bind(null, host),
    mutateUserSelections: mutateUserSelections.bind(null, host),
    getOverrides: async (key: string, opts?: ContentRequestOptions) =>
      resolveOverrides(await host.getConfig(), key, opts),
  }
}
