import protobuf from 'protobufjs'
import type { ErpMessage } from '../../../shared/indycar/state.ts'
import schema from './erp.proto?raw'

const FrameType = protobuf.parse(schema, { keepCase: true }).root.lookupType('ErpMessage')

/** The fields that a frame carries, with defaults filled in below the top level. Throws on a bad frame. */
export function decodeFrame(base64: string): ErpMessage {
  const frame = FrameType.decode(Uint8Array.from(atob(base64), (byte) => byte.charCodeAt(0)))
  const fields = Object.entries(FrameType.toObject(frame, { defaults: true, longs: Number }))
  return Object.fromEntries(
    fields.filter(([name, value]) =>
      Array.isArray(value) ? value.length > 0 : Object.hasOwn(frame, name),
    ),
  )
}
