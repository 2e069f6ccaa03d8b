import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr'
import { type Browser, chromium } from 'playwright-core'
import { projectRoot } from '../../scripts/paths.ts'
import { findChromium } from '../../shell/browser/installation.ts'
import { connectControl } from '../../weekend/frame/control.ts'
import { TOPICS } from '../../weekend/session/feed/messages.ts'
import { FEEDS } from '../../weekend/video/feeds.ts'
import { LOOP_SECONDS } from '../../weekend/video/loop.ts'
import type { WeekendControl } from '../../weekend/weekend.ts'
import { type Benchmark, median } from '../support/benchmark.ts'
import { openPlainPlayer } from '../support/plainPlayer.ts'

const STARTS = 5
const PLAYERS = 4
const WATCHED_MS = 20_000

export const measure: Benchmark = async () => {
  const startsMs = []
  for (let round = 0; round < STARTS; round++) {
    const beforeMs = performance.now()
    const { child } = await runWeekend()
    startsMs.push(performance.now() - beforeMs)
    await stop(child)
  }

  const weekend = await runWeekend()
  const browser = await chromium.launch({ executablePath: findChromium()?.executable })
  try {
    return [
      {
        subject: '`npm run weekend`, until it has printed all',
        measured: median(startsMs),
        against: 'what a start may take',
        baseline: 2000,
        unit: 'ms',
        aimBelow: 1,
      },
      {
        subject: 'processor time of the weekend, with a timing connection and four live players',
        ...(await measureLoad(weekend, browser)),
        against: 'the time that passed',
        unit: 'ms',
        aimBelow: 0.1,
      },
    ]
  } finally {
    await browser.close()
    await stop(weekend.child)
  }
}

async function runWeekend() {
  const child = fork(join(projectRoot, 'weekend/cli.ts'), ['--no-timing-auth'], {
    execArgv: ['--import', import.meta.resolve('./weekend/reportLoad.ts')],
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  })
  let printed = ''
  for await (const chunk of child.stdout ?? []) {
    printed += chunk
    if (!printed.includes('Sessions')) continue
    const [, certificateFile, controlAddress] =
      /CERTS='(.+)'\s.*curl -s (\S+)\/services/.exec(printed) ?? []
    if (certificateFile && controlAddress) return { child, certificateFile, controlAddress }
  }
  throw new Error('The weekend ended before it had printed its addresses.')
}

async function measureLoad(weekend: Awaited<ReturnType<typeof runWeekend>>, browser: Browser) {
  const { child, certificateFile, controlAddress } = weekend
  setDefaultCACertificates([...getCACertificates(), await readFile(certificateFile, 'utf8')])
  const { liveTiming } = await (await fetch(`${controlAddress}/services`)).json()
  const hub = new HubConnectionBuilder()
    .withUrl(`${liveTiming}/signalrcore`)
    .configureLogging(LogLevel.None)
    .build()
  await hub.start()
  await hub.invoke('Subscribe', TOPICS)

  const control = connectControl<WeekendControl>(controlAddress)
  for (const [index, { channelId }] of FEEDS.slice(0, PLAYERS).entries()) {
    const format = index % 2 === 0 ? 'hls' : 'dash'
    const stream = await control.getStream({ isLive: true, channelId, format })
    const config = { abr: { restrictToElementSize: true } }
    await openPlainPlayer(browser, weekend, stream, { config })
  }
  // Once round the loop, and all media are there.
  await setTimeout(LOOP_SECONDS * 1000)

  const beforeMs = await getProcessorMs(child)
  await setTimeout(WATCHED_MS)
  const measured = (await getProcessorMs(child)) - beforeMs
  await hub.stop()
  return { measured, baseline: WATCHED_MS }
}

async function getProcessorMs(child: ChildProcess): Promise<number> {
  child.send('report')
  const [ms] = await once(child, 'message')
  return ms
}

async function stop(child: ChildProcess): Promise<void> {
  child.kill()
  await once(child, 'exit')
}
