import type { Config } from '../config/config.ts'
import { type RequestOptions, request as send } from '../request.ts'
import { services } from '../services.ts'
import type { TMEManifest } from './playbackModel.ts'
import { buildUrl, type ContentRequestOptions, resolveOverrides } from './requestOverrides.ts'
import type { F1TVAuthTokens } from './tokens.ts'

export const BASE_URL = services.streaming

type Awaitable<Value> = Value | Promise<Value>

/** What the client needs of the process that it runs in. */
export interface ContentClientHost {
  getConfig(): Awaitable<Config>
  getTokens(): Promise<F1TVAuthTokens>
  fetch(url: string, init: RequestInit): Promise<Response>
  readonly manifestCache: {
    getCache(
      contentId: string,
      streamType: string,
      videoType?: string,
    ): Awaitable<TMEManifest | undefined>
    setCache(
      contentId: string,
      streamType: string,
      manifest: TMEManifest,
      videoType?: string,
    ): Awaitable<void>
  }
}

export interface ContentRequest extends ContentRequestOptions {
  /** The path with its ":name" places; also the key of the request's overrides. */
  readonly template: string
  readonly method?: string
  readonly body?: string
  readonly opts?: ContentRequestOptions
}

export interface ContentReply {
  /** Its body has been read into `text`. */
  readonly response: Response
  readonly text: string
}

/** The service refused. Status 451 means that it took the connection for a VPN or proxy. */
export class F1TVApiError extends Error {
  override readonly name = 'F1TVApiError'
  readonly response: Response

  constructor(what: string, { response, text }: ContentReply) {
    super(`${what}: ${response.statusText} (${response.status}): ${text}`)
    this.response = response
  }
}

/** Sends a request as the configuration and the caller have changed it, whatever status comes back. */
export async function sendContentRequest(
  host: ContentClientHost,
  request: ContentRequest,
): Promise<ContentReply> {
  const overrides = resolveOverrides(await host.getConfig(), request.template, request.opts)
  const url = buildUrl(
    BASE_URL,
    overrides.overridePath,
    { ...request.params, ...overrides.params },
    { ...request.query, ...overrides.query },
  )
  // An override replaces a header however it spells the name.
  const headers = new Headers(request.headers)
  for (const [name, value] of Object.entries(overrides.headers)) headers.set(name, value)

  const { method, body } = request
  const options: RequestOptions = { client: host, method, headers, body, credentials: 'omit' }
  return send(url, options, async (response) => ({ response, text: await response.text() }))
}

/** The answer to a request, or an `F1TVApiError` whose message begins with `failure`. */
export async function fetchContentAnswer<Answer>(
  host: ContentClientHost,
  request: ContentRequest,
  failure: string,
): Promise<Answer> {
  const reply = await sendContentRequest(host, request)
  if (reply.response.status !== 200) throw new F1TVApiError(failure, reply)
  return JSON.parse(reply.text)
}
