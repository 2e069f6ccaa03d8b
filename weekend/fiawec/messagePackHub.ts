import { Packr } from 'msgpackr'
import type { WebSocket } from 'ws'

/** Throws to refuse a call; the error's message goes to the caller. */
type CallHandler = (target: string, args: unknown[]) => void

const RECORD_SEPARATOR = '\x1e'
const PING_EVERY_MS = 10_000
const MessageType = { INVOCATION: 1, COMPLETION: 3, PING: 6 }
const ResultKind = { ERROR: 1, VOID: 2 }

const packer = new Packr({ useRecords: false, encodeUndefinedAsNil: true })

/** Serves one client of a hub that speaks MessagePack, and refuses every other protocol. */
export function serveHub(socket: WebSocket, handleCall: CallHandler): void {
  socket.on('error', () => socket.terminate())
  socket.once('message', (handshake) => {
    const isSpoken = String(handshake).includes('"protocol":"messagepack"')
    const answer = isSpoken ? {} : { error: 'The only protocol is "messagepack".' }
    socket.send(Buffer.from(JSON.stringify(answer) + RECORD_SEPARATOR))
    if (!isSpoken) return socket.close()

    const pinger = setInterval(() => socket.send(frame([MessageType.PING])), PING_EVERY_MS)
    socket.on('close', () => clearInterval(pinger))
    socket.on('message', (data: Buffer) => {
      for (const [type, , id, target, args] of readFrames(data)) {
        if (type !== MessageType.INVOCATION) continue
        const result = runCall(() => handleCall(String(target), args as unknown[]))
        if (id) socket.send(frame([MessageType.COMPLETION, {}, id, ...result]))
      }
    })
  })
}

/** The message that calls a client's handler. */
export function encodeInvocation(target: string, ...args: unknown[]): Buffer {
  return frame([MessageType.INVOCATION, {}, null, target, args])
}

function runCall(call: () => void): unknown[] {
  try {
    call()
    return [ResultKind.VOID]
  } catch (error) {
    return [ResultKind.ERROR, (error as Error).message]
  }
}

/** A message follows its length, which is written seven bits to a byte, the lowest first. */
function frame(message: unknown[]): Buffer {
  const body = packer.pack(message)
  const prefix: number[] = []
  for (let rest = body.length; rest > 0; rest >>= 7) {
    prefix.push((rest & 0x7f) | (rest > 0x7f ? 0x80 : 0))
  }
  return Buffer.concat([Buffer.from(prefix), body])
}

function* readFrames(data: Buffer): Generator<unknown[]> {
  for (let offset = 0; offset < data.length; ) {
    let length = 0
    for (let shift = 0, byte = 0x80; byte & 0x80; shift += 7) {
      byte = data.readUInt8(offset++)
      length |= (byte & 0x7f) << shift
    }
    yield packer.unpack(data.subarray(offset, offset + length))
    offset += length
  }
}
