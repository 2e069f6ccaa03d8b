/*
 * Follows the documents of a page's frames and announces each one that has loaded. `reportFrames`
 * listens on the page's session and, through auto-attach, on a session for each iframe target,
 * with the same steps for both. A new default script context becomes a `WebFrameMain`, registered
 * in `frames` under a fresh routing id; the load event carries that id, and `webFrameMain.fromId`
 * turns it back into the object. An entry lasts until its frame gets another document, is detached
 * or loses its session.
 */
import type { EventEmitter } from 'node:events'
import type { Browser, Target } from '../browser/Browser.ts'
import type { ProtocolSession } from '../browser/protocol.ts'
import { emitEvent } from '../events.ts'
import { pageScript } from './pageScript.ts'

/** Electron names a frame by process and routing id. Here the second is enough. */
const PROCESS_ID = 0

/**
 * Shared by all pages, and the counter below only grows, so an id kept from a replaced document
 * finds nothing instead of a newer one.
 */
const frames = new Map<number, WebFrameMain>()
let lastRoutingId = 0

export const webFrameMain = {
  fromId: (_processId: number, routingId: number) => frames.get(routingId),
}

/** One document of a frame. */
class WebFrameMain implements Pick<Electron.WebFrameMain, 'executeJavaScript' | 'origin' | 'url'> {
  readonly routingId = ++lastRoutingId
  readonly #session: ProtocolSession
  readonly contextId: string
  readonly url: string
  readonly origin: string

  constructor(
    session: ProtocolSession,
    url: string,
    context: { uniqueId: string; origin: string },
  ) {
    this.#session = session
    this.contextId = context.uniqueId
    this.origin = context.origin
    this.url = url
  }

  /** Answers with plain JSON. */
  executeJavaScript(code: string): Promise<unknown> {
    return this.#session.evaluate(code, this.contextId)
  }
}

/**
 * Emits "did-frame-finish-load" for every frame of a page, also for those in processes of their own.
 * `onSession` gets the page's session and that of each such frame.
 */
export function reportFrames(
  browser: Browser,
  page: Target,
  contents: EventEmitter,
  onSession: (session: ProtocolSession) => void,
): void {
  function follow(session: ProtocolSession): void {
    onSession(session)
    const urls = new Map<string, string>()
    const documents = new Map<string, WebFrameMain>()
    function forget(frameId: string): void {
      // Ids start at 1, so the fallback 0 deletes nothing when the frame has no document yet.
      frames.delete(documents.get(frameId)?.routingId ?? 0)
      documents.delete(frameId)
    }

    session.on('Page.frameNavigated', ({ frame }) => urls.set(frame.id, frame.url))
    session.on('Runtime.executionContextCreated', ({ context }) => {
      const { frameId = '', isDefault } = context.auxData ?? {}
      if (!isDefault) return
      forget(frameId)
      const frame = new WebFrameMain(session, urls.get(frameId) ?? 'about:blank', context)
      documents.set(frameId, frame)
      frames.set(frame.routingId, frame)
    })
    session.on('Page.lifecycleEvent', ({ frameId, name }) => {
      const frame = documents.get(frameId)
      // A context can exist before a navigation was seen, with "about:blank" standing in for its
      // address. Its load isn't announced.
      if (name !== 'load' || !frame || !urls.has(frameId)) return
      const isMainFrame = frameId === page.info.targetId
      emitEvent(contents, 'did-frame-finish-load', {}, isMainFrame, PROCESS_ID, frame.routingId)
    })
    session.on('Page.frameDetached', ({ frameId }) => {
      forget(frameId)
      urls.delete(frameId)
    })
    session.once('detached', () => documents.keys().forEach(forget))

    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const child = browser.session(sessionId)
      if (targetInfo.type === 'iframe') {
        child.post('Page.enable')
        child.post('Runtime.enable')
        // Chromium would keep every object that the frame logs, for us to look at.
        child.on('Runtime.consoleAPICalled', () => child.post('Runtime.discardConsoleEntries'))
        child.post('Page.addScriptToEvaluateOnNewDocument', { source: pageScript() })
        follow(child)
      }
      // Each attached target starts paused, whatever its type, so each needs this. It goes last:
      // the script and the listeners must be in place before an iframe runs anything.
      child.post('Runtime.runIfWaitingForDebugger')
    })
    session.post('Page.setLifecycleEventsEnabled', { enabled: true })
    session.post('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    })
  }
  follow(page.session)
}
