/*
 * Picks the archive file for an access check and sorts the response into an outcome. A requested
 * path is used only if it passes the validity test; otherwise the default replaces it. Responses
 * outside the 200s go through the feed's error diagnosis, whose causes are mapped to outcomes
 * here.
 */
import { ARCHIVE_FETCH_ERROR_NAME, diagnoseFeedError, FeedErrorCause } from './feedErrors.ts'

export enum ArchiveAccessOutcome {
  OK = 'ok',
  SIGNED_OUT = 'signed_out',
  TOKEN_REJECTED = 'token_rejected',
  BLOCKED = 'blocked',
  HTTP_ERROR = 'http_error',
  NETWORK_ERROR = 'network_error',
}

/** What came of downloading one archive file with the user's sign-in. */
export interface ArchiveAccessResult {
  readonly outcome: ArchiveAccessOutcome
  readonly httpStatus?: number
  /** Only with a network error. */
  readonly error?: string
  readonly path: string
}

export const DEFAULT_ARCHIVE_ACCESS_CHECK_PATH =
  '2025/2025-07-06_British_Grand_Prix/2025-07-06_Race/SessionInfo.jsonStream'

/** The request carries the user's token, so the path may not lead out of the archive. */
export function isValidArchiveAccessCheckPath(path: unknown): path is string {
  // The type check comes first because the string methods below need it. The pattern admits no
  // `%`, `?`, `:` or backslash, and only whole dot segments are refused: `a/../b` fails, `a..b`
  // passes.
  return (
    typeof path === 'string' &&
    /^[\w./-]{1,512}$/.test(path) &&
    !path.startsWith('/') &&
    !path.includes('//') &&
    !path.split('/').some((segment) => segment === '.' || segment === '..')
  )
}

export function resolveArchiveAccessCheckPath(path: unknown): { path: string; fellBack: boolean } {
  if (isValidArchiveAccessCheckPath(path)) return { path, fellBack: false }
  // `fellBack` marks a path that was given and refused: an empty string yields true, `undefined`
  // or `null` false.
  return { path: DEFAULT_ARCHIVE_ACCESS_CHECK_PATH, fellBack: path != null }
}

export function classifyArchiveAccessResponse(
  httpStatus: number,
  responseBody?: string,
): { outcome: ArchiveAccessOutcome; httpStatus: number } {
  if (httpStatus >= 200 && httpStatus < 300) return { outcome: ArchiveAccessOutcome.OK, httpStatus }

  // Without a diagnosis the cause is `undefined`, which ends in `HTTP_ERROR`.
  switch (diagnoseFeedError({ name: ARCHIVE_FETCH_ERROR_NAME, httpStatus, responseBody })?.cause) {
    case FeedErrorCause.SignInRejected:
      return { outcome: ArchiveAccessOutcome.TOKEN_REJECTED, httpStatus }
    case FeedErrorCause.Blocked:
      return { outcome: ArchiveAccessOutcome.BLOCKED, httpStatus }
    default:
      return { outcome: ArchiveAccessOutcome.HTTP_ERROR, httpStatus }
  }
}
