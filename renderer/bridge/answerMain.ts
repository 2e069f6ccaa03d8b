/*
 * Subscribes a page function to one method's request channel and sends its outcome back over the
 * resolve or the reject channel. The request's id leads each message, so overlapping requests may
 * finish in any order.
 */
import { errorMessage } from '../../shared/errors.ts'
import {
  RendererIpcChannel,
  type RendererIpcMethod,
  type RendererIpcMethods,
  rendererIpcSendChannel,
} from '../../shared/ipc/rendererIpc.ts'
import type { Remover } from '../../shared/remover.ts'
import { fire, subscribe } from './operations.ts'

const resolve = fire(RendererIpcChannel.RESOLVE)
const reject = fire(RendererIpcChannel.REJECT)

type Answer<Method extends RendererIpcMethod> = ReturnType<RendererIpcMethods[Method]>

/** Lets a page function answer the main process's requests for one method. */
export function answerMain<Method extends RendererIpcMethod>(
  method: Method,
  answer: (
    ...args: Parameters<RendererIpcMethods[Method]>
  ) => Answer<Method> | Promise<Answer<Method>>,
): Remover {
  type Arguments = Parameters<RendererIpcMethods[Method]>

  async function reply(requestId: number, args: Arguments): Promise<void> {
    try {
      // The call and its await are both inside the `try`, so a synchronous throw and a rejected
      // promise end in the same reject message.
      resolve(requestId, await answer(...args))
    } catch (error) {
      reject(requestId, new Error(errorMessage(error)))
    }
  }

  return subscribe(
    rendererIpcSendChannel(method),
    (requestId: number, ...args: Arguments) => void reply(requestId, args),
  )
}
