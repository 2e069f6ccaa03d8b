import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { type Launched, type LaunchOptions, launchApp } from '../../scripts/launch.ts'
import { testBuildDir } from '../../scripts/paths.ts'
import type { Config } from '../../shared/config/config.ts'
import { type Dialog, readDialog } from './dialogs.ts'
import { waitFor } from './waitFor.ts'

export interface AppOptions extends Partial<Omit<LaunchOptions, 'electron'>> {
  /** The user's "config.json" before the first start. */
  readonly config?: object
  /** False for a start that opens no main window. */
  readonly waitForMainPage?: boolean
}

/** On a first run several weekends encode their video at once, and a new window can starve for 30 s. */
const PAGE_TIMEOUT_MS = 90_000
const STOP_TIMEOUT_MS = 15_000
const DIALOG_ADDRESS = 'about:blank#dialog'

/** Starts the built application without a screen. A user-data folder that the caller names is left in place. */
export async function startApp(options: AppOptions = {}): Promise<App> {
  const tempDir = await mkdtemp(join(tmpdir(), 'ravelton-'))
  const app = new App(options, tempDir)
  try {
    await mkdir(app.userDataDir, { recursive: true })
    if (options.config) {
      await writeFile(join(app.userDataDir, 'config.json'), JSON.stringify(options.config))
    }
    await app.restart()
  } catch (error) {
    await app.stop()
    throw new Error(`The application didn't start:\n${app.output()}`, { cause: error })
  }
  return app
}

export class App {
  readonly userDataDir: string
  readonly #options: AppOptions
  readonly #tempDir: string
  readonly #running = new Set<Launched>()
  readonly #seenDialogs = new WeakSet<Page>()
  #launched?: Launched
  #browser?: Browser
  #mainPage?: Page
  #output = ''

  constructor(options: AppOptions, tempDir: string) {
    this.#options = options
    this.#tempDir = tempDir
    this.userDataDir = options.userDataDir ?? join(tempDir, 'user-data')
  }

  get mainPage(): Page {
    if (!this.#mainPage) throw new Error('The application has opened no main window')
    return this.#mainPage
  }

  /** Of the main process that was started last; a relaunched successor has another. */
  get pid(): number {
    return this.#launched?.child.pid ?? Number.NaN
  }

  /** Settles with the exit code when every process of the application has ended. */
  get ended(): Promise<number> {
    return this.#launched?.ended ?? Promise.resolve(0)
  }

  /** All that the application has printed, restarts and second starts included. */
  output(): string {
    return this.#output
  }

  /** The addresses and paths that would have gone to the system's browser or file manager. */
  openedExternally(): string[] {
    return this.#output.match(/(?<=\[shell\] no desktop to open: ).*/g) ?? []
  }

  /** The pages of the open windows, without dialogs. */
  windows(): Page[] {
    return this.#pages().filter((page) => /^(https?|chrome):/.test(page.url()))
  }

  /** The window whose route is that text (with any query), or whose whole address matches the pattern. */
  waitForWindow(route: string | RegExp): Promise<Page> {
    return this.#waitForPage(`a window at ${route}`, (page) =>
      typeof route === 'string' ? routeOf(page) === route : route.test(page.url()),
    )
  }

  /** Opens a route as a page does. Gives the new window, or for a singleton use `waitForWindow`. */
  async openWindow(route: string): Promise<Page> {
    const before = this.windows()
    const opener = before.includes(this.mainPage) ? this.mainPage : before[0]
    await opener?.evaluate((hash) => void window.open(`${location.pathname}#${hash}`), route)
    return this.#waitForPage(`a new window for ${route}`, (page) => !before.includes(page))
  }

  /** Shows a route in the main window, and returns that window's page. */
  async goTo(route: string): Promise<Page> {
    await this.mainPage.evaluate((hash) => location.assign(hash), `#${route}`)
    return this.mainPage
  }

  /** Changes settings as the main window's page does. */
  async updateConfig(change: Partial<Config>): Promise<void> {
    await this.mainPage.evaluate((values: object) => window.f1rv.config.update(values), change)
  }

