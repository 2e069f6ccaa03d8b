import type { EngineEvent } from '../../shared/liveTiming/engineProtocol.ts'
import { createEngine } from './engine.ts'

function post(event: EngineEvent): void {
  process.parentPort.postMessage(event)
}

const engine = createEngine(post)
process.parentPort.on('message', ({ data }) => engine.handle(data))
post({ type: 'ready' })
