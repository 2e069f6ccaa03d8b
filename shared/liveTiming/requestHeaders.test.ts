/*
 * Pins down which addresses get the bearer token: an https URL whose whole host, port included, is
 * a known timing host in either letter case; others get no header.
 */
import { expect, test } from 'vitest'
import { archiveAuthHeaders } from './requestHeaders.ts'
import { LIVETIMING_DEFAULT_DOMAIN as HOST } from './sources.ts'

test.each([
  [`https://${HOST}/static/a`, true],
  [`https://DEVAWS-${HOST}/static/a`, true],
  [`https://evil-${HOST}/static/a`, false],
  [`https://${HOST}@evil.example/static/a`, false],
  [`https://${HOST}:8443/static/a`, false],
  [`http://${HOST}/static/a`, false],
  ['no address', false],
])('the token goes to %s: %s', (url, isSent) => {
  expect(archiveAuthHeaders(url, 'token')).toEqual(isSent ? { Authorization: 'Bearer token' } : {})
})
