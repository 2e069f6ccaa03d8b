/*
 * Carries IPC between the main process and one document: calls, answers and port messages go out
 * as evaluated script, and the page's packed texts come in through `receive`. Everything sent is
 * tied to the document's unique context id, so it can't run in a later document. A port is known
 * on both sides by a number, under which its peer is kept until either side closes it or the
 * channel ends.
 */
import { EventEmitter } from 'node:events'
import { describeException, type Protocol, type ProtocolSession } from '../browser/protocol.ts'
import { ipcMain } from '../ipc/ipcMain.ts'
import type { MessagePortMain, PortEnd } from '../ipc/MessageChannelMain.ts'
import { type FromPage, PAGE_GLOBAL, pack, type ToPage, unpack } from '../ipc/wire.ts'

/**
 * Shared by all channels, so a port's number is never used twice in this process.
 */
let lastPortId = 0

/**
 * The messages between the main process and one document of a main frame. It ends with the document,
 * so that nothing meant for one page reaches the next. What isn't a channel's or a port's is a "notice".
 */
export class PageChannel extends EventEmitter<{ notice: [FromPage] }> {
  readonly #page: ProtocolSession
  readonly #ports = new Map<number, PortEnd | undefined>()
  readonly #event: object
  readonly context: Protocol.Runtime.ExecutionContextDescription

  constructor(
    page: ProtocolSession,
    context: Protocol.Runtime.ExecutionContextDescription,
    sender: { getURL(): string },
  ) {
    super()
    this.#page = page
    this.context = context
    // The origin is Chromium's word, not the page's.
    const origin = context.origin === '://' ? 'null' : context.origin
    const senderFrame = {
      origin,
      // Read at each access, because the address can change within the same document.
      get url() {
        return sender.getURL()
      },
    }
    this.#event = { sender, senderFrame, ports: [] }
  }

  send(channel: string, args: unknown[], ports: readonly MessagePortMain[] = []): void {
    const portIds = ports.map(() => ++lastPortId)
    // The page learns the ports' numbers before any port is handed over, so no "port-message"
    // comes for a number it hasn't heard of.
    this.#post({ type: 'event', channel, args, portIds })
    for (const [index, portId] of portIds.entries()) {
      const peer = ports[index]?.transferTo({
        receive: (data) => this.#post({ type: 'port-message', portId, data }),
        hangUp: () => {
          this.#ports.delete(portId)
          this.#post({ type: 'port-close', portId })
        },
      })
      this.#ports.set(portId, peer)
    }
  }

  receive(text: string): void {
    const message = unpack<FromPage>(text)
    switch (message.type) {
      case 'send':
        ipcMain.emit(message.channel, this.#event, ...message.args)
        break
      case 'invoke':
        void this.#answer(message)
        break
      case 'port-message':
        this.#ports.get(message.portId)?.receive(message.data)
        break
      case 'port-close':
        this.#ports.get(message.portId)?.hangUp()
        // The peer is told first; once its entry is gone, later messages for that number are
        // dropped.
        this.#ports.delete(message.portId)
        break
      default:
        this.emit('notice', message)
    }
  }

  /** A structured copy of what the code gives, awaited. */
  async execute<Value>(expression: string, userGesture = false): Promise<Value> {
    // Without `returnByValue` an object comes back as a handle, which a second call packs inside
    // the page. That keeps values that plain JSON would lose.
    const { result, exceptionDetails } = await this.#page.send('Runtime.evaluate', {
      expression,
      userGesture,
      awaitPromise: true,
      uniqueContextId: this.context.uniqueId,
    })
    if (exceptionDetails) throw new Error(describeException(exceptionDetails))

    const { objectId, value, unserializableValue } = result
    const packed = await this.#page.send('Runtime.callFunctionOn', {
      functionDeclaration: `(value) => ${PAGE_GLOBAL}.pack(value)`,
      arguments: [{ objectId, value, unserializableValue }],
      uniqueContextId: this.context.uniqueId,
    })
    // The handle would otherwise keep the object alive in the page. Primitives have none.
    if (objectId) this.#page.post('Runtime.releaseObject', { objectId })
    if (packed.exceptionDetails) throw new Error(describeException(packed.exceptionDetails))
    return unpack(packed.result.value)
  }

  close(): void {
    // The main process's ends learn here that the document has gone, as it can't send "port-close"
    // any more.
    for (const peer of this.#ports.values()) peer?.hangUp()
    this.#ports.clear()
  }

  async #answer({ id, channel, args }: Extract<FromPage, { type: 'invoke' }>): Promise<void> {
    try {
      // Packing happens inside the `try` too, so a value that makes `pack` throw is answered as a
      // failure and the page's call doesn't hang.
      this.#post({ type: 'answer', id, value: await ipcMain.answer(channel, this.#event, args) })
    } catch (error) {
      console.error(`Error occurred in handler for '${channel}':`, error)
      const message = `Error invoking remote method '${channel}': ${error}`
      this.#post({ type: 'failure', id, message })
    }
  }

  /**
   * The packed text stands between double quotes in the script, so `pack` must give no quote,
   * backslash or line break. Nobody waits for the outcome.
   */
  #post(message: ToPage): void {
    this.#page.post('Runtime.evaluate', {
      expression: `${PAGE_GLOBAL}.receive("${pack(message)}")`,
      uniqueContextId: this.context.uniqueId,
    })
  }
}
