/*
 * Runs the real request handler on a loopback port and checks its answers over HTTP. One listener
 * serves the whole file: it is opened after the page files are written and closed at the end.
 * `request` sends raw paths and hosts, while the tests that need other headers, methods or bodies
 * use `fetch` with `address`.
 */
import { once } from 'node:events'
import { get, type IncomingMessage } from 'node:http'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { appFilePath } from '../appFiles.ts'
import { updateConfig } from '../config/store.ts'
import { replaceFile } from '../files.ts'
import { type LoopbackListener, listenOnLoopback } from './loopback.ts'
import { createRequestHandler, getMessageClasses } from './requestHandler.ts'

// Vitest lifts this call above the imports, so the modules under test load the fake as well.
vi.mock('electron', () => import('../../test/support/fakeElectron.ts'))

// Away from the ports of running applications.
const FIRST_PORT = 21_101

let listener: LoopbackListener
const close = ({ servers }: LoopbackListener) => {
  for (const server of servers) server.close()
}
const address = (path: string) => `http://localhost:${listener.port}${path}`

beforeAll(async () => {
  await replaceFile(appFilePath('pages/main_window/index.html'), '<head><!-- services --></head>')
  await replaceFile(appFilePath('pages/main_window/index.js'), 'start()')
  // It lies beside the page folder, so a path that led out of that folder would find it and not
  // get a 404.
  await replaceFile(appFilePath('private.html'), 'outside the page folder')
  const handler = createRequestHandler()
  listener = await listenOnLoopback(FIRST_PORT, handler, getMessageClasses(handler))
})
afterAll(() => close(listener))

/** Unlike `fetch`, this sends path and host as they are given. */
async function request(path: string, host = `localhost:${listener.port}`) {
  const sent = get({ host: 'localhost', port: listener.port, path, headers: { host } })
  const [response] = (await once(sent, 'response')) as [IncomingMessage]
  return [response.statusCode, await text(response)]
}

// The placeholder comes back unchanged as long as no replaced addresses are set. "/" is a 404
// because it would need an "index.html" directly in the page folder, and the static step has its
// index turned off.
test.each([
  ['/main_window?setupWindowState=%7B%7D', 200, '<head><!-- services --></head>'],
  ['/main_window/index.js', 200, 'start()'],
  [
    '/api/v1/app/version',
    200,
    JSON.stringify({ version: '2.12.0', arch: process.arch, platform: process.platform }),
  ],
  ['/', 404, 'Not found'],
  ['/../private', 404, 'Not found'],
  ['/%2e%2e/private.html', 404, 'Not found'],
])('%s is answered with %i', async (path, status, body) => {
  expect(await request(path)).toEqual([status, body])
})

// The port in the header isn't compared, so ":1" passes. The whole header must match, so a name
// that merely begins with a loopback address is refused.
test.each([
  ['127.0.0.1:1', 200],
  ['[::1]:1', 200],
  ['localhost.other.example', 403],
  ['127.0.0.1.other.example:10101', 403],
])('a request for the host %s is answered with %i', async (host, status) => {
  expect((await request('/api/v1/app/version', host))[0]).toBe(status)
})

// "start()" has 7 bytes, so a range from byte 99 lies past its end.
test('a range outside a page file is refused without a stack trace', async () => {
  const response = await fetch(address('/main_window/index.js'), {
    headers: { range: 'bytes=99-' },
  })
  expect([response.status, await response.text()]).toEqual([416, 'Range Not Satisfiable'])
})

test('the document hands the replaced addresses to the page, whatever they hold', async () => {
  // Unescaped, `</script>` would end the element early, and `$'` would be expanded by `replace` if
  // the replacement were a string and not a function.
  const replacements = JSON.stringify({ streaming: "</script><b>$'" })
  vi.stubEnv('RV_SERVICES', replacements)
  onTestFinished(() => void vi.unstubAllEnvs())

  const html = await (await fetch(address('/main_window'))).text()

  const [, script = ''] = /^<head><script nonce="[^"]+">([^<]*)<\/script><\/head>$/.exec(html) ?? []
  const pageScope = {}
  // The parameter shadows the real `globalThis`, so the script's assignment lands in `pageScope`.
  new Function('globalThis', script)(pageScope)
  expect(pageScope).toEqual({ RV_SERVICES: replacements })
})

// The `%` keeps the path from being read as a document; the static step then decodes it, finds the
// file and sets the policy.
test('a window document whose address is spelt unusually runs no scripts', async () => {
  const { headers } = await fetch(address('/main_window/index%2ehtml'))
  expect(headers.get('content-security-policy')).toBe("script-src 'none'")
})

// The body is parsed ahead of the routes, so the path needn't belong to one.
test('a body that is no JSON gets the JSON error answer', async () => {
  const headers = { 'content-type': 'application/json' }
  const response = await fetch(address('/api/v1/any'), { method: 'POST', headers, body: '{' })
  expect([response.status, await response.json()]).toEqual([
    400,
    { success: false, error: expect.stringContaining('JSON') },
  ])
})

test('other web sites may read answers only while the setting allows it', async () => {
  async function preflight() {
    const headers = { origin: 'https://other.example' }
    const answer = await fetch(address('/api/v1/app/version'), { method: 'OPTIONS', headers })
    return ['allow-origin', 'max-age'].map((name) => answer.headers.get(`access-control-${name}`))
  }
  expect(await preflight()).toEqual([null, null])
  // The running server takes up the change without a restart. It isn't set back here, so a test
  // that needs the default belongs above this one.
  await updateConfig({ f1rvAPIAllowAllOrigins: true })
  expect(await preflight()).toEqual(['https://other.example', '86400'])
})

test('starts at the same moment each get a port of their own, on the loopback interface only', async () => {
  const listeners = await Promise.all([1, 2, 3].map(() => listenOnLoopback(FIRST_PORT, () => {})))
  onTestFinished(() => listeners.forEach(close))

  // The three new listeners and the one of this file all began at `FIRST_PORT`, so four different
  // ports mean that each loser moved on.
  expect(new Set([listener, ...listeners].map(({ port }) => port)).size).toBe(4)
  for (const server of listeners.flatMap(({ servers }) => servers)) {
    expect(server.address()).toMatchObject({
      address: expect.stringMatching(/^(127\.0\.0\.1|::1)$/),
    })
  }
})
