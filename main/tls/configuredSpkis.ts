import { isBuiltinBlockedSpki } from './spki.ts'

const MAX_CONFIGURED_BLOCKED_SPKIS = 256
const SHA256_HEX = /^[0-9a-f]{64}$/i

export interface ConfiguredSpkis {
  /** Upper-case, in the order in which they were first met, and without the built-in ones. */
  readonly spkis: readonly string[]
  readonly invalid: number
  readonly overCap: number
}

/** Unites the layers' values of `tlsBlockedSpkiSha256`, so that no layer can lift another's key. */
export function parseConfiguredSpkis(layers: readonly unknown[]): ConfiguredSpkis {
  const entries = layers
    .filter((layer) => layer !== undefined)
    .flatMap((layer): unknown[] => (Array.isArray(layer) ? layer : [null]))
  const valid = entries.filter(
    (entry): entry is string => typeof entry === 'string' && SHA256_HEX.test(entry),
  )
  const distinct = [...new Set(valid.map((entry) => entry.toUpperCase()))].filter(
    (spki) => !isBuiltinBlockedSpki(spki),
  )
  const spkis = distinct.slice(0, MAX_CONFIGURED_BLOCKED_SPKIS)
  return { spkis, invalid: entries.length - valid.length, overCap: distinct.length - spkis.length }
}

export function readConfiguredSpkisSafely(
  readLayers: () => readonly unknown[],
): ConfiguredSpkis & { readonly error?: unknown } {
  try {
    return parseConfiguredSpkis(readLayers())
  } catch (error) {
    return { spkis: [], invalid: 0, overCap: 0, error }
  }
}

export function sanitiseSpkiList(list: readonly string[] | undefined): readonly string[] {
  return parseConfiguredSpkis([list]).spkis
}

/** Returns the warning for the log, or `undefined` when no entry was dropped. */
export function describeDroppedSpkis({ invalid, overCap }: ConfiguredSpkis): string | undefined {
  const count = invalid + overCap
  if (count === 0) return undefined
  const reasons = [
    invalid > 0 && `${invalid} not a 64-character hex SHA-256`,
    overCap > 0 && `${overCap} over the limit of ${MAX_CONFIGURED_BLOCKED_SPKIS}`,
  ].filter(Boolean)
  const entries = count === 1 ? 'entry' : 'entries'
  return `[tls] Ignored ${count} tlsBlockedSpkiSha256 ${entries} (${reasons.join(', ')})`
}
