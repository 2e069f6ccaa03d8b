/*
 * Starts one whole weekend and tests the maker's service over real HTTP, with the control calls
 * setting up what a client should then see. All tests share that weekend, and what one of them
 * changes stays: the time skew, the offered release, the saved offsets. A new test therefore has
 * to reckon with the state that the earlier ones leave behind.
 */
import { createHash, createPublicKey, verify } from 'node:crypto'
import { ml_dsa65 } from '@noble/post-quantum/ml-dsa.js'
import { afterAll, expect, test } from 'vitest'
import manifest from '../../package.json' with { type: 'json' }
import { CIRCUIT } from '../session/circuit.ts'
import { startWeekend } from '../weekend.ts'

const { services, control, stop } = await startWeekend()
afterAll(stop)

const CONFIG_PATH = '/api/v1/ota-config/linux/1.0.0'
const CONFIG_URL = `${CONFIG_PATH}?f1tv_entitlement=PRO`
const IDENTITY = {
  'user-agent': 'rv/v1.0.0 platform/linux',
  'x-requested-with': 'com.ravelton.app',
}

const ask = (path: string, init?: RequestInit) => fetch(services.f1rvAPIEndpoint + path, init)
const read = async (path: string, init?: RequestInit) => (await ask(path, init)).json()

test('the remote configuration is signed with both published keys, on the reserve host too', async () => {
  const layers = { override_config: { eol: true } }
  await control.setRemoteConfig(layers)
  const response = await fetch(services.authoritativeHostnames[0] + CONFIG_URL, {
    headers: IDENTITY,
  })
  // Read as text because the digest covers the exact bytes; parsing and writing the JSON again
  // could change them.
  const body = await response.text()
  const digest = `sha-256=:${createHash('sha256').update(body).digest('base64')}:`
  expect([JSON.parse(body), response.headers.get('content-digest')]).toEqual([layers, digest])

  // Rebuilds the text that was signed from the received headers. It must match the base in
  // signAnswer character for character, including the order of its lines. The path stands there
  // without the query, although the request had one.
  function getSigned(label: string, algorithm: 'ml-dsa-65' | 'ed25519') {
    // Takes what follows the label up to the next comma, which parts the two signers' entries. The
    // colons around a signature stay in, and Node's base64 decoder skips them.
    const member = (name: string) =>
      new RegExp(`${label}=([^,]+)`).exec(response.headers.get(name) ?? '')?.[1] ?? ''
    const input = member('signature-input')
    // The parameters name the key that signed, so the published key is looked up by that id.
    const key = services.devOtaKeys?.[algorithm].find(({ keyid }) => input.includes(keyid))
    const base = `"@status": 200\n"content-digest": ${digest}\n"@path";req: ${CONFIG_PATH}\n"@signature-params": ${input}`
    return {
      base: Buffer.from(base),
      signature: Buffer.from(member('signature'), 'base64'),
      key: Buffer.from(key?.publicKey ?? '', 'base64'),
    }
  }
  const mlDsa = getSigned('mldsa65', 'ml-dsa-65')
  expect(ml_dsa65.verify(mlDsa.signature, mlDsa.base, mlDsa.key)).toBe(true)
  const ed = getSigned('ed25519', 'ed25519')
  // The published key is the bare 32 bytes, which node:crypto takes in as a JWK. Ed25519 does its
  // own hashing, hence null as the digest algorithm below.
  const jwk = { kty: 'OKP', crv: 'Ed25519', x: ed.key.toString('base64url') }
  expect(verify(null, ed.base, createPublicKey({ key: jwk, format: 'jwk' }), ed.signature)).toBe(
    true,
  )
})

// Each of the first four rows lacks just what its name says, so the status can be put down to
// that.
test.each<[string, string, RequestInit, number]>([
  ['a configuration for an unknown client', CONFIG_URL, {}, 400],
  ['a configuration without a tier', CONFIG_PATH, { headers: IDENTITY }, 400],
  ['a circuit without the terms accepted', `/api/v2/circuits/${CIRCUIT.key}/2026`, {}, 403],
  ['an update without a channel', '/api/v1/releases/update/linux/1.0.0', {}, 400],
  ['an unknown session', '/api/v1/meetings/1912/sessions/1', {}, 404],
  ['offsets without the secret', '/api/v1/meetings/1912/sessions/19121', { method: 'PUT' }, 401],
])('refuses %s', async (_name, path, init, status) => {
  expect((await ask(path, init)).status).toBe(status)
})

