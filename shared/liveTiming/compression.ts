import { inflateRaw } from 'pako'

const utf8 = new TextDecoder()

/** The value in a compressed topic's payload: base64 of raw DEFLATE of JSON. */
export function decompressTimeSeries(payload: string): unknown {
  const binary = atob(payload)
  const bytes = new Uint8Array(binary.length)
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index)
  return JSON.parse(utf8.decode(inflateRaw(bytes)))
}
