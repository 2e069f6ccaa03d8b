/*
 * Runs the helper's real worker script in a separate JavaScript context, against a fake browser
 * and session. It checks that the helper becomes ready whichever comes first, the script's run or
 * the news of its target.
 */
import { EventEmitter } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createContext, runInContext } from 'node:vm'
import { expect, onTestFinished, test } from 'vitest'
import type { Browser } from './Browser.ts'
import { Helper } from './Helper.ts'

/** Stands in for the extension interface: every member exists and can be called. */
const anything: object = new Proxy(() => {}, { get: () => anything })

test.each(['before', 'after'])(
  'the helper starts when its script runs %s we listen',
  async (order) => {
    const folder = mkdtempSync(join(tmpdir(), 'helper-'))
    onTestFinished(() => rmSync(folder, { recursive: true }))
    const worker = createContext({ chrome: anything })
    worker.self = worker
    const runScript = () =>
      runInContext(readFileSync(join(folder, 'shell-helper.js'), 'utf8'), worker)
    // Only the two commands that matter here have an effect, and at once: evaluating runs code in
    // the worker, and adding a binding puts a function there that reports back as an event.
    const session = Object.assign(new EventEmitter(), {
      post(method: string, { name = '', expression = '' } = {}) {
        if (method === 'Runtime.evaluate') runInContext(expression, worker)
        if (method !== 'Runtime.addBinding') return
        worker[name] = (payload: string) => session.emit('Runtime.bindingCalled', { payload })
      },
    })
    const browser = Object.assign(new EventEmitter(), { root: { send: async () => ({ id: 'x' }) } })

    const helper = new Helper()
    // Not awaited: the files are written and the listeners registered before `load` first yields,
    // so the script can run right after.
    void helper.load(browser as unknown as Browser, folder)
    // Run now, the script finds no `tell` and its first report is lost; only the later evaluation
    // of `reportReady` delivers it.
    if (order === 'before') runScript()
    browser.emit('target', { info: { url: 'chrome-extension://x/shell-helper.js' }, session })
    if (order === 'after') runScript()

    await expect.poll(() => helper.pageUrl).toBe('chrome-extension://x/blank.html')
  },
)
