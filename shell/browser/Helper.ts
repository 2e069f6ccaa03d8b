import { EventEmitter, once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Browser } from './Browser.ts'
import type { ProtocolSession } from './protocol.ts'

interface Events {
  ready: []
  /** Its place, size or state. */
  windowChange: [{ readonly id: number }]
  /** -1 when no window of ours has the focus. */
  focus: [windowId: number]
  zoom: [{ readonly windowId: number; readonly factor: number }]
  displays: []
}

const WORKER_FILE = 'shell-helper.js'

const FILES = {
  'manifest.json': JSON.stringify({
    manifest_version: 3,
    name: 'Shell helper',
    version: '1',
    background: { service_worker: WORKER_FILE },
    host_permissions: ['<all_urls>'],
    permissions: [
      'browsingData',
      'clipboardWrite',
      'declarativeNetRequest',
      'privacy',
      'system.display',
      'tabs',
    ],
  }),
  [WORKER_FILE]: `
    const report = (name) => (value) => self.tell?.(JSON.stringify([name, value]))
    chrome.windows.onBoundsChanged.addListener(report('windowChange'))
    chrome.windows.onFocusChanged.addListener(report('focus'))
    chrome.system.display.onDisplayChanged.addListener(report('displays'))
    chrome.tabs.onZoomChange.addListener(async ({ tabId, newZoomFactor: factor }) => {
      report('zoom')({ windowId: (await chrome.tabs.get(tabId)).windowId, factor })
    })
    chrome.privacy.websites.thirdPartyCookiesAllowed.set({ value: true })
    self.reportReady = report('ready')
    self.reportReady()`,
  'blank.html': '<!doctype html>',
}

/** A small extension. It gives what the debugging protocol lacks: bare windows, their events, displays. */
export class Helper extends EventEmitter<Events> {
  #worker?: ProtocolSession
  /** An empty page with the extension's permissions. */
  pageUrl = ''

  async load(browser: Browser, folder: string): Promise<void> {
    this.setMaxListeners(0)
    mkdirSync(folder, { recursive: true })
    for (const [name, text] of Object.entries(FILES)) writeFileSync(join(folder, name), text)

    browser.on('target', ({ info, session }) => {
      if (!info.url.endsWith(`/${WORKER_FILE}`) || session === this.#worker) return
      this.#worker = session
      session.on('Runtime.bindingCalled', ({ payload }) => {
        const [name, value] = JSON.parse(payload)
        this.emit(name as 'focus', value)
      })
      session.post('Runtime.enable')
      session.post('Runtime.addBinding', { name: 'tell' })
      // A script that ran before the binding was there, as when another debugger let it go, told nobody.
      session.post('Runtime.evaluate', { expression: 'self.reportReady?.()' })
    })
    const [{ id }] = await Promise.all([
      browser.root.send('Extensions.loadUnpacked', { path: folder }),
      // `chrome` is undefined in the worker until its script has run.
      once(this, 'ready'),
    ])
    this.pageUrl = `chrome-extension://${id}/blank.html`
  }

  /** Calls a function of the extension interface, named without the leading "chrome.". */
  async call<Result>(path: string, ...args: unknown[]): Promise<Result> {
    if (!this.#worker) throw new Error("shell: the helper extension hasn't started")
    return this.#worker.evaluate(`chrome.${path}(...${JSON.stringify(args)})`)
  }
}