  /** The next message box or error box that this hasn't given yet. */
  async waitForDialog(): Promise<Dialog> {
    const page = await waitFor('a dialog', () =>
      this.#pages().find(
        (one) => one.url().startsWith(DIALOG_ADDRESS) && !this.#seenDialogs.has(one),
      ),
    )
    this.#seenDialogs.add(page)
    return readDialog(page)
  }

  /** Starts the application again on the same user data while it runs. Settles when that process has ended. */
  startSecond(args: readonly string[] = []): Promise<number> {
    return this.#launch(args).ended
  }

  /** Ends the application in order and starts it again. Pages from before are of no use afterwards. */
  async restart(): Promise<void> {
    await this.#end()
    await rm(this.#portFile, { force: true })
    this.#launched = this.#launch(this.#options.args)
    await this.#attach()
  }

  /** Runs something that makes the application relaunch itself, and attaches to the successor. */
  async followRelaunch(trigger: () => unknown): Promise<void> {
    await rm(this.#portFile, { force: true })
    // The page's request gets no answer.
    Promise.try(trigger).catch(() => {})
    await this.#attach()
  }

  async stop(): Promise<void> {
    await this.#end()
    await rm(this.#tempDir, { recursive: true, force: true, maxRetries: 5 })
  }

  get #portFile(): string {
    return join(this.userDataDir, 'DevToolsActivePort')
  }

  #pages(): Page[] {
    return this.#browser?.contexts().flatMap((context) => context.pages()) ?? []
  }

  #launch(args: readonly string[] = []): Launched {
    const launched = launchApp({
      buildDir: testBuildDir,
      ...this.#options,
      userDataDir: this.userDataDir,
      // Containers seldom allow Chromium's sandbox, and tests load nothing from outside.
      args: ['--headless', '--disable-gpu', '--no-sandbox', ...args],
      env: {
        RV_REMOTE_DEBUG_PORT: '0',
        TMPDIR: this.#tempDir,
        // The migrations move files that they find in the application-data folder.
        XDG_CONFIG_HOME: this.#tempDir,
        // Keeps tests out of the developer's keyring.
        DBUS_SESSION_BUS_ADDRESS: 'disabled:',
        ...this.#options.env,
      },
    })
    for (const stream of [launched.child.stdout, launched.child.stderr]) {
      stream.setEncoding('utf8').on('data', (text: string) => {
        this.#output += text
      })
    }
    this.#running.add(launched)
    void launched.ended.finally(() => this.#running.delete(launched))
    return launched
  }

  async #attach(): Promise<void> {
    const port = await waitFor('the debugging port', async () => {
      this.#requireRunning()
      return (
        existsSync(this.#portFile) && /^\d+(?=\n)/.exec(await readFile(this.#portFile, 'utf8'))?.[0]
      )
    })
    this.#browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    for (const context of this.#browser.contexts()) context.setDefaultTimeout(PAGE_TIMEOUT_MS)
    if (this.#options.waitForMainPage === false) return
    this.#mainPage = await this.#waitForPage('the main window', () => true)
  }

  async #waitForPage(what: string, test: (page: Page) => boolean): Promise<Page> {
    const page = await waitFor(what, () => {
      this.#requireRunning()
      return this.windows().find(test)
    })
    await page.waitForLoadState('domcontentloaded')
    return page
  }

  #requireRunning(): void {
    if (this.#running.size === 0) throw new Error('The application has ended')
  }

  async #end(): Promise<void> {
    await Promise.all(
      [...this.#running].map(async ({ signal, ended }) => {
        const overdue = setTimeout(() => signal('SIGKILL'), STOP_TIMEOUT_MS)
        signal('SIGINT')
        await ended
        clearTimeout(overdue)
      }),
    )
    await this.#browser?.close()
    this.#browser = undefined
  }
}

function routeOf(page: Page): string {
  return new URL(page.url()).hash.slice(1).split('?')[0] || '/'
}
