// The local interface as another program meets it: over plain HTTP.

import type { App } from './app.ts'

export type LocalAPI = ReturnType<typeof connectAPI>

export function connectAPI(app: App) {
  const { origin } = new URL(app.mainPage.url())

  /** A GET, or a POST when there is a body. */
  async function request(path: string, body?: unknown, headers: Record<string, string> = {}) {
    const response = await fetch(origin + path, {
      headers: { 'content-type': 'application/json', ...headers },
      ...(body !== undefined && { method: 'POST', body: JSON.stringify(body) }),
    })
    return { status: response.status, body: await response.json() }
  }

  /** The data of a GraphQL answer; fails on any error. */
  async function query(text: string) {
    const { body } = await request('/api/graphql', { query: text })
    if (body.errors) throw new Error(JSON.stringify(body.errors))
    return body.data
  }

  return { origin, request, query, read: async (path: string) => (await request(path)).body }
}
