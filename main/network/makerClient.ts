import { net } from 'electron'
import { getIdentityHeaders } from './identity.ts'

/** Sends requests to the maker's services, in the application's name and without cookies. */
export const makerClient = {
  fetch: (url: string, { headers, ...init }: RequestInit): Promise<Response> =>
    net.fetch(url, {
      ...init,
      headers: { ...getIdentityHeaders(), ...Object.fromEntries(new Headers(headers)) },
      credentials: 'omit',
    }),
}
