import {
  API_SECRET_NAMES,
  bareValue,
  encodedValue,
  queryValue,
  quotedValue,
  SOCKET_HEADER_VALUE,
  TOKEN_NAMES,
  WORD_START,
} from './namedValues.ts'
import { PLAYBACK_URI_REGEX } from './playbackAddress.ts'

const TOKENS = [
  ...TOKEN_NAMES,
  ...['authToken', 'paramsToken', 'access_token', 'refresh_token', 'id_token'],
  ...['apikey', 'api_key', 'hdnea'],
]
/** The playback service takes its key inside a header: "accept: application/json;pk=…". */
const POLICY_KEY = 'pk'
const SECRETS = [...API_SECRET_NAMES, 'password', 'passwd', 'client_secret', 'secret']

const CREDENTIALS = new RegExp(
  String.raw`${WORD_START}(Bearer|Basic)(?:\s|%20)+[\w.~+/=-]{8,}`,
  'gi',
)
/**
 * The lookahead passes only where a whole token can follow. Without it, the search would go through a run of such
 * characters again from each "eyJ" in it, and a long link could keep the application busy for half a minute.
 */
const JWT = new RegExp(
  String.raw`(?<![\w-])(?=[\w-]+\.[\w-]{6})([\w-]*?)${WORD_START}eyJ[\w-]{6,}\.[\w-]{6,}(?:\.[\w-]+)?`,
  'g',
)

/** In order: each rule works on the result of the one before. A second pass changes nothing. */
const RULES: readonly (readonly [match: RegExp, replacement: string])[] = [
  [queryValue(TOKENS), '$1[redacted]'],
  [queryValue([POLICY_KEY]), '$1[redacted]'],
  [SOCKET_HEADER_VALUE, '$1[redacted]'],
  [encodedValue([...TOKENS, ...SECRETS, POLICY_KEY]), '$1[redacted]'],
  [CREDENTIALS, '$1 [redacted]'],
  [JWT, '$1[redacted JWT]'],
  [quotedValue([...TOKENS, ...SECRETS]), '$1[redacted]'],
  [bareValue([...TOKEN_NAMES, ...SECRETS]), '$1[redacted]'],
  [/\/pa_[\w%-]+/g, '/pa_[redacted]'],
  // On Windows the name of a home folder can hold blanks and apostrophes.
  [/[A-Z]:[/\\]+Users[/\\]+[^"/\\:;|=,+*?<>\n]+[/\\]+/gi, '~/'],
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
