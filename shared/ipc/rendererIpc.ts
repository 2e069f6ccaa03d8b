import type { PlayerCommandMessage } from './playerCommand.ts'

/** The two requests by which a page answers the main process. */
export enum RendererIpcChannel {
  RESOLVE = 'f1rv:ipc:resolve',
  REJECT = 'f1rv:ipc:reject',
}

export interface RendererIpcRequests {
  [RendererIpcChannel.RESOLVE]: (requestId: number, result: unknown) => boolean
  [RendererIpcChannel.REJECT]: (requestId: number, failure: unknown) => boolean
}

export enum RendererIpcMethod {
  PLAYER_COMMAND = 'player-command',
  PLAYER_GET_LIVE_LATENCY = 'player:get-live-latency',
}

/** What the main process can ask a page, and what it is answered. */
export interface RendererIpcMethods {
  [RendererIpcMethod.PLAYER_COMMAND]: (message: PlayerCommandMessage) => unknown
  [RendererIpcMethod.PLAYER_GET_LIVE_LATENCY]: () => number | undefined
}

export function rendererIpcSendChannel(method: RendererIpcMethod): string {
  return `f1rv:ipc:send:${method}`
}
