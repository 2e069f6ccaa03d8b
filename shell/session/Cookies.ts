import { chromium } from '../browser/chromium.ts'
import type { Protocol } from '../browser/protocol.ts'
import { readCookieFile, writeCookieFile } from './cookieFile.ts'
import { matchesFilter, parseSetCookie, toCookieParam, toElectronCookie } from './cookieRules.ts'

type Offered = Pick<Electron.Cookies, 'flushStore' | 'get' | 'remove' | 'set'>

/**
 * The cookies of one browser context. Chromium keeps those of the default context itself and forgets
 * all others when it ends, so a persistent partition's are copied to `file` after every change we know of.
 */
export class Cookies implements Offered {
  readonly #file?: string
  /** Answers until Chromium has them or one changes, so that start-up needn't wait for Chromium. */
  #saved?: Promise<Protocol.Network.Cookie[]>
  #saving = Promise.resolve()
  /** What the file holds and this run can't read; it stays there for a later one. */
  #locked?: string
  /** Settles when the saved cookies are back in the context. */
  readonly browserContextId: Promise<string | undefined>

  constructor(browserContextId: Promise<string | undefined>, file?: string) {
    this.#file = file
    const saved = file ? this.#readFile(file).catch(reportLost) : undefined
    this.#saved = saved
    this.browserContextId = browserContextId.then(async (id) => {
      if (saved !== undefined) await restore(id, await saved).catch(reportLost)
      this.#saved = undefined
      return id
    })

    function reportLost(error: Error): [] {
      console.warn(`[shell] the cookies in ${file} could not be restored:`, error.name)
      return []
    }
  }

  async get(filter: Electron.CookiesGetFilter): Promise<Electron.Cookie[]> {
    const saved = this.#saved?.then((all) =>
      all.filter(({ expires }) => expires * 1000 > Date.now()),
    )
    return (await (saved ?? this.#readAll()))
      .map(toElectronCookie)
      .filter((cookie) => matchesFilter(cookie, filter))
      .sort((first, second) => (second.path?.length ?? 0) - (first.path?.length ?? 0))
  }

  async set(details: Electron.CookiesSetDetails): Promise<void> {
    await this.#write([toCookieParam(details)])
  }

  async remove(url: string, name: string): Promise<void> {
    const found = await this.get({ url, name })
    await this.#write(
      found.map(({ domain, path, secure }) => ({
        name,
        value: '',
        domain,
        path,
        secure,
        expires: 1,
      })),
    )
  }

  flushStore(): Promise<void> {
    this.save()
    return this.#saving
  }

  // The rest is for the shell.

  /** Like a browser, passes over the lines that it can't accept. */
  async storeFromResponse(url: string, setCookieLines: readonly string[]): Promise<void> {
    for (const line of setCookieLines) await this.set(parseSetCookie(line, url)).catch(() => {})
  }

  async clear(): Promise<void> {
    this.#saved = undefined
    const { browser } = await chromium
    await browser.root.send('Storage.clearCookies', {
      browserContextId: await this.browserContextId,
    })
    this.#locked = undefined
    await this.flushStore()
  }

  save(): void {
    const file = this.#file
    if (!file) return
    this.#saving = this.#saving
      .then(async () => {
        const cookies = (await this.#readAll()).filter(({ session }) => !session)
        await writeCookieFile(file, { cookies, locked: this.#locked })
      })
      .catch((error) => console.warn(`[shell] cookies could not be saved to ${file}:`, error))
  }

  async #readFile(file: string): Promise<Protocol.Network.Cookie[]> {
    const { cookies, locked } = await readCookieFile(file)
    this.#locked = locked
    if (locked)
      console.warn(`[shell] the keyring is locked, so the cookies in ${file} are left out`)
    return cookies
  }

  async #readAll(): Promise<Protocol.Network.Cookie[]> {
    const { browser } = await chromium
    const browserContextId = await this.browserContextId
    return (await browser.root.send('Storage.getCookies', { browserContextId })).cookies
  }

  async #write(cookies: Protocol.Network.CookieParam[]): Promise<void> {
    this.#saved = undefined
    const { browser } = await chromium
    const browserContextId = await this.browserContextId
    await browser.root.send('Storage.setCookies', { cookies, browserContextId })
    await this.flushStore()
  }
}

async function restore(
  browserContextId: string | undefined,
  cookies: Protocol.Network.Cookie[],
): Promise<void> {
  const { browser } = await chromium
  await browser.root.send('Storage.setCookies', { cookies, browserContextId })
}
