import { EventEmitter } from 'node:events'
import type { Browser, Target } from '../browser/Browser.ts'
import { chromium } from '../browser/chromium.ts'
import type { Command } from '../browser/protocol.ts'
import { emitEvent } from '../events.ts'

type Offered = Pick<Electron.Debugger, 'attach' | 'detach' | 'isAttached' | 'sendCommand'>

/** A protocol session of the application's own, so that what it emulates ends when it detaches. */
export class Debugger extends EventEmitter implements Offered {
  readonly #target: Promise<Target>
  readonly #whenZoomed: () => Promise<unknown>
  #attachment?: ReturnType<Browser['attach']>

  constructor(target: Promise<Target>, whenZoomed: () => Promise<unknown>) {
    super()
    this.#whenZoomed = whenZoomed
    this.#target = target
  }

  attach(): void {
    if (this.#attachment) throw new Error('Debugger is already attached to the target')
    this.#attachment = Promise.all([chromium, this.#target]).then(([{ browser }, { info }]) =>
      browser.attach(info.targetId),
    )
    this.#attachment.then(
      ({ session }) => session.on('event', (...args) => emitEvent(this, 'message', {}, ...args)),
      // The first command reports it.
      () => {},
    )
  }

  isAttached(): boolean {
    return this.#attachment !== undefined
  }

  detach(): void {
    if (!this.#attachment) return
    this.#attachment.then(({ detach }) => detach()).catch(() => {})
    this.#attachment = undefined
    emitEvent(this, 'detach', {}, 'target closed')
  }

  async sendCommand(method: string, params?: object): Promise<unknown> {
    if (!this.#attachment) throw new Error('No target available')
    // A zoom takes a moment here, and a command that follows it expects the new coordinates.
    const [{ session }] = await Promise.all([this.#attachment, this.#whenZoomed()])
    return session.send(method as Command, params)
  }
}
