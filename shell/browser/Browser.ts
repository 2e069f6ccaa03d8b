/*
 * Keeps track of Chromium's targets over the debugging protocol. Chromium attaches to new targets
 * by itself; each is stored under its id with its first session and announced as `target`, and it
 * is forgotten when that session detaches. Searches look through the stored targets first and then
 * wait for the same event.
 */
import { EventEmitter } from 'node:events'
import type { Connection, Protocol, ProtocolSession } from './protocol.ts'

export interface Target {
  readonly session: ProtocolSession
  info: Protocol.Target.TargetInfo
}

/** The running Chromium and its targets: pages and workers. */
export class Browser extends EventEmitter<{ target: [Target] }> {
  readonly root: ProtocolSession
  readonly #connection: Connection
  readonly #targets = new Map<string, Target>()

  constructor(connection: Connection) {
    super()
    // Each pending search adds a listener, and Node would warn of a leak above ten.
    this.setMaxListeners(0)
    this.#connection = connection
    this.root = connection.browser

    this.root.on('Target.attachedToTarget', ({ sessionId, targetInfo: info }) => {
      // `attach` raises this event too, for a target already known; the first session stays the
      // stored one.
      if (this.#targets.has(info.targetId)) return
      const target = { info, session: connection.session(sessionId) }
      this.#targets.set(info.targetId, target)
      target.session.once('detached', () => this.#targets.delete(info.targetId))
      // Listeners run synchronously, so the commands they post go out ahead of the one that
      // resumes the target.
      this.emit('target', target)
      // Every target starts paused, so that listeners can prepare it.
      target.session.post('Runtime.runIfWaitingForDebugger')
    })
    this.root.on('Target.targetInfoChanged', ({ targetInfo: info }) => {
      const target = this.#targets.get(info.targetId)
      if (!target) return
      target.info = info
      // The same event as for a new target, so listeners may see a session repeatedly and must not
      // set it up twice.
      this.emit('target', target)
    })
    this.root.post('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    })
    this.root.post('Target.setDiscoverTargets', { discover: true })
  }

  /** The first target, present or to come, that passes the test. */
  findTarget(test: (info: Protocol.Target.TargetInfo) => boolean): Promise<Target> {
    return new Promise((resolve) => {
      const present = this.#targets.values().find(({ info }) => test(info))
      if (present) return resolve(present)
      const check = (target: Target) => {
        // A target that fails now may pass later, once its info changes, for instance after its
        // URL does. Without a match the promise stays pending.
        if (!test(target.info)) return
        this.off('target', check)
        resolve(target)
      }
      this.on('target', check)
    })
  }

  session(sessionId: string): ProtocolSession {
    return this.#connection.session(sessionId)
  }

  /** A further session with a target; what it changes there ends with it. */
  async attach(targetId: string): Promise<{ session: ProtocolSession; detach(): void }> {
    const { sessionId } = await this.root.send('Target.attachToTarget', { targetId, flatten: true })
    return {
      session: this.session(sessionId),
      detach: () => this.root.post('Target.detachFromTarget', { sessionId }),
    }
  }

  /** Runs `use` with a page that has no window. */
  async withHiddenPage<Result>(
    options: { url: string; browserContextId?: string },
    use: (page: ProtocolSession) => Promise<Result>,
  ): Promise<Result> {
    // The options are spread first, so they can't override the two flags.
    const { targetId } = await this.root.send('Target.createTarget', {
      ...options,
      hidden: true,
      background: true,
    })
    // The result is awaited inside the block, so the page stays open until `use` has settled, and
    // it is closed even when attaching or `use` fails.
    try {
      return await use((await this.attach(targetId)).session)
    } finally {
      this.root.post('Target.closeTarget', { targetId })
    }
  }
}
