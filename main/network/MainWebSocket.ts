import { net } from 'electron'
import { WebSocket } from 'ws'

type Protocols = string | string[]
/** What both clients have: the runtime's `on` and `ping` aren't among it. */
type StandardWebSocket = Pick<
  WebSocket,
  | `on${'open' | 'message' | 'error' | 'close'}`
  | `${'add' | 'remove'}EventListener`
  | 'binaryType'
  | 'bufferedAmount'
  | 'close'
  | 'protocol'
  | 'readyState'
  | 'send'
  | 'url'
>
type Options = Pick<Electron.WebSocketOptions, 'headers' | 'origin'>
type ShellWebSocket = new (url: string, options?: Electron.WebSocketOptions) => StandardWebSocket

// Electron has one. The shell on Chromium hasn't.
const NetWebSocket = 'WebSocket' in net ? (net.WebSocket as ShellWebSocket) : undefined

/** Whether connections run on the shell's network stack, and so pass its session's certificate check. */
export const usingNetWebSocket = NetWebSocket !== undefined

/** The WebSocket client of the main process. */
export const MainWebSocket: new (
  url: string,
  protocols?: Protocols,
  options?: Options,
) => StandardWebSocket = NetWebSocket ? withSeparateProtocols(NetWebSocket) : WebSocket

console.info(
  `[net] main-process WebSocket: ${usingNetWebSocket ? "the shell's" : "the runtime's"} client`,
)

function withSeparateProtocols(Client: ShellWebSocket) {
  return class extends Client {
    constructor(url: string, protocols?: Protocols, options?: Options) {
      if (protocols || options) super(url, { ...options, ...(protocols && { protocols }) })
      else super(url)
    }
  }
}
