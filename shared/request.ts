import { withDeadline } from './deadline.ts'

export interface RequestOptions extends RequestInit {
  /** Sends the request in place of the global `fetch`. The main process hands in Electron's `net`. */
  readonly client?: { fetch(url: string, init: RequestInit): Promise<Response> }
  /** How long the whole response may take, its body included. */
  readonly timeoutMs?: number
}

// Polling waits for each response, so a request without a time limit could end it for good.
const DEFAULT_TIMEOUT_MS = 20_000

/**
 * Sends a request and returns what `read` makes of the response. `read` is given every response,
 * whatever its status. Rejects with a `DeadlineError` when the service is too slow.
 */
export function request<Result>(
  url: string | URL,
  { client, timeoutMs = DEFAULT_TIMEOUT_MS, signal, ...init }: RequestOptions,
  read: (response: Response) => Result | Promise<Result>,
): Promise<Result> {
  return withDeadline(timeoutMs, async (deadline) => {
    const sent = { ...init, signal: signal ? AbortSignal.any([signal, deadline]) : deadline }
    // Electron's `net` takes an address as text only.
    return read(await (client ? client.fetch(String(url), sent) : fetch(url, sent)))
  })
}

/** The parsed body, whatever the status. */
export function fetchJson(url: string | URL, options: RequestOptions = {}): Promise<unknown> {
  return request(url, options, (response) => response.json())
}
