/*
 * Signs a user in on a plain HTTP page and serves a consent page from a separate TLS origin. A
 * correct password leaves a subscription token in a cookie and tells the page where to go next.
 */
import express from 'express'
import { requireFields } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import { accountSitePage, consentPage, WRONG_PASSWORD } from './signInPages.ts'
import type { Tokens } from './tokens.ts'

/** Where a user signs in with a browser of their own, which wouldn't trust the weekend's certificate. */
export async function startAccountSite(frame: Frame, tokens: Tokens) {
  const site = await frame.listen('accountSite')
  site.routes.get('/', (_request, response) => response.send(accountSitePage()))

  site.routes.post('/sign-in', express.json(), (request, response) => {
    requireFields(request.body, { username: /^/, password: /^/ })
    const account = tokens.checkPassword(request.body.username, request.body.password)
    if (!account) throw new Refusal(401, { message: WRONG_PASSWORD })

    const subscriptionToken = tokens.issue('subscription', account)
    const destination = URL.parse(request.body.redirect)
    response
      .cookie('login-session', JSON.stringify({ data: { subscriptionToken } }))
      .json({ destination: destination?.origin.includes('//localhost:') ? destination : '/' })
  })

  const consent = await frame.listen('consent', { tls: true })
  consent.routes.get('/', (_request, response) => response.send(consentPage()))

  return { accountSite: site.origin, consentService: consent.origin }
}
