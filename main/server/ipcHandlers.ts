/*
 * Answers a page's request for the GraphQL address; `getAPIBaseURL` throws while the main window's
 * address isn't set.
 */
import { ApiChannel } from '../../shared/ipc/api.ts'
import type { Remover } from '../../shared/remover.ts'
import { handleRequest } from '../ipc/requests.ts'
import { getAPIBaseURL } from './localServer.ts'

export function registerAPIIPCHandlers(): Remover {
  return handleRequest(ApiChannel.GET_BASE_URL, () => getAPIBaseURL())
}
