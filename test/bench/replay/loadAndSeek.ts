// Runs the built engine with the archive's bytes at hand, and with its tick in our hands.

import { EventEmitter, once } from 'node:events'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { testBuildDir } from '../../../scripts/paths.ts'
import type { EngineCommand, EngineEvent } from '../../../shared/liveTiming/engineProtocol.ts'
import type {
  LapsResult,
  LapTraceResult,
  TelemetryQuery,
} from '../../../shared/telemetry/queries.ts'
import { describeCircuit } from '../../../weekend/maker/circuits.ts'

const SEEK_COUNT = 500
/**
 * About 0.618. Its multiples modulo 1 never settle into a short cycle, which is what spreads the
 * seeks.
 */
const GOLDEN_RATIO = (Math.sqrt(5) - 1) / 2

const [files] = (await once(process, 'message')) as [Map<string, Uint8Array<ArrayBuffer>>]
const events = new EventEmitter()
/**
 * Takes the place of the port to the parent process. Commands reach the engine as message events,
 * and what it posts comes out of `events` under its own type.
 */
const parentPort = Object.assign(new EventEmitter(), {
  postMessage: (event: EngineEvent) => events.emit(event.type, event),
})
const send = (data: EngineCommand) => parentPort.emit('message', { data })
let tick = () => {}
const circuit = describeCircuit(2025)
/**
 * Kept from before the replacement below, which would otherwise call itself without end.
 */
const { setTimeout: setRealTimeout } = globalThis
let longestTurnMs = 0

Object.assign(process, { parentPort })
// This has to happen before the engine is imported, so that the module finds the replacements from
// its first line on.
Object.assign(globalThis, {
  fetch: async (url: string | URL) =>
    String(url).includes('/circuits/')
      ? Response.json(circuit)
      : new Response(files.get(basename(String(url)))),
  setTimeout: (callback: () => void, delayMs: number) =>
    setRealTimeout(() => {
      // Only the synchronous part of the callback is timed, as that is what blocks the event loop.
      // The turn event then wakes the catch-up loop further down.
      const calledAt = performance.now()
      callback()
      longestTurnMs = Math.max(longestTurnMs, performance.now() - calledAt)
      events.emit('turn')
    }, delayMs),
  setInterval: (callback: () => void) => {
    // The interval never fires by itself. The engine ticks only when this script calls the
    // callback.
    tick = callback
  },
})
await import(pathToFileURL(join(testBuildDir, 'main/ltEngine.js')).href)

const series = 'f1'
const config = {
  liveFeedSource: '',
  f1LivetimingProxyBaseURL: '',
  f1rvAPIEndpoint: 'http://maker.test',
}
const startedAt = performance.now()
send({ type: 'start-replay', series, sessionPath: 'race', config })
const [{ minTs, maxTs }] = await once(events, 'replay-bounds')
const loadMs = performance.now() - startedAt

// These steps spread evenly over the session, back and forth.
const seekTimesMs = Array.from({ length: SEEK_COUNT }, (_, index) => {
  // Indexes 0 to 3 land at 0, 0.618, 0.236 and 0.854 of the session.
  send({
    type: 'replay-seek',
    series,
    toTs: minTs + ((index * GOLDEN_RATIO) % 1) * (maxTs - minTs),
  })
  // The clock starts after the command, so a measurement covers the tick alone.
  const tickedAt = performance.now()
  tick()
  return performance.now() - tickedAt
})

// The seeks have left the event loop no time, so all of the race's telemetry is still to be read.
const catchUpStartedAt = performance.now()
send({ type: 'replay-seek', series, toTs: maxTs })
tick()
// Waiting for a turn hands control to the event loop, without which the engine's timers could not
// run and the loop would never end.
while (ask<LapsResult>({ kind: 'laps' }, 0).catchingUp) await once(events, 'turn')
const catchUpMs = performance.now() - catchUpStartedAt

/**
 * More than 40 laps makes sure that the driver has the lap 40 asked for next.
 */
const { driverNumber = '' } =
  ask<LapsResult>({ kind: 'laps' }, maxTs).drivers.find(({ laps }) => laps.length > 40) ?? {}
const { trackDistance } = ask<LapTraceResult>({ kind: 'trace', driverNumber, lap: 40 }, maxTs)
// Guards the measurement: without positions, the time would not include the work on the circuit.
if (!trackDistance?.some(Number.isFinite)) throw new Error('No position was placed on the circuit.')

// Exiting inside the callback lets the message leave first.
process.send?.({ loadMs, slowestSeekMs: Math.max(...seekTimesMs), catchUpMs, longestTurnMs }, () =>
  process.exit(),
)

/**
 * Works only because the engine answers while send is still running. The listener has to be there
 * before the command, and an answer that came later would leave the result undefined.
 */
function ask<Result>(query: TelemetryQuery, upToTs: number): Result {
  let answer: unknown
  events.once('telemetry-result', ({ result }) => {
    answer = result
  })
  send({ type: 'telemetry-query', series, requestId: 't1', upToTs, query })
  return answer as Result
}
