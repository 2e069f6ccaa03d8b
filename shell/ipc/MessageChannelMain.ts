import { EventEmitter } from 'node:events'

/** Where a port's messages go: its twin, or the page to which the twin was handed. */
export interface PortEnd {
  receive(data: unknown): void
  hangUp(): void
}

export class MessagePortMain
  extends EventEmitter
  implements Pick<Electron.MessagePortMain, 'start' | 'close'>
{
  #peer?: PortEnd
  #waiting: unknown[] = []
  #isStarted = false

  static entangle(first: MessagePortMain, second: MessagePortMain): void {
    first.#peer = second
    second.#peer = first
  }

  postMessage(message: unknown): void {
    // On the way to a page, packing makes the copy.
    const isLocal = this.#peer instanceof MessagePortMain
    this.#peer?.receive(isLocal ? structuredClone(message) : message)
  }

  start(): void {
    this.#isStarted = true
    for (const data of this.#waiting.splice(0)) this.receive(data)
  }

  close(): void {
    this.#peer?.hangUp()
    this.hangUp()
  }

  receive(data: unknown): void {
    if (this.#isStarted) queueMicrotask(() => this.emit('message', { data, ports: [] }))
    else this.#waiting.push(data)
  }

  hangUp(): void {
    if (!this.#peer) return
    this.#peer = undefined
    queueMicrotask(() => this.emit('close'))
  }

  /** For the shell: `successor` takes this port's place. Gives the end that it now talks to. */
  transferTo(successor: PortEnd): PortEnd | undefined {
    const peer = this.#peer
    this.#peer = undefined
    if (peer instanceof MessagePortMain) peer.#peer = successor
    for (const data of this.#waiting.splice(0)) successor.receive(data)
    return peer
  }
}

export class MessageChannelMain {
  readonly port1 = new MessagePortMain()
  readonly port2 = new MessagePortMain()

  constructor() {
    MessagePortMain.entangle(this.port1, this.port2)
  }
}
