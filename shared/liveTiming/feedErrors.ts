import { errorMessage } from '../errors.ts'
import { isRecord } from '../records.ts'

export const ARCHIVE_FETCH_ERROR_NAME = 'ArchiveFetchError'
/** A timing service that stays silent for this long has failed. */
export const SILENCE_LIMIT_MS = 20_000

export const MAX_RESPONSE_BODY_LENGTH = 2048

/** What the firewall in front of the timing service writes on its refusal page. */
const BLOCK_MARKER = 'request blocked.'
const ARCHIVE_ERROR_MESSAGE = /^Failed to fetch \S+ \(HTTP (\d{3})\)$/

/** A failure as statuses and dialogs carry it: plain data, without the subscription token. */
export interface FeedErrorDetail {
  readonly message?: string
  readonly name?: string
  readonly httpStatus?: number
  readonly responseBody?: string
  readonly url?: string
}

export enum FeedErrorCause {
  Blocked = 'blocked',
  SignInRejected = 'sign_in_rejected',
}

export interface FeedErrorDiagnosis {
  readonly cause: FeedErrorCause
  readonly httpStatus?: number
  /** The text that the user reads. */
  readonly summary: string
}

export class ArchiveFetchError extends Error {
  override readonly name = ARCHIVE_FETCH_ERROR_NAME
  readonly httpStatus: number
  readonly responseBody: string | undefined

  constructor(path: string, httpStatus: number, body: string | undefined) {
    super(`Failed to fetch ${path} (HTTP ${httpStatus})`)
    this.httpStatus = httpStatus
    this.responseBody = body?.trim().slice(0, MAX_RESPONSE_BODY_LENGTH) || undefined
  }
}

/** `url` is taken as it is: pass it through `redactFeedUrl` first. */
export function describeFeedError(error: unknown, url?: string): FeedErrorDetail {
  const message = error == null ? undefined : redactFeedText(errorMessage(error))
  const { statusCode, httpStatus, responseBody } = isRecord(error) ? error : {}
  const ownStatus = [statusCode, httpStatus].find((status) => typeof status === 'number')
  return {
    message,
    name: error instanceof Error ? error.name : undefined,
    httpStatus: ownStatus ?? httpStatusFromMessage(message),
    responseBody: (typeof responseBody === 'string' && redactFeedText(responseBody)) || undefined,
    url,
  }
}

/** The cause of a failure, for the two causes that a user can do something about. */
export function diagnoseFeedError(
  error: FeedErrorDetail | undefined,
): FeedErrorDiagnosis | undefined {
  if (!error) return undefined
  const archiveMatch = ARCHIVE_ERROR_MESSAGE.exec(error.message ?? '')
  const httpStatus =
    error.httpStatus ??
    httpStatusFromMessage(error.message) ??
    (archiveMatch ? Number(archiveMatch[1]) : undefined)

  if (httpStatus === 401 && (archiveMatch || error.name === ARCHIVE_FETCH_ERROR_NAME)) {
    const summary =
      "F1's timing archive didn't accept the F1 TV sign-in (signed out, or the sign-in expired)."
    return { cause: FeedErrorCause.SignInRejected, httpStatus, summary }
  }
  if (hasBlockMarker(error.message) || hasBlockMarker(error.responseBody)) {
    const summary =
      "F1's timing server rejected the request, most likely an IP block (VPN, proxy or a hosted server)."
    return { cause: FeedErrorCause.Blocked, httpStatus, summary }
  }
  return undefined
}

export function hasBlockMarker(text: string | undefined): boolean {
  return text?.toLowerCase().includes(BLOCK_MARKER) ?? false
}

/** The hub client wraps HTTP failures in errors that keep the status only in their text. */
export function httpStatusFromMessage(message: string | undefined): number | undefined {
  const match = /status code '?(\d{3})/i.exec(message ?? '')
  return match ? Number(match[1]) : undefined
}

export function redactFeedText(text: string): string {
  return text.replace(/authToken=[^&\s"']*/gi, 'authToken=[redacted]')
}

export function redactFeedUrl(url: string): string {
  const parsed = URL.parse(url)
  if (!parsed) return redactFeedText(url)
  if (parsed.searchParams.has('authToken')) parsed.searchParams.set('authToken', '[redacted]')
  return parsed.href
}
