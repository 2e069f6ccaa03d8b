/*
 * Holds up to one listener for request headers and one for response headers, each with the URL
 * patterns it applies to. Setting or removing one emits 'change', so that whoever derives rules
 * from the patterns can renew them. `beforeSendHeaders` and `headersReceived` put a request to its
 * listener through `consult`, which turns the callback into a promise and gives an empty answer
 * where no pattern matches.
 */
import { EventEmitter } from 'node:events'
import { parseUrlPattern, type UrlPattern } from './urlPattern.ts'

export type ResponseHeaders = Record<string, string | string[]>

export interface RequestDetails {
  readonly url: string
  readonly method: string
  readonly resourceType: string
  readonly webContentsId?: number
}

type Listener<Answer> = (details: object, callback: (answer?: Answer) => void) => void
type RuleArguments<Answer> =
  | [filter: Electron.WebRequestFilter, listener: Listener<Answer> | null]
  | [listener: Listener<Answer> | null]

interface Rule<Answer> {
  readonly patterns: readonly UrlPattern[]
  readonly listener: Listener<Answer>
}

let lastRequestId = 0

/** As in Electron, each event has one listener, and a later one replaces it. */
export class WebRequest extends EventEmitter<{ change: [] }> {
  #requestRule?: Rule<Electron.BeforeSendResponse>
  #responseRule?: Rule<Electron.HeadersReceivedResponse>

  constructor() {
    super()
    // Zero lifts the limit of ten listeners, above which Node warns of a leak.
    this.setMaxListeners(0)
  }

  onBeforeSendHeaders(...args: RuleArguments<Electron.BeforeSendResponse>): void {
    this.#requestRule = readRule(args)
    this.emit('change')
  }

  onHeadersReceived(...args: RuleArguments<Electron.HeadersReceivedResponse>): void {
    this.#responseRule = readRule(args)
    this.emit('change')
  }

  // The rest is for the shell.

  wildcards(): string[] {
    const patterns = [this.#requestRule, this.#responseRule].flatMap((rule) => rule?.patterns ?? [])
    // Both rules may name the same pattern, which is listed once.
    return [...new Set(patterns.map(({ wildcard }) => wildcard))]
  }

  socketPatterns(): UrlPattern[] {
    return this.#requestRule?.patterns.filter(({ scheme }) => scheme.startsWith('ws')) ?? []
  }

  get watchesResponses(): boolean {
    return this.#responseRule !== undefined
  }

  watchesResponse(url: string): boolean {
    return covers(this.#responseRule, url)
  }

  beforeSendHeaders(request: RequestDetails, headers: Record<string, string>) {
    // The listener gets a copy, so what it changes counts only if it passes it to the callback.
    return consult(this.#requestRule, { ...request, requestHeaders: { ...headers } })
  }

  headersReceived(response: RequestDetails & { statusCode: number }, headers: ResponseHeaders) {
    // Values may be arrays, which a shallow copy would still share with the caller.
    return consult(this.#responseRule, { ...response, responseHeaders: structuredClone(headers) })
  }
}

function readRule<Answer>(args: RuleArguments<Answer>): Rule<Answer> | undefined {
  // A lone argument is the listener, and an empty list of addresses means all of them. A null
  // listener yields no rule, which removes the former one.
  const [{ urls }, listener] = args.length === 2 ? args : [{ urls: [] }, args[0]]
  const patterns = (urls.length > 0 ? urls : ['<all_urls>']).map(parseUrlPattern)
  return listener ? { patterns, listener } : undefined
}

function covers(rule: { patterns: readonly UrlPattern[] } | undefined, url: string): boolean {
  return rule?.patterns.some((pattern) => pattern.matches(url)) ?? false
}

function consult<Answer, Details extends RequestDetails>(
  rule: Rule<Answer> | undefined,
  details: Details,
): Promise<Partial<Answer>> {
  return new Promise((resolve) => {
    if (!rule || !covers(rule, details.url)) return resolve({})
    const identity = { id: ++lastRequestId, timestamp: Date.now(), referrer: '' }
    // The promise stays pending until the listener calls back, so a listener that never does holds
    // up the request. A callback without an answer counts as an empty one, and further calls have
    // no effect.
    rule.listener({ ...identity, ...details }, (answer) => resolve(answer ?? {}))
  })
}
