/*
 * Registers handlers for what pages send to the main process, and lets through only messages from
 * frames at a local address. A refused request fails at the page that made it, while a refused
 * one-way message is dropped without a word. Both kinds of registration return a remover.
 */
import {
  BrowserWindow,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  ipcMain,
  type WebContents,
} from 'electron'
import { invariant } from '../../shared/invariant.ts'
import { AuthWindowChannel } from '../../shared/ipc/authWindow.ts'
import type {
  IPCPosts,
  IPCRequests,
  PostArguments,
  RequestAnswer,
  RequestArguments,
} from '../../shared/ipc/contract.ts'
import type { Remover } from '../../shared/remover.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'

/** The page that sent a message. */
export interface Caller {
  readonly sender: WebContents
}

/** Answers a channel for the application's own pages; any other page is refused. */
export function handleRequest<Channel extends keyof IPCRequests>(
  channel: Channel,
  handler: (
    caller: Caller,
    ...args: RequestArguments<Channel>
  ) => RequestAnswer<Channel> | Promise<RequestAnswer<Channel>>,
): Remover {
  // Electron allows one handler for each channel and throws on a second, so the remover must run
  // before a channel is registered again.
  ipcMain.handle(channel, (event, ...args) => {
    if (!isFromLocalPage(event)) throw new Error(`"${channel}" answers only Ravelton's own pages`)
    return handler(event, ...(args as RequestArguments<Channel>))
  })
  return () => ipcMain.removeHandler(channel)
}

/** Takes one-way messages from the application's own pages, and the close button's from sign-in pages. */
export function handlePost<Channel extends keyof IPCPosts>(
  channel: Channel,
  handler: (caller: Caller, ...args: PostArguments<Channel>) => void,
): Remover {
  // Kept in a constant because `removeListener` needs the same function that `on` got.
  const listener = (event: IpcMainEvent, ...args: unknown[]) => {
    if (channel === AuthWindowChannel.CLOSE || isFromLocalPage(event)) {
      handler(event, ...(args as PostArguments<Channel>))
    }
  }
  ipcMain.on(channel, listener)
  return () => void ipcMain.removeListener(channel, listener)
}

export function requireCallerWindow(
  caller: Caller,
  message = 'Failed to get window from event sender',
): BrowserWindow {
  // Gives null for contents that belong to no window, which the invariant turns into an error with
  // the caller's message.
  const callerWindow = BrowserWindow.fromWebContents(caller.sender)
  invariant(callerWindow, message)
  return callerWindow
}

/**
 * Judges the frame that sent the message, not the page around it, so a foreign frame within a
 * local page is refused. The frame is null once it has navigated away or been destroyed.
 */
function isFromLocalPage({ senderFrame }: IpcMainEvent | IpcMainInvokeEvent): boolean {
  return senderFrame !== null && isLocalAddress(senderFrame.origin)
}
