/*
 * Lets the main process ask a page and wait for the answer, which comes back as a separate request
 * from that page. `invokeRendererIpc` keeps a promise under a new id and sends the id along; the
 * page returns it with its result or failure, and `settle` finds the promise by it. The loss of
 * the page and the timeout reject the same promise.
 */
import type { BrowserWindow, WebContents } from 'electron'
import { errorMessage } from '../../shared/errors.ts'
import {
  RendererIpcChannel,
  type RendererIpcMethod,
  type RendererIpcMethods,
  rendererIpcSendChannel,
} from '../../shared/ipc/rendererIpc.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { onPageGone } from './pageLife.ts'
import { type Caller, handleRequest } from './requests.ts'

const ANSWER_TIMEOUT_MS = 10_000

interface PendingRequest {
  readonly page: WebContents
  readonly answer: PromiseWithResolvers<unknown>
}

/** The page was gone, or took too long; unlike a failure that the page itself answered. */
export class NoAnswerError extends Error {
  override readonly name = 'NoAnswerError'
}

/**
 * Ids are shared by all pages, so an id alone doesn't prove who answers; `settle` compares the
 * page as well.
 */
const pendingRequests = new Map<number, PendingRequest>()
let lastRequestId = 0

/** Asks a window's page. Fails with the page's own text, when the page is gone, or after 10 s. */
export async function invokeRendererIpc<Method extends RendererIpcMethod>(
  target: BrowserWindow,
  method: Method,
  ...args: Parameters<RendererIpcMethods[Method]>
): Promise<ReturnType<RendererIpcMethods[Method]>> {
  const page = target.webContents
  if (!isLocalAddress(page.getURL())) {
    throw new NoAnswerError(`The window has no page that could answer "${method}"`)
  }
  const requestId = ++lastRequestId
  const answer = Promise.withResolvers<unknown>()
  // May be called after an answer has come: a promise settles once, and later calls change
  // nothing.
  const fail = (reason: string) => answer.reject(new NoAnswerError(`The page ${reason}`))

  const stopWatching = onPageGone(page, () => fail(`was gone before it answered "${method}"`))
  const timer = setTimeout(() => fail(`didn't answer "${method}" in time`), ANSWER_TIMEOUT_MS)
  pendingRequests.set(requestId, { page, answer })
  // Sending is inside the `try`, so that the entry, the timer and the listener also go if `send`
  // throws, as it does for arguments that can't be cloned.
  try {
    page.send(rendererIpcSendChannel(method), requestId, ...args)
    // The `await` is needed: without it, `finally` would drop the entry before the page could
    // answer.
    return (await answer.promise) as ReturnType<RendererIpcMethods[Method]>
  } finally {
    pendingRequests.delete(requestId)
    clearTimeout(timer)
    stopWatching()
  }
}

export function registerRendererIpcIPCHandlers(): Remover {
  return joinRemovers(
    handleRequest(RendererIpcChannel.RESOLVE, (caller, requestId, result) =>
      settle(caller, requestId, ({ resolve }) => resolve(result)),
    ),
    handleRequest(RendererIpcChannel.REJECT, (caller, requestId, failure) =>
      settle(caller, requestId, ({ reject }) => reject(new Error(errorMessage(failure)))),
    ),
  )
}

function settle(
  { sender }: Caller,
  requestId: number,
  give: (answer: PendingRequest['answer']) => void,
): boolean {
  const request = pendingRequests.get(requestId)
  // True for an unknown id as well as for another page's id. The entry stays, so the right page
  // can still answer.
  if (request?.page !== sender) {
    console.warn(`No signal for resolved IPC call: ${requestId}`)
    return false
  }
  // Removed here and not only in `finally`, which runs later: a second answer that comes at once
  // must find nothing.
  pendingRequests.delete(requestId)
  give(request.answer)
  return true
}
