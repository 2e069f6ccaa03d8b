/*
 * Turns the protocol's page events into Electron's navigation events on a `WebContents`, and
 * loads, reloads and history steps into protocol commands. `watch` has to run first, since `load`
 * settles on the very events that its listeners emit. The `allows` methods decide on requests and
 * answers for documents, and leave behind the status that the next "did-navigate" reports. A flag
 * set just before each command of the main process keeps "will-navigate" for navigations that the
 * page itself began.
 */
import type { EventEmitter } from 'node:events'
import type { Target } from '../browser/Browser.ts'
import type { Protocol, ProtocolSession } from '../browser/protocol.ts'
import { emitEvent } from '../events.ts'
import { isBlankPage } from '../windows/blankPage.ts'

/**
 * Keyed by Chromium's error name without its "net::" prefix. A name that isn't listed keeps its
 * text but is reported with the number of `ERR_FAILED`.
 */
const ERROR_CODES: Record<string, number> = {
  ERR_ABORTED: -3,
  ERR_TIMED_OUT: -7,
  ERR_CONNECTION_RESET: -101,
  ERR_CONNECTION_REFUSED: -102,
  ERR_NAME_NOT_RESOLVED: -105,
  ERR_INTERNET_DISCONNECTED: -106,
  ERR_CERT_AUTHORITY_INVALID: -202,
}
const ERR_FAILED = -2

type Offered = Pick<
  Electron.NavigationHistory,
  'canGoBack' | 'canGoForward' | 'goBack' | 'goForward'
>

/** Where a page is and has been. Emits Electron's navigation events on the page's `WebContents`. */
export class Navigation implements Offered {
  readonly #contents: EventEmitter
  readonly #target: Promise<Target>
  /**
   * Undefined until the first read, and again once a blank start was dropped; there is no way back
   * or forward then.
   */
  #history?: Protocol.Page.getNavigationHistoryReturnValue
  /** The next document was asked for by the main process, so "will-navigate" isn't emitted for it. */
  #isOwn = false
  /**
   * The `load` calls under way. While there are some, `allowsResponse` stays silent about a main
   * frame's failure, because `load` reports it from the command's answer and "did-fail-load" would
   * come twice.
   */
  #ownLoads = 0
  #showsError = false
  /**
   * From the latest main-frame answer, kept for "did-navigate", whose protocol event has no
   * status. The code is -1 where there was none.
   */
  #status = { code: -1, text: '' }
  url = ''
  isLoading = false

  constructor(contents: EventEmitter, target: Promise<Target>) {
    this.#contents = contents
    this.#target = target
  }

