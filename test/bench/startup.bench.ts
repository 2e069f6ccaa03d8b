/*
 * Compares the time from process start to the first painted text of the app with that of the same
 * browser opening a nearly empty page. Both sides start a real process, leave it undisturbed for a
 * while, then attach over the debugging port and ask the page when it painted. The late attachment
 * costs no accuracy, because the page keeps that time itself. A process has to end before the next
 * round, since the rounds reuse the profile folders.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { pathToFileURL } from 'node:url'
import { chromium } from 'playwright-core'
import { launchApp } from '../../scripts/launch.ts'
import { testBuildDir } from '../../scripts/paths.ts'
import { findChromium } from '../../shell/browser/installation.ts'
import { chromiumArguments } from '../../shell/browser/switches.ts'
import { startWeekend, type Weekend } from '../../weekend/weekend.ts'
import { type Benchmark, measureInTurns } from '../support/benchmark.ts'
import { waitFor } from '../support/waitFor.ts'

const ROUNDS = 7
/** A debugger that attaches to a page while it loads slows it down, so the start is left alone this long. */
const UNDISTURBED_MS = 3000
/** The switches by which the shell takes over the browser; the baseline opens its page by itself. */
const SHELL_ONLY = ['--remote-debugging-pipe', '--no-startup-window']

export const measure: Benchmark = async () => {
  const folder = await mkdtemp(join(tmpdir(), 'ravelton-bench-'))
  const weekend = await startWeekend()
  try {
    const times = await measureInTurns(
      ROUNDS,
      () => timeRavelton(join(folder, 'ravelton'), weekend),
      () => timeChromium(folder),
    )
    return [
      {
        subject: 'process start to the main window painted',
        against: 'the same Chromium opening an empty page',
        unit: 'ms',
        aimBelow: 2,
        ...times,
      },
    ]
  } finally {
    await weekend.stop()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  }
}

async function timeRavelton(userDataDir: string, weekend: Weekend): Promise<number> {
  const startedAt = Date.now()
  // Port 0 lets the browser choose a free one, which it writes into its profile folder for
  // readFirstTextPaint to find.
  const { child, ended, signal } = launchApp({
    buildDir: testBuildDir,
    weekend,
    userDataDir,
    args: ['--headless', '--disable-gpu'],
    env: { RV_REMOTE_DEBUG_PORT: '0' },
  })
  // Nobody reads the output, and a full pipe could block the child, so both streams are drained.
  child.stdout.resume()
  child.stderr.resume()
  try {
    return (await readFirstTextPaint(userDataDir)) - startedAt
  } finally {
    signal('SIGINT')
    await ended
  }
}

async function timeChromium(folder: string): Promise<number> {
  const profileFolder = join(folder, 'chromium')
  const page = join(folder, 'empty.html')
  // A page without any text never reports a paint.
  await writeFile(page, '<!doctype html>.')
  const args = chromiumArguments(
    {
      'disable-gpu': '',
      'remote-debugging-port': '0',
      'window-size': '1200,1000',
      app: pathToFileURL(page).href,
    },
    { profileFolder, userAgent: '', isHeadless: true },
  ).filter((argument) => !SHELL_ONLY.includes(argument))

  // Taken after the page and the arguments are ready, so that only the browser's own start counts.
  const startedAt = Date.now()
  const browser = spawn(findChromium()?.executable ?? 'chromium', args, { stdio: 'ignore' })
  // Listening from the start means that an early exit isn't missed, which would leave the wait
  // below hanging.
  const ended = once(browser, 'exit')
  try {
    return (await readFirstTextPaint(profileFolder)) - startedAt
  } finally {
    browser.kill('SIGINT')
    await ended
  }
}

/** When the window first showed text, by the page's own record. A background or a spinner doesn't count. */
async function readFirstTextPaint(profileFolder: string): Promise<number> {
  await sleep(UNDISTURBED_MS)
  // The file's first line is the port.
  const [port] = (await readFile(join(profileFolder, 'DevToolsActivePort'), 'utf8')).split('\n')
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`)
  try {
    // The window may not be listed yet, and other targets may be, so only an http or file address
    // counts.
    const page = await waitFor('the window', () =>
      browser
        .contexts()[0]
        ?.pages()
        .find((one) => /^(http|file):/.test(one.url())),
    )
    return await page.evaluate(
      () =>
        new Promise<number>((resolve) => {
          // The paint happened before this observer existed, and buffered is what still delivers
          // it. The first entry is the earliest candidate; later ones are only larger.
          new PerformanceObserver((paints) => {
            const [first] = paints.getEntries()
            // The sum is a time since the epoch, comparable with Date.now() in the callers. A
            // start at 10,000, an origin at 10,600 and a paint at 250 make 850 ms.
            if (first) resolve(performance.timeOrigin + first.startTime)
          }).observe({ type: 'largest-contentful-paint', buffered: true })
        }),
    )
  } finally {
    // This gives up the debugging connection. Ending the process is left to the callers, which
    // signal it and wait.
    await browser.close()
  }
}
