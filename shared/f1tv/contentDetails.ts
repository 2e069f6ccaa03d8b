/*
 * Fetches the details of one video and, if they carry a steering reference, follows it with a
 * second request. The order is fixed, since address, method and body of the second come out of the
 * first answer. Failing details make `getContentDetails` throw, whereas failing steering is logged
 * and leaves `steering` undefined.
 */
import { encodePathSegment } from '../pathSegment.ts'
import { requireEntitlementToken } from './catalogueRequests.ts'
import type { ContentId, F1TVContentContainer } from './contentModel.ts'
import { type ContentClientHost, fetchContentAnswer, sendContentRequest } from './contentRequest.ts'
import { getF1TVEntitlement } from './entitlements.ts'
import { AvailableAlso } from './enumerations.ts'
import type { APICallReference, ContentDetailsResponse, SteeringResponse } from './playbackModel.ts'
import type { ContentRequestOptions } from './requestOverrides.ts'

const DETAILS_TEMPLATE = '/4.0/R/ENG/:format/ALL/CONTENT/VIDEO/:contentId/:entitlement/:groupId'

export interface ContentDetailsQuery {
  readonly contentId: ContentId
  readonly format?: string
  readonly opts?: ContentRequestOptions
}

export interface ContentDetailsResult {
  readonly contentDetails?: F1TVContentContainer
  readonly steering?: SteeringResponse
}

export async function getContentDetails(
  host: ContentClientHost,
  query: ContentDetailsQuery,
): Promise<ContentDetailsResult> {
  const { resultCode, errorDescription, message, resultObj } = await fetchContentDetails(
    host,
    query,
  )
  // Status 200 is already certain here, but the envelope can still report a failure of its own.
  if (resultCode !== 'OK') {
    throw new Error(
      `Failed to get content details for ${query.contentId}: ${errorDescription} (${message})`,
    )
  }
  // An "OK" answer without containers isn't an error: the caller gets `contentDetails` as
  // undefined.
  const contentDetails = resultObj?.containers?.[0]
  if (!resultObj?.steering) return { contentDetails }

  // Steering is only advice: the stream plays without it.
  const steering = await fetchAPICallReference(host, resultObj.steering).catch((error) => {
    console.warn('[f1tv] Failed to fetch steering data', error)
    return undefined
  })
  return { contentDetails, steering }
}

async function fetchContentDetails(
  host: ContentClientHost,
  { contentId, format = AvailableAlso.WebHLS, opts }: ContentDetailsQuery,
): Promise<ContentDetailsResponse> {
  // The user's own tier, unlike the fixed one of pages and searches. It goes into both path and
  // query, so the two agree unless an override changes one.
  const entitlement = getF1TVEntitlement(await host.getTokens())
  const params = { format, contentId: encodePathSegment(contentId), entitlement, groupId: 2 }
  return fetchContentAnswer(
    host,
    { template: DETAILS_TEMPLATE, params, query: { contentId, entitlement }, opts },
    `Failed to get content for page ${contentId}`,
  )
}

async function fetchAPICallReference(
  host: ContentClientHost,
  { uri, httpMethod, body }: APICallReference,
): Promise<SteeringResponse | undefined> {
  // Doesn't use `fetchContentAnswer`, because a refusal should give undefined, not an error. What
  // still throws, such as a missing token or malformed JSON, is caught in `getContentDetails`. An
  // empty body is left out, since `fetch` rejects a GET that has one.
  const { response, text } = await sendContentRequest(host, {
    template: uri,
    method: httpMethod,
    body: body || undefined,
    headers: {
      ...(body && { 'content-type': 'text/plain;charset=UTF-8' }),
      Entitlementtoken: await requireEntitlementToken(host),
      'x-f1-device-info': (await host.getConfig()).f1tvDeviceInfo,
    },
  })
  return response.ok ? JSON.parse(text) : undefined
}
