import { networkInterfaces } from 'node:os'
import { ClientRequest, type RequestOptions } from './ClientRequest.ts'
import { session } from './Session.ts'

export const net = {
  fetch: (input: string | Request, init?: RequestInit) => session.defaultSession.fetch(input, init),
  request: (options: RequestOptions | string) =>
    new ClientRequest(typeof options === 'string' ? { url: options } : options),
  isOnline: () =>
    Object.values(networkInterfaces()).some((list) => list?.some(({ internal }) => !internal)),
}

export const protocol: Pick<Electron.Protocol, 'registerSchemesAsPrivileged'> = {
  /** The web's own schemes have their privileges in Chromium, and pages load no others. */
  registerSchemesAsPrivileged() {},
}
