import { errorMessage } from '../../../shared/errors.ts'
import { isRecord } from '../../../shared/records.ts'
import { shaka } from './shaka.ts'

export type EngineError = shaka.util.Error

/** An answer that refused a request, without the address and the headers, which hold tokens. */
export interface RefusedResponse {
  readonly status: number
  readonly host?: string
  /** "MANIFEST", "SEGMENT", "LICENSE" and others. */
  readonly requestType?: string
  /** The answer's body. */
  readonly data?: unknown
}

const { Code } = shaka.util.Error
const { RequestType } = shaka.net.NetworkingEngine

/** How the streaming service says that the account has too many streams open. */
const CONCURRENCY_STATUSES = [402, 406, 429, 453]
const FINAL_STATUSES = [401, 403, ...CONCURRENCY_STATUSES]

export function isEngineError(error: unknown): error is EngineError {
  return isRecord(error) && typeof error.code === 'number' && typeof error.category === 'number'
}

/** The player is still trying to get over such an error. */
export function isRecoverableError(error: unknown): boolean {
  return isEngineError(error) && error.severity === shaka.util.Error.Severity.RECOVERABLE
}

/** The answer behind an error of the engine, if it is about one. */
export function getRefusedResponse(error: unknown): RefusedResponse | undefined {
  if (!isEngineError(error)) return undefined
  if (error.code === Code.LICENSE_REQUEST_FAILED) return getRefusedResponse(error.data[0])
  if (error.code !== Code.BAD_HTTP_STATUS) return undefined

  const [address, status, data, , type] = error.data
  return { status, host: URL.parse(address)?.host, requestType: getRequestTypeName(type), data }
}

/** The server lacks a segment of the picture or the sound. Without one of the subtitles, the video plays on. */
export function isMissingSegment(error: unknown, { contentType }: shaka.extern.Request): boolean {
  return isSegmentNotFound(error) && contentType !== 'text'
}

/** The server lacks a segment of the subtitles. */
export function isMissingSubtitles(error: unknown, { contentType }: shaka.extern.Request): boolean {
  return isSegmentNotFound(error) && contentType === 'text'
}

function isSegmentNotFound(error: unknown): boolean {
  const { status, requestType } = getRefusedResponse(error) ?? {}
  return status === 404 && requestType === 'SEGMENT'
}

export function getRequestTypeName(type: unknown): string | undefined {
  return Object.entries(RequestType).find(([, value]) => value === type)?.[0]
}

/** "LICENSE_REQUEST_FAILED", for example. */
export function getErrorName(error: unknown): string | undefined {
  if (!isEngineError(error)) return error instanceof Error ? error.name : undefined
  return Object.entries(Code).find(([, code]) => code === error.code)?.[0]
}

export function isConcurrencyRefusal({ status }: RefusedResponse): boolean {
  return CONCURRENCY_STATUSES.includes(status)
}

export function isLicenseRefusal({ status, requestType }: RefusedResponse): boolean {
  return status === 403 && requestType === 'LICENSE'
}

/** Asking again would only get the same answer. */
export function isFinalRefusal({ status }: RefusedResponse): boolean {
  return FINAL_STATUSES.includes(status)
}

export function isRetryableStreamingError(error: EngineError, isLive: boolean): boolean {
  if (error.code === Code.HTTP_ERROR || error.code === Code.TIMEOUT) return true
  const response = error.code === Code.BAD_HTTP_STATUS && getRefusedResponse(error)
  if (!response || isFinalRefusal(response)) return false
  // What a live stream lacks now, it may have in a moment.
  return isLive || response.status === 408 || response.status >= 500
}

/** A line for the log. An engine error itself holds addresses and headers with tokens. */
export function describePlayerError(error: unknown): string {
  if (!isEngineError(error)) return errorMessage(error)
  const summary = `code ${error.code} (category ${error.category}, severity ${error.severity})`
  const response = getRefusedResponse(error)
  return response ? `${summary}: ${describeRefusal(response)}` : summary
}

export function describeRefusal({ status, requestType, host }: RefusedResponse): string {
  return `HTTP status ${status} for ${requestType} request to ${host}`
}
