/*
 * Asks the content API for the user's location, pages, search results and the user's list, and
 * changes that list. The functions fill a path template, add headers where needed and hand the
 * request to `fetchContentAnswer`, which throws on any status but 200. Pages and searches go out
 * without a token and share `pageRequest` and `mapPageContent`. The list needs the entitlement
 * token, so for a signed-out user its calls fail before anything is sent.
 */
import { invariant } from '../invariant.ts'
import { encodePathSegment } from '../pathSegment.ts'
import type {
  ContentId,
  F1TVPageContent,
  F1TVResponse,
  UserLocationResponse,
  UserSelectionsResponse,
} from './contentModel.ts'
import { type ContentClientHost, fetchContentAnswer } from './contentRequest.ts'
import { F1TVEntitlement } from './entitlements.ts'
import { AvailableAlso } from './enumerations.ts'
import { mapPageContent } from './pageContent.ts'
import { PAGE_SEARCH } from './pageIds.ts'
import type { ContentRequestOptions } from './requestOverrides.ts'

export const MIN_SEARCH_LENGTH = 3

/**
 * The templates are also the keys under which the settings override a request, so editing one
 * detaches the overrides configured for it.
 */
const LOCATION_TEMPLATE = '/1.0/R/:language/:format/ALL/USER/LOCATION'
const PAGE_TEMPLATE = '/2.0/R/ENG/:format/ALL/PAGE/:pageId/:entitlement/:groupId'
const MY_LIST_TEMPLATE =
  '/2.0/R/ENG/:format/ALL/CONTENT/USERSELECTIONS/MYLIST/:entitlement/:groupId'
const MY_LIST_CHANGE_TEMPLATE = '/1.0/R/ENG/:format/ALL/USERS/LISTS/MYLIST'

/** Everyone browses the whole catalogue, whatever their own tier may play. */
const WHOLE_CATALOGUE = { entitlement: F1TVEntitlement.PREMIUM, groupId: 2 }

export async function fetchUserLocation(
  host: ContentClientHost,
  format: string,
  language = 'ENG',
  opts?: ContentRequestOptions,
): Promise<UserLocationResponse> {
  const { entitlementToken } = await host.getTokens()
  // The location can be asked for while signed out: a missing token leaves the header away instead
  // of failing as `requireEntitlementToken` does.
  const headers = entitlementToken ? { Entitlementtoken: entitlementToken } : undefined
  return fetchContentAnswer(
    host,
    { template: LOCATION_TEMPLATE, params: { language, format }, headers, opts },
    'Failed to fetch user location',
  )
}

export async function getPageContent(
  host: ContentClientHost,
  { pageId, format = AvailableAlso.WebHLS }: { pageId: ContentId; format?: string },
): Promise<F1TVPageContent> {
  const failure = `Failed to get content for page ${pageId}`
  return mapPageContent(
    pageId,
    await fetchContentAnswer(host, pageRequest(pageId, format), failure),
  )
}

export async function getSearchResults(
  host: ContentClientHost,
  { query, format = AvailableAlso.WebHLS }: { query: string; format?: string },
): Promise<F1TVPageContent> {
  // The length counts spaces too. "ab" throws here, before any request; "spa" passes.
  if (query.length < MIN_SEARCH_LENGTH) {
    throw new Error(`Query must be at least ${MIN_SEARCH_LENGTH} characters long`)
  }
  // A search is an ordinary page request with a query added. The text stays raw here because it is
  // encoded when the address is built: "spa & more" leaves as `search=spa+%26+more`.
  const request = { ...pageRequest(PAGE_SEARCH, format), query: { search: query } }
  const failure = `Failed to get search results for query ${query}`
  return mapPageContent(PAGE_SEARCH, await fetchContentAnswer(host, request, failure))
}

export async function getUserSelections(
  host: ContentClientHost,
  { format, opts }: { format: string; opts?: ContentRequestOptions },
): Promise<UserSelectionsResponse> {
  const headers = {
    Entitlementtoken: await requireEntitlementToken(host),
    'X-F1-Device-Info': (await host.getConfig()).f1tvDeviceInfo,
  }
  const params = { format, ...WHOLE_CATALOGUE }
  return fetchContentAnswer(
    host,
    { template: MY_LIST_TEMPLATE, params, query: { maxResults: 100 }, headers, opts },
    'Failed to get user selections',
  )
}

/** "PUT" adds the item to the user's list, "DELETE" takes it off. */
export async function mutateUserSelections(
  host: ContentClientHost,
  contentId: ContentId,
  method: 'PUT' | 'DELETE',
  format: string,
  opts?: ContentRequestOptions,
): Promise<F1TVResponse<unknown>> {
  const headers = {
    'content-type': 'application/json',
    Entitlementtoken: await requireEntitlementToken(host),
  }
  // The id keeps the type it came with: 1000 gives `{"contentId":1000}`, while "1000" would be
  // sent in quotes.
  const body = JSON.stringify({ contentId })
  return fetchContentAnswer(
    host,
    { template: MY_LIST_CHANGE_TEMPLATE, params: { format }, method, headers, body, opts },
    'Failed to mutate user selections',
  )
}

/**
 * Reads the tokens anew at each call, so a sign-in counts from the next request on. The steering
 * request in `contentDetails.ts` relies on it as well.
 */
export async function requireEntitlementToken(host: ContentClientHost): Promise<string> {
  const { entitlementToken } = await host.getTokens()
  invariant(entitlementToken, 'Missing entitlementToken')
  return entitlementToken
}

/**
 * Encoding keeps an id within its own segment: the slash in "../USER" becomes `%2F`, so it can't
 * lead to another endpoint.
 */
function pageRequest(pageId: ContentId, format: string) {
  return {
    template: PAGE_TEMPLATE,
    params: { format, pageId: encodePathSegment(pageId), ...WHOLE_CATALOGUE },
  }
}
