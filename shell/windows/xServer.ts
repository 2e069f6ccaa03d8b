/*
 * Shares one X connection and wraps its callbacks in promises. connectToX connects at the first
 * call and gives later callers the same promise. Through the XServer it yields, properties are
 * read and written by name: the name becomes an atom first, then the request goes out.
 */
import type { Callback, Client, Display } from 'x11'
import { commandLine, isHeadless } from '../app/commandLine.ts'
import { sayOnce } from '../limits.ts'

const ANY_TYPE = 0
const MAX_PROPERTY_WORDS = 4096

/** The X server, asked with promises and with atoms by their names. */
export class XServer {
  readonly client: Client
  readonly root: number
  /**
   * Holds promises, so callers that ask for one name at the same time share a request.
   */
  readonly #atoms = new Map<string, Promise<number>>()

  constructor({ client, screen }: Display) {
    this.client = client
    this.root = screen[0]?.root ?? 0
  }

  atom(name: string): Promise<number> {
    // With false the server creates an atom that it doesn't know yet.
    const atom =
      this.#atoms.get(name) ?? ask<number>((done) => this.client.InternAtom(false, name, done))
    this.#atoms.set(name, atom)
    return atom
  }

  /** The root's children: frames, and windows that no window manager has adopted. */
  async readTopWindows(): Promise<readonly number[]> {
    const { children } = await ask<{ children: number[] }>((done) =>
      this.client.QueryTree(this.root, done),
    )
    return children
  }

  /** Displays may have come or gone since we connected. */
  async readScreenWidthPx(): Promise<number> {
    const { width } = await ask<{ width: number }>((done) =>
      this.client.GetGeometry(this.root, done),
    )
    return width
  }

  /**
   * Reads up to 4096 words, which is 16,384 bytes. A property that isn't set gives no bytes, and
   * readWords then an empty list.
   */
  async read(window: number, property: string): Promise<Buffer> {
    const name = await this.atom(property)
    const { data } = await ask<{ data: Buffer }>((done) =>
      this.client.GetProperty(0, window, name, ANY_TYPE, 0, MAX_PROPERTY_WORDS, done),
    )
    return data
  }

  async readWords(window: number, property: string): Promise<number[]> {
    const data = await this.read(window, property)
    return Array.from({ length: data.length / 4 }, (_, index) => data.readUInt32LE(index * 4))
  }

  /**
   * Resolves once the request is issued, without the server's answer.
   */
  async write(window: number, property: string, type: string, words: number[]): Promise<void> {
    const [name, typeAtom] = await Promise.all([this.atom(property), this.atom(type)])
    this.client.ChangeProperty(0, window, name, typeAtom, 32, words)
  }
}

let connection: Promise<XServer | undefined> | undefined

/** Absent when the windows aren't on an X server. */
export function connectToX(): Promise<XServer | undefined> {
  // A failure is kept as undefined as well, so nobody tries to connect again.
  connection ??= connect().catch((error) => {
    sayOnce(`The X server can't be reached: ${error.message}`)
    return undefined
  })
  return connection
}

export function ask<Value>(request: (done: Callback<Value>) => void): Promise<Value> {
  return new Promise((resolve, reject) => {
    request((error, value) => (error ? reject(error) : resolve(value)))
  })
}

async function connect(): Promise<XServer | undefined> {
  const isWayland = commandLine.getSwitchValue('ozone-platform') === 'wayland'
  if (process.platform !== 'linux' || !process.env.DISPLAY || isWayland || isHeadless()) return
  const { default: x11 } = await import('x11')
  // A promise settles once, so an error before the connection rejects it and a later one changes
  // nothing. The listener also keeps Node from throwing those later errors.
  const display = await ask<Display>((done) => {
    // Once connected, errors are about windows that have closed under a request.
    x11.createClient(done).on('error', (error) => done(error, undefined as never))
  })
  return new XServer(display)
}
