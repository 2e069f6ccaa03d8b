import { isRecord, parseJson } from '../../../shared/records.ts'
import type { OpenPlayerSource } from '../sources/openPlayerSource.ts'

/**
 * Reads the Play page's stream reference: an address, or the Base64 of an address or of a JSON
 * source. Returns `undefined` for anything else.
 */
export function readPlaySource(
  reference: string,
  query: URLSearchParams,
  clearKeys: Readonly<Record<string, string>> = {},
): OpenPlayerSource | undefined {
  const fromAddress = (src: string) => ({ src, drmConfig: { clearKeys } })
  // An address's own query arrives in the page's query, mixed with the page's parameters.
  if (isAddress(reference)) return fromAddress(query.size > 0 ? `${reference}?${query}` : reference)

  const text = decodeBase64(reference)
  if (text === undefined) return undefined
  return isAddress(text) ? fromAddress(text) : readJsonSource(parseJson(text))
}

/** Returns `undefined` for a parameter that is absent or no number. */
export function readNumberParameter(query: URLSearchParams, name: string): number | undefined {
  const value = Number.parseFloat(query.get(name) ?? '')
  return Number.isFinite(value) ? value : undefined
}

function isAddress(text: string): boolean {
  return text.startsWith('http')
}

function decodeBase64(text: string): string | undefined {
  try {
    const bytes = atob(text.replaceAll('-', '+').replaceAll('_', '/'))
    return new TextDecoder().decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)))
  } catch {
    return undefined
  }
}

/** Any link can bring such a source, so only these four fields are taken from it. */
function readJsonSource(json: unknown): OpenPlayerSource | undefined {
  if (!isRecord(json) || typeof json.src !== 'string') return undefined
  const { src, mimeType, startTime, drmConfig } = json
  return {
    src,
    mimeType: typeof mimeType === 'string' ? mimeType : undefined,
    startTime: typeof startTime === 'number' ? startTime : undefined,
    drmConfig: isRecord(drmConfig) ? drmConfig : undefined,
  }
}
