import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ServiceName } from '../../weekend/frame/listen.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import type { App } from '../support/app.ts'
import { startSignedInApp } from '../support/signedInApp.ts'

let weekend: Weekend
let app: App

beforeAll(async () => {
  weekend = await startWeekend()
  app = await startSignedInApp({ weekend })
})

afterAll(async () => {
  await app?.stop()
  await weekend?.stop()
})

test("a page's requests reach each service with the headers that it expects, and can be read", async () => {
  const { streaming, sportAPI, sportWebsite, liveTiming, videoHosts, makerHosts } = weekend.services

  async function probe(service: ServiceName, origin: string) {
    await app.mainPage.evaluate(
      async (url) => (await fetch(url, { credentials: 'include' })).text(),
      `${origin}/static/probe`,
    )
    const [request] = await weekend.control.getRequests({ service, path: 'probe' })
    // The shell can only empty a referrer or a cookie, not take the header away.
    return Object.fromEntries(Object.entries(request?.headers ?? {}).filter(([, value]) => value))
  }

  await app.mainPage.evaluate(() => cookieStore.set({ name: 'own', value: '1', sameSite: 'none' }))
  const referer = `${sportWebsite}/`
  expect(await probe('streaming', streaming)).toMatchObject({
    origin: streaming,
    referer,
    cookie: expect.stringMatching(/login-session=.*; own=1$/),
  })
  expect(await probe('timing', liveTiming)).toMatchObject({
    origin: sportWebsite,
    referer,
    authorization: expect.stringMatching(/^Bearer ./),
  })
  expect(await probe('makerReserve', `http://${makerHosts[0]}`)).toMatchObject({
    'user-agent': expect.stringMatching(/^rv\/v\d/),
    'x-requested-with': 'com.ravelton.app',
  })

  const video = await probe('video', `http://${videoHosts[0]}`)
  expect([video.origin, video.referer, video.cookie]).toEqual([streaming, referer, undefined])
  const api = await probe('sportAPI', sportAPI)
  expect([api.origin, api.referer, api.cookie]).toEqual([sportWebsite, undefined, undefined])
})
