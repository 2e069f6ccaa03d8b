/*
 * Feeds `TokenCapture` a fake debugger and checks which grants reach the callback. The fake
 * answers every command with both a response body and storage entries, so the rows differ only in
 * the address, the body and the stored expiry.
 */
import { EventEmitter } from 'node:events'
import { setImmediate } from 'node:timers/promises'
import type { Debugger } from 'electron'
import { expect, test, vi } from 'vitest'
import { TokenCapture } from './TokenCapture.ts'

const ORIGINS = { site: 'https://video.example', oauth: 'https://oauth.example' }
const ENDPOINT = `${ORIGINS.oauth}/oauth/token`
const sent = { access_token: 'sent' }
const stored = { access_token: 'stored' }

// Expiry is in seconds: 1 is long past and 4e9 far ahead. Where nothing should be taken from a
// foreign or tokenless response, storage holds a valid token, which proves that it isn't used as a
// fallback there.
test.each<[name: string, url: string, body: string, expiresAt: number, grants: object[]]>([
  ['a token response is taken', ENDPOINT, JSON.stringify(sent), 1, [{ body: sent }]],
  ["another host's is not", 'https://ads.example/oauth/token', JSON.stringify(sent), 4e9, []],
  ['one without an access token is not', ENDPOINT, '{}', 4e9, []],
  [
    'an unreadable one gives way to local storage',
    ENDPOINT,
    '<',
    4e9,
    [{ body: stored, expiresAt: 4e9 }],
  ],
  ['unless that has expired', ENDPOINT, '<', 1, []],
])('%s', async (_name, url, body, expiresAt, grants) => {
  const entries = [
    ['@@auth0spajs@@::client::@@user@@', '{}'],
    ['@@auth0spajs@@::client::openid', JSON.stringify({ body: stored, expiresAt })],
  ]
  const page = Object.assign(new EventEmitter(), {
    attach() {},
    sendCommand: async () => ({ body, entries }),
  })
  const onGrant = vi.fn()
  const capture = new TokenCapture(page as unknown as Debugger, ORIGINS, onGrant)
  await capture.start()
  page.emit('message', {}, 'Network.responseReceived', {
    type: 'Fetch',
    response: { url, status: 200 },
  })
  // Lets the pending promises finish before the capture stops.
  await setImmediate()
  capture.stop()
  // An empty `eventNames` shows that `stop` removed its listeners.
  expect([onGrant.mock.calls.flat(), page.eventNames()]).toEqual([grants, []])
})
