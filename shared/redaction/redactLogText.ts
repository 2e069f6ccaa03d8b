import { PLAYBACK_URI_REGEX } from './playbackAddress.ts'

/** Names that carry a token, as a field or a header as well as in a query. */
export const TOKEN_NAMES = [
  'subscriptionToken',
  'sessionToken',
  'entitlementToken',
  'ascendontoken',
  'customdata',
]

export const API_SECRET_NAMES = ['f1rvAPISecret', 'f1tvMediaAPIKey']

const tokens = [
  ...TOKEN_NAMES,
  ...['authToken', 'paramsToken', 'access_token', 'refresh_token', 'id_token'],
  ...['apikey', 'api_key', 'hdnea'],
].join('|')
const secrets = [...API_SECRET_NAMES, 'password', 'passwd', 'client_secret', 'secret'].join('|')

// In percent-encoded text a word starts behind an escape such as "%22", where `\b` sees no border.
const WORD_START = String.raw`(?:\b|(?<=%(?:25)?[0-9A-Fa-f]{2}))`
// `name: `, `"name":`, `name=` and a map's `'name' => `; quotes are escaped in JSON within JSON.
const SEPARATOR = String.raw`(?:\\*["'])?\s*(?:=>|[:=])\s*`
const pattern = (source: string, flags = 'gi') => new RegExp(WORD_START + source, flags)

/** In order: each rule works on the result of the one before. A second pass changes nothing. */
const RULES: readonly (readonly [match: RegExp, replacement: string])[] = [
  [pattern(String.raw`(${tokens})=(?!\[redacted)[^\s&"'\x60)\]}]+`), '$1=[redacted]'],
  // Percent-encoded, once or twice: `name%3Dvalue%26` and `name%22%3A%22value%22`.
  [
    pattern(
      String.raw`((?:${tokens}|${secrets})(?:%(?:25)?22)?%(?:25)?3[AD](?:%(?:25)?2[02])*)(?!\[redacted)(?:(?!%(?:25)?2[26])[^\s&"'\x60)\]}])+`,
    ),
    '$1[redacted]',
  ],
  [pattern(String.raw`(Bearer|Basic)(?:\s|%20)+[\w.~+/=-]{8,}`), '$1 [redacted]'],
  [pattern(String.raw`eyJ[\w-]{6,}\.[\w-]{6,}(?:\.[\w-]+)?`, 'g'), '[redacted JWT]'],
  // A quoted value reaches to its closing quote, or to the end of a line that was cut.
  [
    pattern(
      String.raw`((?:${tokens}|${secrets})${SEPARATOR})(\\*["'\x60])(?!\[redacted)(?:(?!\2)(?:\\.|[^\\\n]))+`,
    ),
    '$1$2[redacted]',
  ],
  [
    pattern(
      String.raw`((?:${secrets}|${TOKEN_NAMES.join('|')})${SEPARATOR})(?!\[redacted|[\\>])[^\s,"'\x60}&]+`,
    ),
    '$1[redacted]',
  ],
  [/\/pa_[\w%-]+/g, '/pa_[redacted]'],
  // A path that was printed as JSON has its backslashes doubled.
  [/(?:[A-Za-z]:)?(?:\/|\\{1,2})Users(?:\/|\\{1,2})[^/\\\s"']+(?:\/|\\{1,2})/g, '~/'],
  [/[/\\]home[/\\][^/\\\s"']+[/\\]/g, '~/'],
]

/** Free text without its tokens, secrets, playback addresses and home-folder names. */
export function redactLogText(text: string): string {
  const redacted = RULES.reduce(
    (result, [match, replacement]) => result.replace(match, replacement),
    text,
  )
  return PLAYBACK_URI_REGEX.test(redacted)
    ? redacted.replace(/\/v2\/[^/\s]+/g, '/v2/[redacted]')
    : redacted
}
