// What travels between the main process and a page. This module runs on both sides.
import { Packr } from 'msgpackr'
import type { EdgeDrag } from '../page/edges.ts'

/** The protocol binding through which a page sends. It is taken off the page before any script runs. */
export const SEND_BINDING = '__shellSend'
/** The global through which the main process reaches the shell's script in a page. */
export const PAGE_GLOBAL = '__shell'

type PortMessage =
  | { readonly type: 'port-message'; readonly portId: number; readonly data: unknown }
  | { readonly type: 'port-close'; readonly portId: number }

export type FromPage =
  | PortMessage
  | { readonly type: 'send'; readonly channel: string; readonly args: unknown[] }
  | {
      readonly type: 'invoke'
      readonly id: number
      readonly channel: string
      readonly args: unknown[]
    }
  | {
      readonly type: 'open'
      readonly url: string
      readonly name: string
      readonly features: string
    }
  | { readonly type: 'pointer'; readonly x: number; readonly y: number }
  | ({ readonly type: 'resize' } & EdgeDrag)
  | { readonly type: 'history-button'; readonly command: 'browser-backward' | 'browser-forward' }
  | { readonly type: 'full-screen-key' }
  | { readonly type: 'preload-error'; readonly error: unknown }

export type ToPage =
  | PortMessage
  | {
      readonly type: 'event'
      readonly channel: string
      readonly args: unknown[]
      readonly portIds: readonly number[]
    }
  | { readonly type: 'answer'; readonly id: number; readonly value: unknown }
  | { readonly type: 'failure'; readonly id: number; readonly message: string }

const packr = new Packr({
  structuredClone: true,
  moreTypes: true,
  writeFunction() {
    throw new Error('An object could not be cloned.')
  },
})

const isNode = typeof Buffer === 'function'

/** A structured copy as text: absent fields, NaN, typed arrays, maps and dates survive it. */
export function pack(value: unknown): string {
  const bytes = packr.pack(value)
  return isNode ? bytes.toString('base64') : bytes.toBase64()
}

export function unpack<Value>(text: string): Value {
  // Not a Buffer, whose slices would stand in for plain byte arrays and share Node's pool.
  return packr.unpack(
    isNode ? new Uint8Array(Buffer.from(text, 'base64')) : Uint8Array.fromBase64(text),
  )
}
