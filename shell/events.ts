import type { EventEmitter } from 'node:events'

/** Emits an event in Electron's form, an event object first, and tells whether a listener prevented it. */
export function emitEvent(
  emitter: EventEmitter,
  name: string,
  details: object = {},
  ...args: unknown[]
): boolean {
  const event = {
    ...details,
    defaultPrevented: false,
    preventDefault() {
      event.defaultPrevented = true
    },
  }
  emitter.emit(name, event, ...args)
  return event.defaultPrevented
}
