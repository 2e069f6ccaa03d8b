import type { Debugger } from 'electron'
import { isRecord, parseJson } from '../../../shared/records.ts'
import type { Grant } from './StayLiveAccount.ts'

interface Origins {
  readonly site: string
  readonly oauth: string
}

interface ResponseReceived {
  readonly requestId: string
  readonly type: string
  readonly response: { readonly url: string; readonly status: number }
}

const PROTOCOL_VERSION = '1.3'
/** The sites' sign-in library keeps its tokens in local storage, under keys that begin like this. */
const STORAGE_KEY_PREFIX = '@@auth0spajs@@'
const STORAGE_EVENTS = ['DOMStorage.domStorageItemAdded', 'DOMStorage.domStorageItemUpdated']

/** Watches a sign-in page over the debugging protocol for the tokens that it obtains. */
export class TokenCapture {
  readonly #debugger: Debugger
  readonly #origins: Origins
  readonly #onGrant: (grant: Grant) => void

  constructor(pageDebugger: Debugger, origins: Origins, onGrant: (grant: Grant) => void) {
    this.#debugger = pageDebugger
    this.#origins = origins
    this.#onGrant = onGrant
  }

  async start(): Promise<void> {
    this.#debugger.attach(PROTOCOL_VERSION)
    this.#debugger.on('message', this.#handleEvent)
    await Promise.all(
      ['Network.enable', 'DOMStorage.enable'].map((method) => this.#debugger.sendCommand(method)),
    )
  }

  stop(): void {
    this.#debugger.off('message', this.#handleEvent)
  }

  async readLocalStorage(): Promise<void> {
    const storageId = { securityOrigin: this.#origins.site, isLocalStorage: true }
    // The command fails while the window shows a page of another origin.
    const { entries }: { entries: [key: string, value: string][] } = await this.#debugger
      .sendCommand('DOMStorage.getDOMStorageItems', { storageId })
      .catch(() => ({ entries: [] }))
    const entry = entries.find(
      ([key]) => key.startsWith(STORAGE_KEY_PREFIX) && key.includes('openid'),
    )
    const stored = entry && parseJson(entry[1])
    if (!isRecord(stored)) return
    const expiresAt = typeof stored.expiresAt === 'number' ? stored.expiresAt : undefined
    if (expiresAt === undefined || expiresAt > Date.now() / 1000)
      this.#offer(stored.body, expiresAt)
  }

  readonly #handleEvent = (_event: unknown, method: string, params: unknown): void => {
    if (STORAGE_EVENTS.includes(method)) void this.readLocalStorage()
    if (method === 'Network.responseReceived') void this.#readResponse(params as ResponseReceived)
  }

  async #readResponse({ requestId, type, response }: ResponseReceived): Promise<void> {
    // Any other host that the page talks to could sign the user in to a stranger's account.
    const url = URL.parse(response.url)
    const isTokenEndpoint =
      url?.origin === this.#origins.oauth && url.pathname.includes('/oauth/token')
    if (!isTokenEndpoint || type === 'Preflight' || response.status !== 200) return
    try {
      const { body } = await this.#debugger.sendCommand('Network.getResponseBody', { requestId })
      this.#offer(JSON.parse(body))
    } catch {
      // The body may not have arrived yet, or is gone because the page has moved on.
      await this.readLocalStorage()
    }
  }

  #offer(body: unknown, expiresAt?: number): void {
    if (isRecord(body) && body.access_token) this.#onGrant({ body, expiresAt })
  }
}
