/*
 * Checks that failures are described without the subscription token and that only recognised ones
 * get a diagnosis.
 */
import { expect, test } from 'vitest'
import {
  ArchiveFetchError,
  describeFeedError,
  diagnoseFeedError,
  type FeedErrorDetail,
  redactFeedUrl,
} from './feedErrors.ts'

test('the description of a failure holds no token', () => {
  const error = Object.assign(new Error("GET /hub?AuthToken=secret&id=1: Status code '403'"), {
    responseBody: '<a href="/hub?authToken=secret">',
  })
  // The error has no numeric status, so 403 is read from its message. Setting the query parameter
  // percent-encodes the brackets; plain text keeps them.
  expect(describeFeedError(error, redactFeedUrl('https://hub.example/a?authToken=secret'))).toEqual(
    {
      name: 'Error',
      message: "GET /hub?authToken=[redacted]&id=1: Status code '403'",
      httpStatus: 403,
      responseBody: '<a href="/hub?authToken=[redacted]">',
      url: 'https://hub.example/a?authToken=%5Bredacted%5D',
    },
  )
})

// A 401 means a rejected sign-in only with the archive error's name or exact wording. A 403 counts
// as blocked by the marker in its text.
test.each<[FeedErrorDetail, cause: string | undefined]>([
  [describeFeedError(new ArchiveFetchError('a/b', 401, '')), 'sign_in_rejected'],
  [{ message: 'Failed to fetch a/b (HTTP 401)' }, 'sign_in_rejected'],
  [{ message: "Unauthorized: Status code '401'" }, undefined],
  [describeFeedError(new ArchiveFetchError('a/b', 403, 'Request blocked. Sorry')), 'blocked'],
  [describeFeedError(new ArchiveFetchError('a/b', 403, 'AccessDenied')), undefined],
])('%j is diagnosed as %s', (detail, cause) => {
  expect(diagnoseFeedError(detail)?.cause).toBe(cause)
})
