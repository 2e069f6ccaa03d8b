// The first script of a utility process: gives it `process.parentPort`, then runs the module it was forked for.
import { EventEmitter } from 'node:events'
import { pathToFileURL } from 'node:url'

class ParentPort extends EventEmitter implements Pick<Electron.ParentPort, 'postMessage'> {
  postMessage(message: unknown): void {
    if (process.connected) process.send?.({ data: message })
  }
}

const parentPort = new ParentPort()
const early: unknown[] = []

function deliver(): void {
  while (early.length > 0 && parentPort.listenerCount('message') > 0) {
    parentPort.emit('message', { data: early.shift(), ports: [] })
  }
}

// As in Electron, messages wait for the first listener.
parentPort.on('newListener', () => queueMicrotask(deliver))
process.on('message', ({ data }: { data: unknown }) => {
  early.push(data)
  deliver()
})
process.on('disconnect', () => process.exit())
// Ctrl+C reaches the whole process group. The main process decides when this one ends.
process.on('SIGINT', () => {})

Object.assign(process, { type: 'utility', parentPort })
process.argv.splice(1, 1)
await import(pathToFileURL(process.argv[1] ?? '').href)
