/*
 * Sends the hub client's HTTP requests with `fetch` and remembers the cookies of their answers.
 * `send` adds the stored cookies to a request, stores those of the response before judging its
 * status, and turns a refusal into an `HttpError`. The WebSocket transport later gets the same
 * cookies through `getCookieString`.
 */
import {
  AbortError,
  HttpClient,
  HttpError,
  type HttpRequest,
  HttpResponse,
  TimeoutError,
} from '@microsoft/signalr'

/**
 * Keeps the cookies of a hub's negotiation for the socket that follows it: the hub's load balancer
 * needs them to lead both to the same server. One client serves one hub, so it ignores attributes.
 */
export class CookieJarHttpClient extends HttpClient {
  readonly #cookies = new Map<string, string>()

  override async send(request: HttpRequest): Promise<HttpResponse> {
    const { method, url, abortSignal, timeout } = request
    if (abortSignal?.aborted) throw new AbortError()
    if (!method) throw new Error('No method defined.')
    if (!url) throw new Error('No url defined.')

    const abort = new AbortController()
    if (abortSignal) abortSignal.onabort = () => abort.abort(new AbortError())
    // A missing or zero `timeout` means no limit.
    const timer = timeout ? setTimeout(() => abort.abort(new TimeoutError()), timeout) : undefined
    try {
      const response = await fetch(url, {
        method,
        headers: this.#headersFor(request),
        body: request.content || undefined,
        cache: 'no-store',
        credentials: request.withCredentials ? 'include' : 'same-origin',
        signal: abort.signal,
      })
      this.#storeCookies(response)
      // The await keeps the timer and the abort handler in force until the body is read; without
      // it `finally` would remove them too early.
      return await readResponse(response, request)
    } finally {
      clearTimeout(timer)
      if (abortSignal) abortSignal.onabort = null
    }
  }

  override getCookieString(): string {
    return [...this.#cookies].map(([name, value]) => `${name}=${value}`).join('; ')
  }

  #headersFor({ headers: own, content }: HttpRequest): Headers {
    const headers = new Headers({ 'X-Requested-With': 'XMLHttpRequest', ...own })
    // A `Cookie` header given by the caller wins over the jar.
    if (this.#cookies.size > 0 && !headers.has('Cookie')) {
      headers.set('Cookie', this.getCookieString())
    }
    if (content) {
      const isText = typeof content === 'string'
      headers.set('Content-Type', isText ? 'text/plain;charset=UTF-8' : 'application/octet-stream')
    }
    return headers
  }

  #storeCookies(response: Response): void {
    for (const cookie of response.headers.getSetCookie()) {
      // The value may hold further equals signs: ` b = x=y ; Secure` gives `b` and `x=y`.
      const [, name = '', value = ''] = /^([^=;]*)=([^;]*)/.exec(cookie) ?? []
      if (name.trim()) this.#cookies.set(name.trim(), value.trim())
    }
  }
}

async function readResponse(response: Response, { responseType }: HttpRequest) {
  const { status, statusText } = response
  if (!response.ok) {
    // An empty or unreadable body leaves the status text as the message.
    throw new HttpError((await response.text().catch(() => '')) || statusText, status)
  }
  const content = await (responseType === 'arraybuffer' ? response.arrayBuffer() : response.text())
  return new HttpResponse(status, statusText, content)
}
