// Loaded into the application's Node processes through NODE_OPTIONS: prints each host that they look up.

import { subscribe } from 'node:diagnostics_channel'
import type { Socket } from 'node:net'

subscribe('net.client.socket', (message) => {
  const { socket } = message as { socket: Socket }
  socket.once('lookup', (_error, _address, _family, host) => console.log(`[looked up] ${host}`))
})
