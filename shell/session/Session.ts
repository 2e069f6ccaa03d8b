/*
 * Keeps one session per partition name and joins what belongs to it: cookies, header listeners,
 * certificate checks, stored page data and permissions. `session.fromPartition` creates a session
 * on first use and hands out the same one afterwards. The empty name is the default session, whose
 * context id is undefined; any other name gets a browser context of its own. Sessions can be used
 * before the browser is up, because work that needs it waits for `chromium` and, where a context
 * matters, for `browserContextId`, which settles after the saved cookies are restored.
 */
import { app } from '../app/app.ts'
import { shellPath } from '../app/paths.ts'
import { chromium } from '../browser/chromium.ts'
import type { Protocol } from '../browser/protocol.ts'
import { CertificateCheck, type VerifyProc } from './CertificateCheck.ts'
import { Cookies } from './Cookies.ts'
import { fetchInSession } from './fetch.ts'
import { updateSocketRules } from './socketRules.ts'
import { WebRequest } from './WebRequest.ts'

type Offered = Pick<
  Electron.Session,
  | 'clearCache'
  | 'clearCodeCaches'
  | 'clearStorageData'
  | 'fetch'
  | 'getUserAgent'
  | 'isPersistent'
  | 'setCertificateVerifyProc'
  | 'setPermissionCheckHandler'
  | 'setPermissionRequestHandler'
  | 'setUserAgent'
>

const PERSISTENT_PREFIX = 'persist:'
const PAGE_STORES = ['cacheStorage', 'fileSystems', 'indexedDB', 'localStorage', 'serviceWorkers']

const sessions = new Map<string, Session>()

export const session = {
  get defaultSession(): Session {
    return session.fromPartition('')
  },
  fromPartition(partition: string): Session {
    const found = sessions.get(partition)
    if (found) return found
    const created = new Session(partition)
    // Registered before the event, so that a listener asking for the same partition gets this
    // session instead of creating another.
    sessions.set(partition, created)
    app.emit('session-created', created)
    return created
  },
}

export async function savePersistentSessions(): Promise<void> {
  // A failed write is logged by `Cookies` and doesn't reject, so it can't cut short the wait for
  // the others. Sessions without a file have nothing to wait for.
  await Promise.all(sessions.values().map(({ cookies }) => cookies.flushStore()))
}

/** The default session is Chromium's own profile; a partition is a browser context in memory. */
export class Session implements Offered {
  readonly webRequest = new WebRequest()
  readonly certificateCheck = new CertificateCheck()
  readonly cookies: Cookies
  readonly browserContextId: Promise<string | undefined>
  readonly #partition: string
  /**
   * Origins whose permissions are sent or about to be; `undefined` stands for the rule that covers
   * the rest. The first call for an origin settles it, and later ones send nothing.
   */
  readonly #grantedOrigins = new Set<string | undefined>()
  #userAgent?: string

  constructor(partition: string) {
    this.#partition = partition
    // Encoding keeps a slash in the name from adding a folder: `persist:a/b` is kept in
    // `a%2Fb.json`.
    const file = partition.startsWith(PERSISTENT_PREFIX)
      ? shellPath(
          'cookies',
          `${encodeURIComponent(partition.slice(PERSISTENT_PREFIX.length))}.json`,
        )
      : undefined
    this.cookies = new Cookies(partition ? createContext() : Promise.resolve(undefined), file)
    this.browserContextId = this.cookies.browserContextId

    if (partition) return
    this.webRequest.on('change', () => {
      updateSocketRules(this.webRequest).catch((error) => {
        console.warn('[shell] WebSockets go without their header rules:', error)
      })
    })
  }

  isPersistent = () => !this.#partition || this.#partition.startsWith(PERSISTENT_PREFIX)
  /**
   * The fallback is looked up on each call, so a later change to it reaches sessions without a
   * user agent of their own.
   */
  getUserAgent = () => this.#userAgent ?? app.userAgentFallback
  fetch = (input: string | Request, init?: RequestInit) => fetchInSession(this, input, init)

  setUserAgent(userAgent: string): void {
    this.#userAgent = userAgent
  }

  setCertificateVerifyProc(verify: VerifyProc): void {
    this.certificateCheck.setProcedure(verify)
  }

  /** Chromium can't ask a handler. With one, pages are refused all that `grant` hasn't given them. */
  setPermissionRequestHandler(handler: unknown): void {
    if (handler) this.#grantTo(undefined, [])
  }

  /** What a page may check follows what it may request. */
  setPermissionCheckHandler(): void {}

  /** Chromium keeps compiled code with the HTTP cache, and clears both together. */
  async clearCodeCaches(): Promise<void> {}

  async clearCache(): Promise<void> {
    if (!this.#partition) await (await chromium).helper.call('browsingData.removeCache', {})
  }

  async clearStorageData({ storages }: Electron.ClearStorageDataOptions = {}): Promise<void> {
    const { browser, helper } = await chromium
    // Without a list, everything is cleared. Cookies go through `Cookies`, not the bulk removal
    // below, so that the saved file is rewritten too.
    if (storages?.includes('cookies') ?? true) await this.cookies.clear()

    const stores = PAGE_STORES.filter(
      (store) => storages?.some((name) => store.toLowerCase().startsWith(name)) ?? true,
    )
    if (stores.length === 0) return
    const browserContextId = await this.browserContextId
    // Without an id these are the default session's stores, which the helper clears.
    if (!browserContextId) {
      const kinds = Object.fromEntries(stores.map((store) => [store, true]))
      return helper.call('browsingData.remove', {}, kinds)
    }
    // Turns the names into the protocol's spelling: `cacheStorage` becomes `cache_storage`.
    // `indexedDB` gets no underscore, since its capital D isn't followed by a small letter, and
    // ends as `indexeddb`.
    const storageTypes = stores.map((store) => store.replace(/([a-z])([A-Z][a-z])/, '$1_$2'))
    // The command is sent to a page, so a hidden one is opened in the context that is to be
    // cleared.
    await browser.withHiddenPage({ url: 'about:blank', browserContextId }, (page) =>
      page.send('Storage.clearDataForOrigin', {
        origin: '*',
        storageTypes: storageTypes.join().toLowerCase(),
      }),
    )
  }

  /** For the shell: pages of this address's origin aren't asked about these permissions. */
  grant(url: string, permissions: Protocol.Browser.PermissionType[]): void {
    // An address that can't be parsed is ignored; passed on without an origin, its permissions
    // would become the rule for all origins that have no grant.
    const origin = URL.parse(url)?.origin
    if (origin) this.#grantTo(origin, permissions)
  }

  /** Every other permission is refused. Without an origin, this holds for all that have no grant. */
  #grantTo(origin: string | undefined, permissions: Protocol.Browser.PermissionType[]): void {
    if (this.#grantedOrigins.has(origin)) return
    this.#grantedOrigins.add(origin)
    void Promise.all([chromium, this.browserContextId]).then(([{ browser }, browserContextId]) => {
      browser.root.post('Browser.grantPermissions', { origin, permissions, browserContextId })
    })
  }
}

async function createContext(): Promise<string> {
  const { browser } = await chromium
  return (await browser.root.send('Target.createBrowserContext', {})).browserContextId
}
