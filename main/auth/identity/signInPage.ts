/*
 * Turns two raw replies of the sign-in into typed values and makes no request itself.
 * `parseAuthorizePage` takes the settings from an inline script and the state from a hidden form,
 * and throws when a piece is missing, so that a run stops before it sends a half-filled request.
 * `interpretSubmitResponse` looks for success first, then for a reported error, and treats
 * whatever is left as a screen that it doesn't support.
 */
import { IPCError } from '../../../shared/ipc/IPCError.ts'
import { isRecord, parseJson } from '../../../shared/records.ts'
import { IDENTITY_FAILED } from './request.ts'

export interface AuthorizePage {
  readonly apiRoot: string
  readonly policyId: string
  readonly accessToken: string
  readonly formState: string
}

export type SubmitOutcome =
  | { readonly kind: 'success'; readonly dvResponse: string; readonly flowResponseUrl: string }
  | { readonly kind: 'invalid-credentials' }
  | { readonly kind: 'rejected'; readonly message: string }
  | { readonly kind: 'unsupported-screen'; readonly nodeTitle?: string }

/**
 * The lazy match ends at the first `}` that stands directly before `var skLoadingProps`, so inner
 * braces don't cut it short: `{"a":{"b":1}} var skLoadingProps` gives `{"a":{"b":1}}`. The `s`
 * flag lets it span lines.
 */
const FLOW_SETTINGS = /var skProps\s*=\s*(\{.*?\})\s*var skLoadingProps/s
const RESUME_FORM = 'pingOneDaVinciResponseForm'
const WRONG_PASSWORD = /problem with your password or email/i

/** What the provider's sign-in page hands to its own script. */
export function parseAuthorizePage(page: string): AuthorizePage {
  const settingsText = FLOW_SETTINGS.exec(page)?.[1]
  if (!settingsText) throw unreadable('skProps missing')
  const settings = parseJson(settingsText)
  if (!isRecord(settings)) throw unreadable('skProps is not JSON')

  const { apiRoot, policyId, accessToken } = settings
  if (
    typeof apiRoot !== 'string' ||
    typeof policyId !== 'string' ||
    typeof accessToken !== 'string'
  ) {
    throw unreadable('skProps incomplete')
  }
  const formState = findFormState(page)
  if (!formState) throw unreadable('resume form state missing')
  return { apiRoot, policyId, accessToken, formState }
}

export function interpretSubmitResponse(status: number, body: unknown): SubmitOutcome {
  const dvResponse = textAt(body, 'dvResponse')
  if (dvResponse) {
    const flowResponseUrl = textAt(body, 'flowResponseUrl')
    // A response without an address to post it to can't be resumed, so it throws instead of
    // falling through to the unsupported screen.
    if (!flowResponseUrl) throw unreadable('flowResponseUrl missing')
    return { kind: 'success', dvResponse, flowResponseUrl }
  }
  if (status === 400 && textAt(body, 'connectorId') === 'errorConnector') {
    const message = textAt(body, 'message')
    // An error without a message counts as wrong credentials too, so `rejected` always has a text
    // to show.
    if (!message || WRONG_PASSWORD.test(message)) return { kind: 'invalid-credentials' }
    return { kind: 'rejected', message }
  }
  const titlePath = ['screen', 'properties', 'nodeTitle']
  // The title may be a string or an object that holds it under `value`. For an object the first
  // lookup gives `undefined`, and the second is tried.
  const nodeTitle = textAt(body, ...titlePath) ?? textAt(body, ...titlePath, 'value')
  return { kind: 'unsupported-screen', nodeTitle }
}

function findFormState(page: string): string | undefined {
  // When the form's name isn't found, `indexOf` gives -1 and the whole page is searched. Without
  // `Math.max`, `slice(-1)` would leave only the last character.
  const form = page.slice(Math.max(0, page.indexOf(RESUME_FORM)))
  const input = form
    .match(/<input\b[^>]*>/gi)
    ?.find((tag) => readAttribute(tag, 'name') === 'state')
  return input && readAttribute(input, 'value')
}

function readAttribute(tag: string, name: string): string | undefined {
  // The leading `\s` keeps `name` from matching inside `data-name`, and `\1` ends the value at the
  // same kind of quote that opened it.
  return new RegExp(`\\s${name}\\s*=\\s*(["'])(.*?)\\1`, 'is').exec(tag)?.[2]
}

function textAt(value: unknown, ...path: string[]): string | undefined {
  const found = path.reduce((parent, key) => (isRecord(parent) ? parent[key] : undefined), value)
  return typeof found === 'string' ? found : undefined
}

function unreadable(reason: string): IPCError {
  return new IPCError(`Could not read F1's sign-in page: ${reason}`, IDENTITY_FAILED)
}
