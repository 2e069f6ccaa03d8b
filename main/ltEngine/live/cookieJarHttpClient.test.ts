/*
 * Runs the client against a stubbed `fetch`, and checks the cookies it sends and the way an
 * unanswered request ends.
 */
import { AbortError, type HttpRequest, TimeoutError } from '@microsoft/signalr'
import { afterEach, expect, test, vi } from 'vitest'
import { CookieJarHttpClient } from './cookieJarHttpClient.ts'

const negotiation = { method: 'POST', url: 'https://hub.example/signalrcore/negotiate' }

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test("sends back the latest value of every cookie, also a refusal's", async () => {
  // `=nameless` has no name and `bare` no value, so both are skipped, and `c=3` is a mere
  // attribute. The later `a=2` replaces `a=1` but keeps its place in front.
  const cookies = ['a=1; Path=/', ' b = x=y ; Secure', '=nameless', 'bare; c=3', 'a=2']
  const headers = cookies.map((cookie): [string, string] => ['Set-Cookie', cookie])
  const request = vi.fn<typeof fetch>(async () => new Response('{}'))
  request.mockResolvedValueOnce(new Response('Busy', { status: 503, headers }))
  vi.stubGlobal('fetch', request)

  const client = new CookieJarHttpClient()
  await expect(client.send(negotiation)).rejects.toMatchObject({ statusCode: 503 })
  await client.send(negotiation)
  const sent = request.mock.calls.map(([, init]) => new Headers(init?.headers).get('Cookie'))
  expect(sent).toEqual([null, 'a=2; b=x=y'])
})

test.each<[when: string, error: unknown, end: (request: HttpRequest) => unknown]>([
  ['its time is up', TimeoutError, () => vi.advanceTimersByTime(5000)],
  ['the hub client calls it off', AbortError, ({ abortSignal }) => abortSignal?.onabort?.()],
])('a request without an answer fails when %s', async (_when, error, end) => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'fetch',
    (_url: string, { signal }: RequestInit) =>
      new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
  )
  const request = { ...negotiation, timeout: 5000, abortSignal: { aborted: false, onabort: null } }
  const answer = new CookieJarHttpClient().send(request)
  // `send` runs up to its `fetch` without a pause, so the timer and the `onabort` handler are
  // already set here.
  end(request)

  await expect(answer).rejects.toBeInstanceOf(error)
  // Whichever way the request ends, its timer and handler must be gone.
  expect([request.abortSignal.onabort, vi.getTimerCount()]).toEqual([null, 0])
})
