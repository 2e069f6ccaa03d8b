import { notNull } from '../notNull.ts'
import { parseJson } from '../records.ts'
import {
  API_SECRET_NAMES,
  bareValue,
  encodedValue,
  quotedValue,
  SOCKET_HEADER_VALUE,
  TOKEN_NAMES,
} from './namedValues.ts'
import { PLAYBACK_URI_REGEX } from './playbackAddress.ts'

// As headers these come in any letter case.
const TOKEN_KEY = new RegExp(`^(?:${TOKEN_NAMES.join('|')})$`, 'i')

const NAMES_IN_TEXT = [...TOKEN_NAMES, ...API_SECRET_NAMES]
const NAMED_TOKENS = [
  encodedValue([...NAMES_IN_TEXT, 'authToken', 'paramsToken']),
  quotedValue(NAMES_IN_TEXT),
  bareValue(NAMES_IN_TEXT),
  SOCKET_HEADER_VALUE,
]

const TOKEN_AND_ID_KEYS = new Set([
  'SubscriberId',
  'hashedSubscriberId',
  'RefreshToken',
  'id',
  'Id',
  'si',
  'jti',
  'nameid',
  'http://schemas.xmlsoap.org/ws/2005/05/identity/claims/nameidentifier',
])

const PERSONAL_DATA_KEYS = new Set(['FirstName', 'LastName', 'Email', 'Login', 'pc', 'c', 'ip'])

/** A copy of a record without tokens, ids, personal data and secrets, at any depth. */
export function redactObject(object: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(object).map(([key, value]) => [
      key,
      getRedactionMark(key, value) ?? redactValue(value),
    ]),
  )
}

/** A copy of any value that is fit for a report or the clipboard. Null and absent become texts. */
export function redactValue(value: unknown): unknown {
  if (!notNull(value)) return String(value)
  if (typeof value === 'string') return redactText(value)
  if (Array.isArray(value)) return value.map(redactValue)
  if (typeof value === 'function') return '[redacted function]'
  if (value instanceof Date) return value.toJSON() ?? String(value)
  return typeof value === 'object' ? redactObject(value) : value
}

/** Returns the text that replaces the value of a sensitive field, or `undefined` for other fields. */
export function getRedactionMark(key: string, value: unknown): string | undefined {
  if (TOKEN_KEY.test(key) || TOKEN_AND_ID_KEYS.has(key)) return 'REDACTED TOKEN/ID'
  if (PERSONAL_DATA_KEYS.has(key)) return 'REDACTED PERSONAL DATA'
  if (API_SECRET_NAMES.includes(key) && notNull(value)) return 'REDACTED API SECRET'
  return undefined
}

function redactText(text: string): string {
  const nested = /^[{[]/.test(text) ? parseJson(text) : undefined
  if (nested !== undefined) return JSON.stringify(redactValue(nested))
  if (text.startsWith('eyJ')) return 'REDACTED JWT TOKEN'

  // One address can hold several kinds of token, so no rewrite may be the only one.
  return redactPlaybackTokens(redactNamedTokens(text))
    .replace(/paramsToken=.*/is, 'paramsToken=[redacted token]')
    .replace(/authToken=[^&\s"']*/gi, 'authToken=[redacted token]')
    .replace(/\/Users\/.*?\//gi, '~/')
    .replace(/\/home\/.*?\//gi, '~/')
}

function redactNamedTokens(text: string): string {
  return NAMED_TOKENS.reduce((result, match) => result.replace(match, '$1[redacted token]'), text)
}

function redactPlaybackTokens(text: string): string {
  if (!PLAYBACK_URI_REGEX.test(text)) return text
  return text
    .replace(/\/pa_.*?\//, '/pa_[redacted_playback_token]/')
    .replace(/\/v2\/[^/]+\//gi, '/v2/[redacted playback token]/')
    .replace(/(hdnea=)[^&]+/gi, '$1[redacted playback token]')
}
