// Patterns for the value that follows one of some names, in each notation that a text can use.
// The first group is what leads up to the value; a value that is redacted already doesn't match.

/** Names that carry a token, as a field or a header as well as in a query. */
export const TOKEN_NAMES = [
  'subscriptionToken',
  'sessionToken',
  'entitlementToken',
  'ascendontoken',
  'customdata',
]

export const API_SECRET_NAMES = [
  'f1rvAPISecret',
  'f1tvMediaAPIKey',
  'clipPolicyKey',
  'APPSYNC_APIKEY',
]

/** The address of IndyCar's realtime socket holds its key, inside the parameter "header". */
export const SOCKET_HEADER_VALUE = /([?&]header=)(?!\[redacted)[^\s&"'`]+/gi

/** In percent-encoded text a word starts behind an escape such as "%22", where `\b` sees no border. */
export const WORD_START = String.raw`(?:\b|(?<=%(?:25)?[0-9A-Fa-f]{2}))`

// `name: `, `"name":`, `name=` and a map's `'name' => `; quotes are escaped in JSON within JSON.
const SEPARATOR = String.raw`(?:\\*["'])?\s*(?:=>|[:=])\s*`
const QUERY_CHARACTER = String.raw`[^\s&"'\x60)\]}]`

/** `name=value&` */
export function queryValue(names: readonly string[]): RegExp {
  return valueAfter(names, '=', `${QUERY_CHARACTER}+`)
}

/** Percent-encoded, once or twice: `name%3Dvalue%26` and `name%22%3A%22value%22`. */
export function encodedValue(names: readonly string[]): RegExp {
  return valueAfter(
    names,
    '(?:%(?:25)?22)?%(?:25)?3[AD](?:%(?:25)?2[02])*',
    `(?:(?!%(?:25)?2[26])${QUERY_CHARACTER})+`,
  )
}

/** `name: 'value'`, up to the closing quote or to the end of a line that was cut. */
export function quotedValue(names: readonly string[]): RegExp {
  return valueAfter(
    names,
    String.raw`${SEPARATOR}(\\*["'\x60])`,
    String.raw`(?:(?!\2)(?:\\.|[^\\\n]))+`,
  )
}

/** `name: value` and `name = value` */
export function bareValue(names: readonly string[]): RegExp {
  return valueAfter(names, SEPARATOR, String.raw`(?![\\>])[^\s,"'\x60}&]+`)
}

function valueAfter(names: readonly string[], separator: string, value: string): RegExp {
  return new RegExp(
    String.raw`${WORD_START}((?:${names.join('|')})${separator})(?!\[redacted)${value}`,
    'gi',
  )
}
