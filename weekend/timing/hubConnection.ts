/*
 * Wraps one WebSocket and turns its text into calls and answers. Incoming text is split into
 * records: the first must be the handshake, and later ones are invocations for the handler or a
 * request to close. Other types, such as a client's pings, are passed over. What the handler
 * throws answers that call alone, while a record that can't be read ends the connection.
 */
import type { WebSocket } from 'ws'

// The server's side of SignalR's JSON protocol, as far as the timing hub speaks it.

const RECORD_SEPARATOR = '\x1e'
const MESSAGE_TYPE = { invocation: 1, completion: 3, ping: 6, close: 7 }
const PING_INTERVAL_MS = 15_000

/** Gives a call's result; what it throws goes to the caller as the call's error. */
type CallHandler = (connection: HubConnection, target: string, args: unknown[]) => unknown

export class HubConnection {
  readonly #socket: WebSocket
  readonly #handleCall: CallHandler
  readonly #answerDelayMs: number
  #hasShakenHands = false

  constructor(socket: WebSocket, handleCall: CallHandler, answerDelayMs = 0) {
    this.#answerDelayMs = answerDelayMs
    this.#socket = socket
    this.#handleCall = handleCall

    // Waits for the handshake, since a client expects its answer to be the first record.
    const pings = setInterval(() => {
      if (this.#hasShakenHands) this.#send({ type: MESSAGE_TYPE.ping })
    }, PING_INTERVAL_MS)
    socket.on('close', () => clearInterval(pings))
    // Without a listener, Node would throw a socket's 'error' event as an uncaught exception.
    socket.on('error', () => this.cut())
    socket.on('message', (data) => {
      try {
        this.#receive(String(data))
      } catch (error) {
        const reason = { error: String(error) }
        // Before the handshake is done, an error goes out without a type, in the form of a
        // handshake answer.
        this.#send(this.#hasShakenHands ? { type: MESSAGE_TYPE.close, ...reason } : reason)
        socket.close()
      }
    })
  }

  invoke(target: string, args: readonly unknown[]): void {
    this.#send({ type: MESSAGE_TYPE.invocation, target, arguments: args })
  }

  /**
   * Takes any text, so the hub can also send a record that isn't JSON.
   */
  sendRecord(text: string): void {
    this.#socket.send(text + RECORD_SEPARATOR)
  }

  /**
   * Drops the connection without a closing handshake. The 'close' event still follows and stops
   * the pings.
   */
  cut(): void {
    this.#socket.terminate()
  }

  #send(message: object): void {
    this.sendRecord(JSON.stringify(message))
  }

  #receive(text: string): void {
    if (!text.endsWith(RECORD_SEPARATOR)) throw new Error('Message is incomplete.')
    // Two records end in two separators, so the split gives a third, empty part, which the slice
    // removes. The handshake is checked per record, so a call may follow it in the same text.
    for (const record of text.split(RECORD_SEPARATOR).slice(0, -1)) {
      const message = JSON.parse(record)
      if (!this.#hasShakenHands) this.#shakeHands(message.protocol)
      else if (message.type === MESSAGE_TYPE.close) this.#socket.close()
      else if (message.type === MESSAGE_TYPE.invocation) {
        this.#answer(message.invocationId, message.target, message.arguments)
      }
    }
  }

  #shakeHands(protocol: unknown): void {
    if (protocol !== 'json') throw new Error(`The protocol '${protocol}' is not supported.`)
    this.#hasShakenHands = true
    this.#send({})
  }

  #answer(invocationId: string | undefined, target: string, args: unknown[]): void {
    let outcome: object
    try {
      // The result isn't awaited, so a handler must return it directly. A promise would be sent as
      // an empty object.
      outcome = { result: this.#handleCall(this, target, args) }
    } catch (error) {
      outcome = { error: `Failed to invoke '${target}'. ${error}` }
    }
    // A call without an id has been carried out by now, but its caller gets neither result nor
    // error.
    if (!invocationId) return
    const answer = () => this.#send({ type: MESSAGE_TYPE.completion, invocationId, ...outcome })
    // Only the answer is delayed, not the call, so feed messages can arrive before a
    // subscription's answer. `unref` keeps a waiting answer from holding the process open.
    if (this.#answerDelayMs > 0) setTimeout(answer, this.#answerDelayMs).unref()
    else answer()
  }
}
