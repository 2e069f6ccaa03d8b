import { type IpcRendererEvent, ipcRenderer } from 'electron'
import { errorMessage } from '../../shared/errors.ts'
import type {
  EventArguments,
  IPCEvents,
  IPCPosts,
  IPCRequests,
  PostArguments,
  RequestAnswer,
  RequestArguments,
} from '../../shared/ipc/contract.ts'
import type { Remover } from '../../shared/remover.ts'

// Electron puts the channel and the error's name before the text, and pages show that text to people.
const TRANSPORT_PREFIX = /^Error invoking remote method '[^']*': (?:\w*Error: )?/

/** A request with one reply. */
export function ask<Channel extends keyof IPCRequests>(channel: Channel) {
  return async (...args: RequestArguments<Channel>): Promise<RequestAnswer<Channel>> => {
    try {
      return await ipcRenderer.invoke(channel, ...args)
    } catch (error) {
      throw new Error(errorMessage(error).replace(TRANSPORT_PREFIX, ''))
    }
  }
}

/** A request whose reply the caller doesn't get, and whose failure only the console does. */
export function fire<Channel extends keyof IPCRequests>(channel: Channel) {
  const request = ask(channel)
  return (...args: RequestArguments<Channel>): void => {
    request(...args).catch((error) => console.debug(`[bridge] "${channel}" failed:`, error))
  }
}

/** A one-way message. */
export function post<Channel extends keyof IPCPosts>(channel: Channel) {
  return (...args: PostArguments<Channel>): void => ipcRenderer.send(channel, ...args)
}

/** A subscription to one event. */
export function listen<Channel extends keyof IPCEvents>(channel: Channel) {
  return (listener: (...args: EventArguments<Channel>) => void): Remover =>
    subscribe(channel, listener)
}

/** A subscription to the event that the caller names, among the events of one service. */
export function listenToAny<Events>() {
  return <Channel extends keyof Events & string>(
    channel: Channel,
    listener: Events[Channel],
  ): Remover => subscribe(channel, listener as (...args: unknown[]) => void)
}

/** The listener gets the event's own arguments and nothing of the transport. */
export function subscribe<Args extends unknown[]>(
  channel: string,
  listener: (...args: Args) => void,
): Remover {
  const wrapper = (_event: IpcRendererEvent, ...args: unknown[]) => void listener(...(args as Args))
  ipcRenderer.on(channel, wrapper)
  return () => void ipcRenderer.removeListener(channel, wrapper)
}