test('both time addresses follow the skew', async () => {
  const skewMs = 3_600_000
  await control.setTimeSkew(skewMs)
  // The Date header has whole seconds and can lie up to 999 ms behind the clock: 12:00:00.900 is
  // sent as 12:00:00. The second taken off here allows for that.
  const earliestTs = Date.now() + skewMs - 1000
  const { now } = await read('/api/v1/time.json')
  const date = (await ask('/api/v1/time', { method: 'HEAD' })).headers.get('date') ?? ''
  for (const ts of [now, date].map(Date.parse)) {
    expect(ts).toBeGreaterThan(earliestTs)
    expect(ts).toBeLessThanOrEqual(Date.now() + skewMs)
  }
})

test('an update is offered only when there is a newer release on the channel', async () => {
  const check = (channel: string) =>
    ask(`/api/v1/releases/update/linux/${manifest.version}?channel=${channel}`)
  // The client already runs the latest release, so there is no content to send.
  expect((await check('beta')).status).toBe(204)

  await control.offerRelease({ version: '99.0.0', notes: 'New', channel: 'beta' })
  // A beta release must stay unseen on the stable channel, both here and under "latest".
  expect((await check('stable')).status).toBe(204)
  expect(await (await check('beta')).json()).toMatchObject({ name: '99.0.0', notes: 'New' })
  expect((await read('/api/v1/releases/latest?channel=stable')).version).toBe(manifest.version)
})

test('the running session has live timing, the recorded race a synced archive', async () => {
  const { running, recordedRace } = await control.getContent()
  const documentOf = ({ meetingKey, sessionKey }: typeof running) =>
    read(`/api/v1/meetings/${meetingKey}/sessions/${sessionKey}`)

  const live = await documentOf(running)
  // A running session has no start yet; the undefined field is dropped from the JSON.
  expect([live.live_timing_available, live.session_start]).toEqual([true, undefined])
  expect(await documentOf(recordedRace)).toMatchObject({
    live_timing_available: false,
    session_start: '900',
    session_info: { Type: 'Race', Path: expect.stringMatching(/Lakeland.*_Race\/$/) },
  })
})

test('saved offsets are handed out afterwards', async () => {
  const path = '/api/v1/meetings/1912/sessions/19121'
  const offsets = [{ streamData: { channelId: 1033 }, diff: 1.5 }]
  const secret = await control.getStaffSecret()
  await ask(path, {
    method: 'PUT',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ secret, live_timing_sync_delay: 4, sync_offsets: offsets }),
  })
  // The delay was sent as a number under another name and comes back as text. No start was sent,
  // so the former one remains.
  expect(await read(path)).toMatchObject({
    session_start: '900',
    live_timing_sync_offset: '4',
    sync_offsets: { sync_offsets: offsets },
  })
})

test("a circuit's corners lie on its path", async () => {
  const headers = { 'x-rv-api-terms-accepted': 'true' }
  const { trackPath, features } = await read(`/api/v2/circuits/${CIRCUIT.key}/2026`, { headers })
  expect(features.corners).toHaveLength(CIRCUIT.corners.length)
  for (const { length, trackPosition } of features.corners) {
    // Turns the corner's distance into its share of the lap and then into a point of the path.
    // With 500 points on 5000 metres, a length of 12000 decimetres leads to point 120. This holds
    // as long as the points are evenly spaced.
    const index = Math.round((length / (CIRCUIT.lengthMetres * 10)) * trackPath.x.length)
    expect({ x: trackPath.x[index], y: trackPath.y[index] }).toEqual(trackPosition)
  }
})

test('a short link tells where it leads', async () => {
  const link = `${services.makerShortLinks}/go/f1tv/detail/7?a=b`
  const answer = await (await fetch(link, { method: 'OPTIONS' })).json()
  expect(answer).toEqual({ destination: 'ravelton://f1tv/detail/7?a=b' })
})

test("only a watch party's private key changes its state", async () => {
  const { publicKey, privateKey } = await control.createWatchParty({ contentId: 7 })
  const party = `/api/v1/watch-parties/${publicKey}`
  const state = {
    content_id: '8',
    current_time: '12.34500',
    current_time_updated_at: '2026-05-03T13:04:05.678Z',
  }
  const send = (private_key: string) =>
    ask(`${party}/state`, {
      method: 'PATCH',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ private_key, state }),
    })

  // The public key is known to every guest, so sending it as the private one must be refused and
  // leave the first state in place.
  expect((await send(publicKey)).status).toBe(403)
  expect((await read(`${party}/meta`)).state).toEqual({ content_id: '7' })
  await send(privateKey)
  // The state comes back as the very text that was sent, with the trailing zeros of the time.
  expect(await read(`${party}/meta`)).toEqual({
    title: 'Race night',
    revalidate_interval: '2',
    state,
  })
})
