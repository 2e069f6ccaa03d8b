/**
 * Types the calls of the x11 package that this program makes. Requests with an answer take a
 * callback last, which ask in xServer.ts turns into a promise. The others return nothing, so a
 * caller can't learn from the call itself whether it worked.
 */
declare module 'x11' {
  import type { EventEmitter } from 'node:events'

  type Callback<Value> = (error: Error | null, value: Value) => void

  interface Extensions {
    randr: { GetScreenInfo(root: number, callback: Callback<{ rate: number }>): void }
    'screen-saver': { QueryInfo(root: number, callback: Callback<{ idle: number }>): void }
  }

  interface Client {
    on(event: 'error', listener: (error: Error) => void): void
    /** Who hears of the events on a window, by its id. */
    readonly event_consumers: Record<number, EventEmitter>
    require<Name extends keyof Extensions>(name: Name, callback: Callback<Extensions[Name]>): void
    InternAtom(onlyIfExists: boolean, name: string, callback: Callback<number>): void
    /**
     * Offset and length count words of four bytes, while the data arrives as bytes.
     */
    GetProperty(
      shouldDelete: 0,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      callback: Callback<{ data: Buffer }>,
    ): void
    /**
     * Mode 0 replaces the whole property, so a caller that wants to keep part of it must read it
     * first, as setSizeLimits does.
     */
    ChangeProperty(
      mode: 0,
      window: number,
      name: number,
      type: number,
      bits: 32,
      values: readonly number[],
    ): void
    /**
     * An X event is 32 bytes long, so the buffer must be too.
     */
    SendEvent(destination: number, propagate: 0, mask: number, event: Buffer): void
    ChangeWindowAttributes(window: number, values: { readonly eventMask: number }): void
    GetGeometry(window: number, callback: Callback<{ width: number }>): void
    QueryTree(window: number, callback: Callback<{ children: number[] }>): void
    QueryPointer(window: number, callback: Callback<{ rootX: number; rootY: number }>): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    RaiseWindow(window: number): void
  }

  interface Display {
    readonly client: Client
    readonly screen: readonly { readonly root: number }[]
  }

  const x11: { createClient(callback: Callback<Display>): Client }
  export default x11
  export type { Callback, Client, Display }
}