  watch({ session: page, info: { targetId: mainFrameId } }: Target): void {
    const contents = this.#contents
    // A navigation that makes no request never reaches `allowsRequest`, so the flag is cleared on
    // arrival too. Left set, it would hide the page's next own navigation from "will-navigate".
    const arriveAt = (url: string) => {
      this.url = url
      this.#isOwn = false
    }
    // A page that is on its way elsewhere refuses, and is asked again there.
    const readHistory = () => this.#readHistory(page).catch(() => {})
    page
      .on('Page.domContentEventFired', readHistory)
      .on('Page.navigatedWithinDocument', readHistory)

    page.on('Page.frameStartedNavigating', ({ frameId, url, navigationType }) => {
      // The type may also be "historySameDocument", hence a search without regard to case.
      const isSameDocument = /sameDocument/i.test(navigationType)
      this.#announce('did-start-navigation', url, frameId === mainFrameId, isSameDocument)
    })
    page.on('Page.frameRequestedNavigation', ({ frameId, url, disposition }) => {
      // Web addresses are decided when their request is made; other schemes make none.
      if (frameId !== mainFrameId || disposition !== 'currentTab' || /^https?:/.test(url)) return
      // True means that a listener prevented the event, so the navigation is stopped.
      if (this.#announce('will-navigate', url, true)) page.post('Page.stopLoading')
    })
    page.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id !== mainFrameId) return
      this.#showsError = frame.unreachableUrl !== undefined
      // On an error page this keeps the address that failed. Otherwise the fragment, which the
      // protocol gives apart from the URL, is put back.
      arriveAt(frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? ''))
      if (this.#showsError) return
      emitEvent(contents, 'did-navigate', {}, this.url, this.#status.code, this.#status.text)
    })
    page.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      // Frames inside the page are announced as well, but only the main frame moves `url`.
      if (frameId === mainFrameId) arriveAt(url)
      emitEvent(contents, 'did-navigate-in-page', {}, url, frameId === mainFrameId)
    })
    // While `url` is empty the page has arrived nowhere yet, so its events aren't passed on.
    page.on('Page.domContentEventFired', () => this.url && emitEvent(contents, 'dom-ready'))
    page.on('Page.loadEventFired', () => {
      if (this.url && !this.#showsError) emitEvent(contents, 'did-finish-load')
    })
    page.on('Page.frameStartedLoading', ({ frameId }) => {
      if (frameId !== mainFrameId) return
      this.isLoading = true
      emitEvent(contents, 'did-start-loading')
    })
    page.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId !== mainFrameId) return
      this.isLoading = false
      emitEvent(contents, 'did-stop-loading')
    })
  }

  /** Settles when the page has loaded. */
  async load(url: string, referrer?: string): Promise<void> {
    const loaded = Promise.withResolvers<void>()
    // Waiting for the finish starts only at "did-navigate"; otherwise the end of the previous
    // document's loading would settle this call.
    const awaitLoad = () => this.#contents.once('did-finish-load', loaded.resolve)
    const giveUp = () => loaded.reject(loadError('ERR_FAILED', url))
    this.#contents.once('destroyed', giveUp)
    this.#ownLoads++

    const navigate = async () => {
      const { session: page } = await this.#target
      this.#contents.once('did-navigate', awaitLoad)
      // Set before the command is sent, because the request is put to `allowsRequest` before the
      // command is answered.
      this.#isOwn = true
      const { errorText, loaderId } = await page.send('Page.navigate', { url, referrer })
      if (errorText) {
        const name = errorText.replace('net::', '')
        this.#fail(name, url, true)
        throw loadError(name, url)
      }
      // Only the fragment has changed.
      if (!loaderId) loaded.resolve()
    }
    try {
      // Whichever fails first rejects the call, so a window that closes before its target is ready
      // still ends it.
      await Promise.all([navigate(), loaded.promise])
    } finally {
      // Also after a failure or a mere change of fragment, or the listeners left over would react
      // to a later navigation.
      this.#ownLoads--
      this.#contents.off('did-navigate', awaitLoad).off('did-finish-load', loaded.resolve)
      this.#contents.off('destroyed', giveUp)
    }
  }

  async reload(ignoreCache: boolean): Promise<void> {
    const { session: page } = await this.#target
    this.#isOwn = true
    page.post('Page.reload', { ignoreCache })
  }

  canGoBack = () => this.#entryAt(-1) !== undefined
  canGoForward = () => this.#entryAt(1) !== undefined
  goBack = () => void this.#go(-1)
  goForward = () => void this.#go(1)

  /** Whether the main frame may ask for a document. */
  allowsRequest(url: string): boolean {
    // The flag serves for one request. The next one is announced again unless the main process
    // asks anew.
    const wasOwn = this.#isOwn
    this.#isOwn = false
    return wasOwn || !this.#announce('will-navigate', url, true)
  }

  /** Whether a frame may go on with the answer that its request for a document got. */
  allowsResponse(response: Protocol.Fetch.requestPausedPayload, isMainFrame: boolean): boolean {
    const { request, responseErrorReason, responseStatusCode: code = -1 } = response
    if (responseErrorReason && !(isMainFrame && this.#ownLoads > 0)) {
      // "NameNotResolved" becomes "_Name_Not_Resolved" and then "ERR_NAME_NOT_RESOLVED", which is
      // -105 in the table.
      const name = `ERR${responseErrorReason.replace(/[A-Z]/g, '_$&').toUpperCase()}`
      this.#fail(name, request.url, isMainFrame)
    }
    if (isMainFrame) this.#status = { code, text: response.responseStatusText ?? '' }

    const location = response.responseHeaders?.find(({ name }) => /^location$/i.test(name))
    // A relative location is resolved against the request, so "/b" stays on the same host. One
    // that can't be parsed gives null, and the answer goes on unannounced.
    const next = code >= 300 && code < 400 && location && URL.parse(location.value, request.url)
    return !next || !this.#announce('will-redirect', next.href, isMainFrame)
  }

  /**
   * Gives the facts both on the event and as arguments after it. True means that a listener
   * prevented it.
   */
  #announce(name: string, url: string, isMainFrame: boolean, isSameDocument = false): boolean {
    const details = { url, isMainFrame, isSameDocument }
    return emitEvent(this.#contents, name, details, url, isSameDocument, isMainFrame)
  }

  #fail(name: string, url: string, isMainFrame: boolean): void {
    const code = ERROR_CODES[name] ?? ERR_FAILED
    emitEvent(this.#contents, 'did-fail-load', {}, code, name, url, isMainFrame)
  }

  async #readHistory(page: ProtocolSession): Promise<void> {
    const { entries, currentIndex } = await page.send('Page.getNavigationHistory')
    // The blank page that a window is born with is no place to go back to.
    const hasBlankStart = currentIndex > 0 && isBlankPage(entries[0]?.url ?? '')
    // Resetting leaves the current entry alone, so there is nothing to keep. With the blank page
    // at 0 and the first real one at 1, `canGoBack` would otherwise be true.
    if (hasBlankStart) await page.send('Page.resetNavigationHistory')
    this.#history = hasBlankStart ? undefined : { entries, currentIndex }
  }

  #entryAt(offset: number): Protocol.Page.NavigationEntry | undefined {
    // An index of -1 or one past the end gives undefined, which serves as the bounds check.
    return this.#history?.entries[this.#history.currentIndex + offset]
  }

  async #go(offset: number): Promise<void> {
    const entry = this.#entryAt(offset)
    if (!entry) return
    this.#isOwn = true
    const { session: page } = await this.#target
    page.post('Page.navigateToHistoryEntry', { entryId: entry.id })
  }
}

function loadError(code: string, url: string): Error {
  const errno = ERROR_CODES[code] ?? ERR_FAILED
  return Object.assign(new Error(`${code} (${errno}) loading '${url}'`), { code, errno, url })
}
