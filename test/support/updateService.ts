import { onTestFinished, vi } from 'vitest'

/** Answers every request of the page as the maker's update check would: 204 without an offer. */
export function offerUpdate(offer?: { name?: string; notes?: string } | Promise<never>) {
  const fetch = vi.fn(async (_address: URL, _options?: RequestInit) =>
    offer !== undefined ? Response.json(await offer) : new Response(null, { status: 204 }),
  )
  vi.stubGlobal('fetch', fetch)
  onTestFinished(() => void vi.unstubAllGlobals())
  return fetch
}
