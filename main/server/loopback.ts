import { once } from 'node:events'
import { createServer, type RequestListener, type Server, type ServerOptions } from 'node:http'
import { isRecord } from '../../shared/records.ts'

const LAST_PORT = 65_535
// Windows says "no access" of ports that the system has reserved.
const PORT_TAKEN: readonly unknown[] = ['EADDRINUSE', 'EACCES']

export interface LoopbackListener {
  readonly port: number
  /** One for each loopback address that this machine has. */
  readonly servers: readonly Server[]
}

/** Listens on the first free port from `firstPort`. Listening is the test, so no other start can win a race for it. */
export async function listenOnLoopback(
  firstPort: number,
  handler: RequestListener,
  options: ServerOptions = {},
): Promise<LoopbackListener> {
  for (let port = firstPort; port <= LAST_PORT; port++) {
    const servers = await tryPort(port, () => createServer(options, handler))
    if (servers) return { port, servers }
  }
  throw new Error(`No free port from ${firstPort} on`)
}

// "localhost" is either address. A program that held the other one would get to serve our pages.
async function tryPort(port: number, create: () => Server): Promise<Server[] | undefined> {
  const servers: Server[] = []
  for (const address of ['127.0.0.1', '::1']) {
    const server = create().listen(port, address)
    try {
      await once(server, 'listening')
      servers.push(server)
    } catch (error) {
      if (isRecord(error) && PORT_TAKEN.includes(error.code)) {
        for (const opened of servers) opened.close()
        return undefined
      }
      // Only IPv6 may be missing.
      if (servers.length === 0) throw error
    }
  }
  return servers
}
