/** The parsed body, whatever the status. */
export async function fetchJson(url: string | URL, init?: RequestInit): Promise<unknown> {
  const response = await fetch(url, init)
  return response.json()
}

/** The parsed body of a successful answer. */
export async function fetchJsonOrThrow(url: string | URL, init?: RequestInit): Promise<unknown> {
  const response = await fetch(url, init)
  if (!response.ok) throw new Error(`Failed to fetch ${url}`)
  return response.json()
}
