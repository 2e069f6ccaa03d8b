import { withDeadline } from '../../../shared/deadline.ts'

// Polling waits for each answer, so a request without a deadline could end it for good.
const REQUEST_TIMEOUT_MS = 20_000

/** The parsed body, whatever the status. */
export function fetchJson(url: string | URL, init?: RequestInit): Promise<unknown> {
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const response = await fetch(url, { signal, ...init })
    return response.json()
  })
}

/** The parsed body of a successful answer. */
export function fetchJsonOrThrow(url: string | URL, init?: RequestInit): Promise<unknown> {
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const response = await fetch(url, { signal, ...init })
    if (!response.ok) throw new Error(`Failed to fetch ${url}`)
    return response.json()
  })
}
