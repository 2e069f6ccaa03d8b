import { isRecord } from '../records.ts'
import { redactLogText } from './redactLogText.ts'
import { getRedactionMark, redactValue } from './redactValue.ts'

/** Fields that identify the installation or unlock something, beyond those that `redactValue` knows. */
const PRIVATE_KEY =
  /^(installId|analyticsUserId|dotdDeviceId|SessionId|clearKeys|.*OverrideHeaders|.*token)$/i

/** The addresses in a play answer. Their paths can be signed on any host. */
const SIGNED_ADDRESS_KEYS = new Set(['url', 'laURL', 'certUrl'])

/**
 * Copies the fields of a troubleshooting report without anything private. Unlike `redactObject`, it
 * writes an error as its text, leaves absent fields out and keeps `null`.
 */
export function redactReportFields(fields: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(fields)
      .filter(([, value]) => value !== undefined)
      .map(([key, value]) => [key, redactField(key, value)]),
  )
}

/** Removes tokens, the queries of addresses and the user's name in paths. */
export function redactReportText(text: string): string {
  // The match covers the whole address, with or without a query. If it had to find a query, a text full of
  // "http://" would be searched again from each of them, and a long link could stop the application.
  return redactLogText(String(redactValue(text))).replace(
    /https?:\/\/(?!\?)[^\s"']+/gi,
    (address) => address.replace(/\?.+/, '?[redacted]'),
  )
}

/** An address without its path and query, for those that can be signed in either. */
export function keepOrigin(address: string): string {
  return `${URL.parse(address)?.origin ?? ''}/[redacted]`
}

function redactField(key: string, value: unknown): unknown {
  if (isEmpty(value)) return value
  if (SIGNED_ADDRESS_KEYS.has(key) && typeof value === 'string') return keepOrigin(value)
  return getRedactionMark(key, value) ?? (PRIVATE_KEY.test(key) ? 'REDACTED' : redactAny(value))
}

function redactAny(value: unknown): unknown {
  if (typeof value === 'string' || value instanceof Error) return redactReportText(String(value))
  if (Array.isArray(value)) return value.map(redactAny)
  if (value instanceof Date || typeof value === 'function') return redactValue(value)
  return isRecord(value) ? redactReportFields(value) : value
}

/** An unset value hides nothing, and a mark in its place would look as if it were set. */
function isEmpty(value: unknown): boolean {
  return value === null || value === ''
}
