/*
 * Sends one request through `node:https` with the caller's agent and resolves to a web `Response`
 * once the headers are in, while the body still streams.
 */
import type { IncomingMessage } from 'node:http'
import { type Agent, request } from 'node:https'
import { Readable } from 'node:stream'

interface Options {
  readonly method: string
  readonly headers: Headers
  readonly body: ArrayBuffer | undefined
  readonly signal: AbortSignal
}

/**
 * The `Response` constructor throws when one of these statuses comes with a body, even an empty
 * stream.
 */
const STATUSES_WITHOUT_BODY = [204, 205, 304]

/** One https request, uncompressed and without following redirects. Node's `fetch` takes no agent. */
export async function fetchThroughAgent(
  agent: Agent,
  url: string,
  { method, headers, body, signal }: Options,
): Promise<Response> {
  // `Headers` gives lower-case names, so the spread works as an override: the caller's accept wins
  // over the default, and 'identity' wins over the caller's accept-encoding.
  const sent = { accept: '*/*', ...Object.fromEntries(headers), 'accept-encoding': 'identity' }
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    request(url, { agent, method, headers: sent, signal }, resolve)
      .on('error', (cause) =>
        reject(signal.aborted ? signal.reason : new TypeError('fetch failed', { cause })),
      )
      .end(body && Buffer.from(body))
  })

  const hasBody = !STATUSES_WITHOUT_BODY.includes(answer.statusCode ?? 0)
  // Nobody will read this answer, and undrained it would hold its socket.
  if (!hasBody) answer.resume()
  const response = new Response(hasBody ? (Readable.toWeb(answer) as ReadableStream) : null, {
    status: answer.statusCode,
    statusText: answer.statusMessage,
    headers: Object.entries(answer.headersDistinct).flatMap(([name, values = []]) =>
      values.map((value): [string, string] => [name, value]),
    ),
  })
  // A constructed `Response` has an empty, read-only `url`; an own property covers the getter.
  return Object.defineProperty(response, 'url', { value: url })
}
