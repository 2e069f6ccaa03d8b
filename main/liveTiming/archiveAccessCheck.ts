/*
 * Finds out whether the user's sign-in opens the timing archive, by asking for one file there.
 * `checkArchiveAccess` settles the path, reads the token and stops early without one; `tryFile`
 * makes the request and classifies the answer. Failures on the way are logged and returned as a
 * network error.
 */
import { net } from 'electron'
import { errorMessage } from '../../shared/errors.ts'
import {
  ArchiveAccessOutcome,
  type ArchiveAccessResult,
  classifyArchiveAccessResponse,
  resolveArchiveAccessCheckPath,
} from '../../shared/liveTiming/archiveAccess.ts'
import { MAX_RESPONSE_BODY_LENGTH, SILENCE_LIMIT_MS } from '../../shared/liveTiming/feedErrors.ts'
import {
  archiveAuthHeaders,
  browserRequestHeaders,
} from '../../shared/liveTiming/requestHeaders.ts'
import { timingOrigin } from '../../shared/liveTiming/sources.ts'
import { redactLogText } from '../../shared/redaction/redactLogText.ts'
import { type RequestOptions, request } from '../../shared/request.ts'
import { getSubscriptionToken } from '../auth/f1tv/cookies.ts'
import { globalConfig } from '../config/store.ts'

const FAILED = '[livetiming] archive access check failed:'

/** Tries the timing archive with the user's sign-in. Never fails: every problem is an outcome. */
export async function checkArchiveAccess(): Promise<ArchiveAccessResult> {
  const path = getCheckPath()
  // A token that can't be read counts as no sign-in.
  const token = await getSubscriptionToken().catch(() => undefined)
  if (!token) return { outcome: ArchiveAccessOutcome.SIGNED_OUT, path }

  try {
    const result = await tryFile(path, token)
    if (result.outcome !== ArchiveAccessOutcome.OK) {
      console.warn(FAILED, result.outcome, result.httpStatus)
    }
    return { ...result, path }
  } catch (failure) {
    // The token is replaced first, while it still stands in the text as a whole; the general
    // redaction then handles the rest.
    const error = redactLogText(errorMessage(failure).replaceAll(token, '[redacted]'))
    console.warn(FAILED, error)
    return { outcome: ArchiveAccessOutcome.NETWORK_ERROR, error, path }
  }
}

function tryFile(path: string, token: string): Promise<Omit<ArchiveAccessResult, 'path'>> {
  const url = `${timingOrigin()}/static/${path}`
  // With these two, Electron may hold the request to CORS. `handleLiveTimingRequest` sets the origin
  // on the wire.
  const { Origin, 'Sec-Fetch-Mode': _, ...headers } = browserRequestHeaders(globalConfig.userAgent)
  // With `no-store`, an earlier answer from the cache can't pass for the result of the present
  // sign-in.
  const options: RequestOptions = {
    client: net,
    timeoutMs: SILENCE_LIMIT_MS,
    headers: { ...headers, ...archiveAuthHeaders(url, token) },
    cache: 'no-store',
  }
  return request(url, options, async (response) => {
    // The body matters only for a failure, where it helps to tell one 403 from another. If it
    // can't be read, the status has to do.
    const body = response.ok ? undefined : await response.text().catch(() => undefined)
    return classifyArchiveAccessResponse(response.status, body?.slice(0, MAX_RESPONSE_BODY_LENGTH))
  })
}

function getCheckPath(): string {
  // Read anew for each check, so a changed setting counts from the next one.
  const setting = globalConfig.liveTimingArchiveCheckPath
  const { path, fellBack } = resolveArchiveAccessCheckPath(setting)
  if (fellBack) {
    // The setting is logged as JSON, which escapes line breaks, and cut to 200 characters.
    console.warn(
      "[livetiming] liveTimingArchiveCheckPath isn't a plain archive path, using the default:",
      JSON.stringify(setting).slice(0, 200),
    )
  }
  return path
}
