// Runs the built engine with the archive's bytes at hand, and with its tick in our hands.

import { EventEmitter, once } from 'node:events'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { testBuildDir } from '../../../scripts/paths.ts'
import type { EngineCommand, EngineEvent } from '../../../shared/liveTiming/engineProtocol.ts'

const SEEK_COUNT = 500
const GOLDEN_RATIO = (Math.sqrt(5) - 1) / 2

const [files] = (await once(process, 'message')) as [Map<string, Uint8Array>]
const events = new EventEmitter()
const parentPort = Object.assign(new EventEmitter(), {
  postMessage: (event: EngineEvent) => events.emit(event.type, event),
})
const send = (data: EngineCommand) => parentPort.emit('message', { data })
let tick = () => {}

Object.assign(process, { parentPort })
Object.assign(globalThis, {
  fetch: async (url: string) => ({
    ok: true,
    text: async () => new TextDecoder().decode(files.get(basename(url))),
  }),
  setInterval: (callback: () => void) => {
    tick = callback
  },
})
await import(pathToFileURL(join(testBuildDir, 'main/ltEngine.js')).href)

const series = 'f1'
const config = { liveFeedSource: '', f1LivetimingProxyBaseURL: '' }
const startedAt = performance.now()
send({ type: 'start-replay', series, sessionPath: 'race', config })
const [{ minTs, maxTs }] = await once(events, 'replay-bounds')
const loadMs = performance.now() - startedAt

// These steps spread evenly over the session, back and forth.
const seekTimesMs = Array.from({ length: SEEK_COUNT }, (_, index) => {
  send({
    type: 'replay-seek',
    series,
    toTs: minTs + ((index * GOLDEN_RATIO) % 1) * (maxTs - minTs),
  })
  const tickedAt = performance.now()
  tick()
  return performance.now() - tickedAt
})
process.send?.({ loadMs, slowestSeekMs: Math.max(...seekTimesMs) }, () => process.exit())
