/*
 * Runs the engine in a child process, passing the parent's messages to it and its events back.
 */
import type { EngineEvent } from '../../shared/liveTiming/engineProtocol.ts'
import { createEngine } from './engine.ts'
import { applyTlsBlocklist, readTlsBlocklistArgument } from './tlsBlocklist.ts'

function post(event: EngineEvent): void {
  process.parentPort.postMessage(event)
}

applyTlsBlocklist(readTlsBlocklistArgument(process.argv))
const engine = createEngine(post)
process.parentPort.on('message', ({ data }) => engine.handle(data))
// Sent last, when the message listener is in place.
post({ type: 'ready' })
