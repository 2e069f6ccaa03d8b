import { errorMessage } from '../../shared/errors.ts'
import { IPCError } from '../../shared/ipc/IPCError.ts'
import { isRecord, parseJson } from '../../shared/records.ts'
import { type RequestOptions, request } from '../../shared/request.ts'
import { requireService, type Services } from '../../shared/services.ts'

export const ACCOUNT_REQUEST_TIMEOUT_MS = 10_000

export const UNREACHABLE_MESSAGE =
  "Couldn't reach F1's sign-in. Check your connection and try again."
export const UNEXPECTED_REPLY_MESSAGE =
  "F1's sign-in sent a reply Ravelton didn't expect. Try again, or sign in through the browser instead."

/** The service said neither yes nor no, so what the user holds stays good and asking again may help. */
export class UnansweredError extends IPCError {}

export interface AccountReply {
  readonly status: number
  readonly ok: boolean
  readonly text: string
  /** Absent unless the text is a JSON record. */
  readonly body?: Record<string, unknown>
}

/** The whole reply, whatever its status. Fails when the network does, or the service stays silent. */
export function fetchAccountReply(
  client: RequestOptions['client'],
  url: string,
  init: RequestInit = {},
): Promise<AccountReply> {
  const options = { ...init, client, timeoutMs: ACCOUNT_REQUEST_TIMEOUT_MS }
  return request(url, options, async (response) => {
    const text = await response.text()
    const json = parseJson(text)
    return {
      status: response.status,
      ok: response.ok,
      text,
      body: isRecord(json) ? json : undefined,
    }
  })
}

/** The failure for a reply that wasn't a success: a refusal, unless the service was overloaded or broken. */
export function failureOfStatus(status: number, message: string, code: string): IPCError {
  return isOutage(status) ? new UnansweredError(message, code) : new IPCError(message, code)
}

export function isOutage(status: number): boolean {
  return status === 429 || status >= 500
}

/** What the log may say of a failure; messages can quote the service. */
export function failureCode(error: unknown): string {
  return error instanceof IPCError ? error.code : 'unknown'
}

/** An address, key or id that the installation may lack. Without it, nobody can be asked. */
export function requireAccountSetting<Name extends keyof Services>(name: Name) {
  try {
    return requireService(name)
  } catch (error) {
    throw new UnansweredError(errorMessage(error), 'auth_not_set_up')
  }
}
