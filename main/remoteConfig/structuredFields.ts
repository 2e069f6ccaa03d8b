// The strict subset of structured header fields (RFC 8941) that message signatures are written in.

export class StructuredFieldError extends Error {}

const KEY = '[a-z*][a-z0-9_.*-]*'
const MEMBER = new RegExp(`^(${KEY})=(.+)$`, 's')
/**
 * The `y` flag makes each match start where the last one ended. A string may hold printable ASCII,
 * with `\"` and `\\` as its only escapes; an integer has at most 15 digits, which a number holds
 * exactly.
 */
const PARAMETER = new RegExp(`;(${KEY})=(?:"((?:[ !#-[\\]-~]|\\\\["\\\\])*)"|(-?\\d{1,15}))`, 'gy')
/**
 * A quoted string is taken whole, so a `)` inside it doesn't close the list.
 */
const INNER_LIST = /^\((?:"(?:[^"\\]|\\.)*"|[^")])*\)[^;]*/s
const BYTE_SEQUENCE = /^:([A-Za-z0-9+/]*={0,2}):$/

/** Each member's value as it was written, by its label. */
export function parseDictionary(text: string): Map<string, string> {
  const members = new Map<string, string>()
  // An empty text and a trailing comma each leave an empty member, which `MEMBER` refuses.
  for (const member of splitMembers(text.trim())) {
    const [, label, value] = MEMBER.exec(member) ?? []
    if (!label || !value) throw new StructuredFieldError(`malformed member "${member}"`)
    if (members.has(label)) throw new StructuredFieldError(`duplicate label "${label}"`)
    members.set(label, value)
  }
  return members
}

export function parseByteSequence(value: string): Buffer {
  const base64 = BYTE_SEQUENCE.exec(value)?.[1]
  // `Buffer.from` skips characters that it can't decode instead of failing, so the form is checked
  // first. `::` passes as an empty sequence, hence the comparison with `undefined`.
  if (base64 === undefined || base64.length % 4 !== 0) {
    throw new StructuredFieldError('malformed byte sequence')
  }
  return Buffer.from(base64, 'base64')
}

/** The list of a member as it was written, and the parameters behind it. */
export function parseInnerList(label: string, value: string) {
  if (!value.startsWith('(')) throw new StructuredFieldError(`"${label}" is not an inner list`)
  const list = INNER_LIST.exec(value)?.[0]
  if (!list) throw new StructuredFieldError(`"${label}" has an unterminated list`)
  return { list, parameters: parseParameters(value.slice(list.length)) }
}

function parseParameters(text: string): Map<string, string | number> {
  const parameters = new Map<string, string | number>()
  let readLength = 0
  for (const [whole, name = '', quoted, integer] of text.matchAll(PARAMETER)) {
    if (parameters.has(name)) throw new StructuredFieldError(`duplicate parameter "${name}"`)
    // An empty quoted string stays an empty string, because only an unmatched group falls through
    // to the integer.
    parameters.set(name, quoted?.replace(/\\(.)/g, '$1') ?? Number(integer))
    readLength += whole.length
  }
  // Matching ends silently at the first text that doesn't fit: `;a=1;b` reads 4 of 6 characters
  // and is refused.
  if (readLength !== text.length) throw new StructuredFieldError('malformed parameters')
  return parameters
}

/** Splits at the commas outside quoted strings, byte sequences and parentheses. */
function splitMembers(text: string): string[] {
  const members: string[] = []
  let start = 0
  let depth = 0
  let awaitedEnd: string | undefined

  // `a=("x,y");n=1, b=:AA==:` gives two members: the first comma is inside quotes, the second
  // stands at depth 0.
  for (let at = 0; at < text.length; at++) {
    const character = text[at]
    // Skipping the escaped character keeps `\"` from ending the string.
    if (awaitedEnd === '"' && character === '\\') at++
    else if (awaitedEnd) awaitedEnd = character === awaitedEnd ? undefined : awaitedEnd
    else if (character === '"' || (character === ':' && depth === 0)) awaitedEnd = character
    else if (character === '(') depth++
    else if (character === ')' && depth > 0) depth--
    else if (character === ',' && depth === 0) {
      members.push(text.slice(start, at))
      start = at + 1
    }
  }
  if (awaitedEnd || depth > 0) throw new StructuredFieldError('unterminated value')
  return [...members, text.slice(start)].map((member) => member.replace(/^ +/, ''))
}
