/*
 * Runs the application against a local weekend and checks that a host whose key is on the
 * configured blocklist is refused to pages, to a sign-in and to the timing engine. Both tests
 * share one application: `block` replaces its list, while `pageReaches` and `signsIn` act from the
 * main window and report plain booleans. The second test replaces the list that the first one
 * needs, so their order matters.
 */
import { once } from 'node:events'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { spkiSha256 } from '../../main/tls/spki.ts'
import { getSpkiHash, makeCertificate } from '../../weekend/frame/certificate.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'
import { watchTiming } from '../support/timingWatcher.ts'

const PATIENCE = { timeout: 40_000 }
const [shownToProbe, shownToPage] = [makeCertificate(), makeCertificate()]

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  const certificateSpki = [weekend.certificateSpki, getSpkiHash(shownToPage)].join()
  app = await startSignedInApp({
    weekend: { ...weekend, certificateSpki },
    // The sessions have a verify procedure from the start, and it lets the sign-in through.
    config: { tlsBlockedSpkiSha256: [spkiSha256(shownToPage.cert)] },
  })
})
afterAll(async () => {
  await app?.stop()
  await weekend.stop()
})

/**
 * Replaces the whole list, so `block()` with no argument empties it.
 */
const block = (...tlsBlockedSpkiSha256: string[]) => app.updateConfig({ tlsBlockedSpkiSha256 })

/**
 * Gives true for any HTTP status, since `fetch` rejects only when no response arrives; `no-store`
 * makes each call go to the network.
 */
const pageReaches = (url: string) =>
  app.mainPage.evaluate(
    (address) =>
      fetch(address, { cache: 'no-store' })
        .then((response) => response.text())
        .then(
          () => true,
          () => false,
        ),
    url,
  )

async function signsIn(): Promise<boolean> {
  const { success } = await app.mainPage.evaluate(
    ({ login, password }) => window.f1rv.f1tvAuth.signInWithCredentials(login, password),
    weekend.accounts.premium,
  )
  return success
}

test('a host that hides its blocked key from the probe is found out by its answers', async () => {
  let requests = 0
  const site = createServer(shownToProbe, (_request, response) => {
    requests++
    response.end()
  })
  // Node's own listener was added first and has already taken the old context for this connection,
  // so the first client sees `shownToProbe` and later ones `shownToPage`.
  site.once('connection', () => site.setSecureContext(shownToPage))
  await once(site.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void site.close())

  const url = `https://127.0.0.1:${(site.address() as AddressInfo).port}`
  await pageReaches(url)

  expect([await pageReaches(url), await pageReaches(url)]).toEqual([false, false])
  // Three fetches but two handled requests: at least one fetch ended before it reached the
  // handler.
  expect(requests).toBe(2)
})

test("with the weekend's key blocked, pages, a sign-in and the engine are refused until it is lifted", async () => {
  const { liveTiming } = weekend.services
  expect(await pageReaches(liveTiming)).toBe(true)
  await app.mainPage.evaluate(() => void window.f1rv.f1tvAuth.signIn())
  await (await app.waitForWindow(/^https:/)).close()

  // The weekend gives the hash in base64 and the setting takes hex, as in `q83v` and `abcdef` for
  // the same three bytes.
  await block(Buffer.from(weekend.certificateSpki, 'base64').toString('hex'))

  expect(await pageReaches(liveTiming)).toBe(false)
  expect(await signsIn()).toBe(false)
  await expect.poll(() => app.output()).toContain('[tls] Blocked the certificate for localhost')
  await expect.poll(() => app.output()).toContain('live-timing engine: removed 1 root(s)')

  // This time the engine learns of the key from its command line.
  await app.restart()
  const watcher = await watchTiming(await app.openWindow('/live-timing'))
  const readStatus = async () => (await watcher.readView()).status
  // An attempt above 1 means that the engine has already tried in vain, so zero subscribers isn't
  // just the state before its first try.
  await expect.poll(async () => (await readStatus())?.connectAttempt, PATIENCE).toBeGreaterThan(1)
  expect(await weekend.control.countHubSubscribers()).toBe(0)

  await block()

  expect(await pageReaches(liveTiming)).toBe(true)
  expect(await signsIn()).toBe(true)
  await expect.poll(readStatus, PATIENCE).toMatchObject({ connected: true })
})
