/*
 * Keeps watch parties in memory, where the host changes what is being watched and guests read it.
 * `createWatchParty` stores a party under its public key; the routes look it up there and answer
 * through `describeParty`. A change also needs the private key, which only the host's link
 * carries.
 */
import { randomBytes } from 'node:crypto'
import express, { type Router } from 'express'
import { JSON_TYPE, requireFields, requireHeaders } from '../frame/checks.ts'
import { Refusal } from '../frame/listen.ts'

interface WatchPartyOptions {
  readonly title?: string
  /** What the party is about until its host says otherwise. */
  readonly contentId?: number | string
  readonly revalidateIntervalSeconds?: number
  readonly suggestedDelaySeconds?: number
}

interface Party extends WatchPartyOptions {
  readonly privateKey: string
  state?: object
}

export function serveWatchParties(routes: Router) {
  const parties = new Map<string, Party>()

  // Throws instead of returning nothing, so the handlers go on only with a party that exists.
  function requireParty(publicKey: string): Party {
    const party = parties.get(publicKey)
    if (!party) throw new Refusal(404, { error: 'Watch party not found' })
    return party
  }

  routes.get('/api/v1/watch-parties/:publicKey/meta', (request, response) => {
    response.set('cache-control', 'no-store')
    response.json(describeParty(requireParty(request.params.publicKey)))
  })

  routes.patch('/api/v1/watch-parties/:publicKey/state', express.json(), (request, response) => {
    const party = requireParty(request.params.publicKey)
    requireHeaders(request, { 'content-type': JSON_TYPE })
    // The party has to be looked up first, since its own key is what the body is compared with.
    requireFields(request.body, { private_key: party.privateKey }, 403)
    // The time is text with exactly five decimals: "12.50000" fits the pattern, "12.5" doesn't.
    requireFields(request.body.state, {
      content_id: /^\d+$/,
      current_time: /^\d+\.\d{5}$/,
      current_time_updated_at: /^\d{4}-\d\d-\d\dT[\d:.]+Z$/,
    })
    // Replaces the state as a whole, so a field that the host leaves out is gone.
    party.state = request.body.state
    response.json(describeParty(party))
  })

  return {
    /** Makes a party. Its host follows the one link, and its guests the other. */
    createWatchParty(options: WatchPartyOptions = {}) {
      const publicKey = randomBytes(6).toString('hex')
      const privateKey = randomBytes(16).toString('hex')
      // Turned into text, the form in which the host sends it later. Without a content id the
      // party starts with no state.
      const state = options.contentId ? { content_id: String(options.contentId) } : undefined
      parties.set(publicKey, { ...options, privateKey, state })
      return {
        publicKey,
        privateKey,
        hostLink: `ravelton://watch-party/host/${publicKey}/${privateKey}`,
        joinLink: `ravelton://watch-party/join/${publicKey}`,
      }
    },
  }
}

/**
 * Picks its fields one by one, which keeps the private key out of the answer. An undefined state
 * or delay disappears from the JSON.
 */
function describeParty(party: Party) {
  const {
    title = 'Race night',
    revalidateIntervalSeconds = 2,
    suggestedDelaySeconds,
    state,
  } = party
  return {
    title,
    revalidate_interval: String(revalidateIntervalSeconds),
    state: state && { ...state, suggested_presentation_delay: suggestedDelaySeconds?.toString() },
  }
}
