import { net } from 'electron'
import { errorMessage } from '../../../shared/errors.ts'
import type { StayLiveTokens, StayLiveUser } from '../../../shared/ipc/stayLiveAuth.ts'
import { isRecord } from '../../../shared/records.ts'
import { requireService } from '../../../shared/services.ts'
import { fetchAccountReply, isOutage } from '../accountRequest.ts'

/** The sign-in library of the sites' own pages. */
const AUTH_CLIENT = btoa(JSON.stringify({ name: 'auth0-react', version: '1.8.0' }))

/** Status 0 stands for no answer. */
export async function lookUpUser(
  accessToken: string,
): Promise<{ status: number; user?: StayLiveUser }> {
  try {
    const { status, body } = await fetchAccountReply(net, `${requireService('stayLiveAPI')}/user`, {
      headers: { Authorization: `Bearer ${accessToken}` },
    })
    return { status, user: status === 200 && isRecord(body?.message) ? body.message : undefined }
  } catch (error) {
    console.warn(`[staylive] Failed to fetch StayLive user: ${errorMessage(error)}`)
    return { status: 0 }
  }
}

/** The new tokens, or an answer without an access token when the refresh token is no longer good. */
export async function renewToken(
  refreshToken: string,
  siteOrigin: string,
): Promise<StayLiveTokens['body']> {
  const platform = await getPlatformConfig(new URL(siteOrigin).hostname)
  const { ok, status, body } = await fetchAccountReply(
    net,
    `${requireService('stayLiveOAuth')}/oauth/token`,
    {
      method: 'POST',
      headers: {
        'auth0-client': AUTH_CLIENT,
        'content-type': 'application/json',
        Referer: `${siteOrigin}/`,
      },
      body: JSON.stringify({
        organization: platform.organization_id,
        sessionCheckExpiryDays: 7,
        client_id: platform.client_id,
        grant_type: 'refresh_token',
        refresh_token: refreshToken,
        redirect_uri: siteOrigin,
      }),
    },
  )
  if (isOutage(status)) throw renewalFailure(status)
  if (body && ((ok && body.access_token) || body.error === 'invalid_grant')) return body
  throw renewalFailure(status, body?.error)
}

async function getPlatformConfig(domain: string): Promise<Record<string, unknown>> {
  const url = `${requireService('stayLiveAPI')}/platforms/by-domain/${domain}`
  const { status, body } = await fetchAccountReply(net, url)
  const platform = isRecord(body?.message) && body.message.platform
  if (!isRecord(platform)) throw renewalFailure(status)
  return platform
}

function renewalFailure(status: number, reason?: unknown): Error {
  return new Error(`StayLive token renewal failed (${status}${reason ? `: ${reason}` : ''})`)
}
