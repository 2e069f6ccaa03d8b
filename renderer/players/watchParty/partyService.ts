/*
 * Talks to the watch party service over HTTP. `pollParty` reads the party's state in a chain of
 * timeouts, and `publishState` sends the host's state. Both go through `request`, which turns a
 * timeout or an error status into a rejection that each of them catches and logs.
 */
import { errorMessage } from '../../../shared/errors.ts'
import {
  getWatchPartyUrl,
  readWatchPartyMeta,
  type WatchPartyState,
} from '../../../shared/maker/watchParty.ts'
import type { Remover } from '../../../shared/remover.ts'

export interface Party {
  readonly apiEndpoint: string
  readonly publicKey: string
}

const FIRST_POLL_INTERVAL_MS = 2000
const HOST_POLL_INTERVAL_MS = 60_000
const REQUEST_TIMEOUT_MS = 10_000

/** Reports the party's state after every successful poll, until the host has moved to other content. */
export function pollParty(
  { apiEndpoint, publicKey }: Party,
  { contentId, isHost }: { readonly contentId: string; readonly isHost: boolean },
  onState: (state: WatchPartyState | undefined) => void,
): Remover {
  // Guests start at two seconds and then take the interval that the service sends. A poll that
  // fails or brings no interval keeps the last one.
  let guestIntervalMs = FIRST_POLL_INTERVAL_MS
  let timer: ReturnType<typeof setTimeout> | undefined
  let isStopped = false

  async function poll(): Promise<void> {
    try {
      const response = await request(getWatchPartyUrl(apiEndpoint, publicKey, 'meta'))
      const { state, pollIntervalMs } = readWatchPartyMeta(await response.json())
      // The remover can't cancel a request that is under way, so an answer that arrives after it
      // is dropped here.
      if (isStopped) return
      guestIntervalMs = pollIntervalMs ?? guestIntervalMs
      onState(state)
      // The changed state has already been reported. Returning before the timer is set ends the
      // chain.
      if (state?.contentId && state.contentId !== contentId) return
    } catch (error) {
      console.debug(`[watch-party] A poll failed: ${errorMessage(error)}`)
    }
    // The next poll is timed from the end of this one, so two never overlap.
    if (!isStopped) timer = setTimeout(poll, isHost ? HOST_POLL_INTERVAL_MS : guestIntervalMs)
  }

  void poll()
  return () => {
    isStopped = true
    clearTimeout(timer)
  }
}

/** Never rejects. The body holds the private key, so only the reason of a failure is logged. */
export async function publishState(party: Party, privateKey: string, state: object): Promise<void> {
  try {
    await request(getWatchPartyUrl(party.apiEndpoint, party.publicKey, 'state'), {
      method: 'PATCH',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ private_key: privateKey, state }),
    })
  } catch (error) {
    console.error(`[watch-party] Couldn't publish the state: ${errorMessage(error)}`)
  }
}

async function request(url: string, init?: RequestInit): Promise<Response> {
  const response = await fetch(url, { ...init, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) })
  // `fetch` resolves on an error status too, so that case has to be thrown.
  if (!response.ok) throw new Error(`HTTP status ${response.status}`)
  return response
}
