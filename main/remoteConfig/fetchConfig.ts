/*
 * Fetches the maker's remote configuration, checks it and hands it to the config store. One path
 * and query is built first and sent to the hosts in turn. An answer has to pass the status, the
 * signature and the JSON check in that order before it is stored, and a host that fails at any of
 * them yields undefined, which moves the loop on. Once an answer is stored, the end-of-life check
 * starts on the new settings.
 */
import { app } from 'electron'
import type { Config, OtaConfigResponse } from '../../shared/config/config.ts'
import { sleep } from '../../shared/deadline.ts'
import { errorMessage } from '../../shared/errors.ts'
import { getF1TVEntitlement } from '../../shared/f1tv/entitlements.ts'
import { getPlatformSegment } from '../../shared/platformSegment.ts'
import { isRecord } from '../../shared/records.ts'
import { request } from '../../shared/request.ts'
import { getAuthTokens } from '../auth/f1tv/tokens.ts'
import { globalConfig, setOTAConfig } from '../config/store.ts'
import { makerClient } from '../network/makerClient.ts'
import { checkEOL } from './endOfLife.ts'
import { type OtaSignatureVerdict, verifyOtaConfigSignature } from './signature.ts'
import { getTrustedOtaKeys, isUnsignedOtaConfigAllowed } from './trustedKeys.ts'

const REQUEST_TIMEOUT_MS = 5000
const PAUSE_MS = 30_000
const PAUSE_NOTICE = `waiting ${PAUSE_MS / 1000} seconds before retrying`

/**
 * Asks the maker's hosts in turn, with a pause after each that fails, and applies the first answer that
 * is properly signed. Resolves with that answer, or with nothing when every host has failed.
 */
export async function fetchAuthoritativeConfig(
  onHostFailed?: () => void,
): Promise<OtaConfigResponse | undefined> {
  const config = globalConfig
  const pathAndQuery = await getPathAndQuery(config)

  for (const host of [config.f1rvAPIEndpoint, ...config.authoritativeHostnames]) {
    // Turns a network error, a timeout, broken JSON or a failed store into an ordinary miss, so
    // that one host can't end the loop.
    const answer = await fetchFromHost(host, pathAndQuery).catch((error) => {
      console.error(describeFailure(host, errorMessage(error)))
      return undefined
    })
    if (answer) {
      // Not awaited, so the caller has its answer before the user is told anything. The check
      // needs its own catch for that reason, as a rejection would otherwise go unhandled.
      checkEOL().catch((error) => console.error('[config] the end-of-life check failed:', error))
      return answer
    }
    // Called before the pause, so a caller learns of the failure without waiting it out.
    onHostFailed?.()
    // The last host is followed by a pause too: with two failing hosts the call resolves after 60
    // seconds at the earliest.
    await sleep(PAUSE_MS)
  }
  return undefined
}

async function getPathAndQuery({ otaConfigFeatureFlags = [] }: Config): Promise<string> {
  const query = new URLSearchParams({ f1tv_entitlement: getF1TVEntitlement(await getAuthTokens()) })
  if (otaConfigFeatureFlags.length > 0) {
    // Sorted so that the same flags give the same query in whatever order they are configured.
    query.set('features', otaConfigFeatureFlags.toSorted().join(','))
  }
  return `/api/v1/ota-config/${getPlatformSegment(process)}/${app.getVersion()}?${query}`
}

/** The host's answer once it is applied; nothing when the host refuses, or we refuse its answer. */
async function fetchFromHost(
  host: string,
  pathAndQuery: string,
): Promise<OtaConfigResponse | undefined> {
  // The path begins with a slash and so replaces any path that the host entry has.
  const url = new URL(pathAndQuery, host)
  if (globalConfig.environment === 'development') {
    console.debug(`Fetching authoritative config from ${url}`)
  }

  const options = { client: makerClient, timeoutMs: REQUEST_TIMEOUT_MS }
  // The body is kept as raw bytes because the digest is computed over them. It is decoded to text
  // only after the signature check.
  const { response, body } = await request(url, options, async (response) => ({
    response,
    body: new Uint8Array(await response.arrayBuffer()),
  }))
  if (response.status !== 200) {
    console.warn(describeFailure(host, `${response.status} ${response.statusText}`))
    return undefined
  }
  const verdict = checkSignature(url, response, body)
  if (!verdict.ok) {
    console.warn(
      `Rejected authoritative config from ${url.hostname}: ${verdict.reason}, ${PAUSE_NOTICE}`,
    )
    return undefined
  }

  const answer: unknown = JSON.parse(new TextDecoder().decode(body))
  // Throwing here counts as a failure of this host, since the caller catches it and goes on to the
  // next.
  if (!isRecord(answer)) throw new Error('The answer is no JSON object')
  // Awaited before the answer is returned, because the end-of-life check that follows reads the
  // stored configuration.
  await setOTAConfig(answer)
  return answer
}

function checkSignature(
  url: URL,
  { status, headers }: Response,
  body: Uint8Array,
): OtaSignatureVerdict {
  if (isUnsignedOtaConfigAllowed(app.isPackaged, process.env)) return { ok: true }
  // A header that is absent goes in as undefined and comes back as a refusal with its own reason.
  // The pathname leaves out the query, as the signature covers the path alone.
  return verifyOtaConfigSignature({
    status,
    path: url.pathname,
    body,
    contentDigest: headers.get('content-digest') ?? undefined,
    signatureInput: headers.get('signature-input') ?? undefined,
    signature: headers.get('signature') ?? undefined,
    trustedKeys: getTrustedOtaKeys(app.isPackaged),
    nowMs: Date.now(),
  })
}

function describeFailure(host: string, cause: string): string {
  return `Failed to fetch authoritative config from ${host}: ${cause}, ${PAUSE_NOTICE}`
}
