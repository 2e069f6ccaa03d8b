import type { Remover } from '../../../../shared/remover.ts'
import {
  getRefusedResponse,
  getRequestTypeName,
  isConcurrencyRefusal,
  isEngineError,
  isMissingSegment,
  isMissingSubtitles,
} from '../../engine/engineErrors.ts'
import { shaka } from '../../engine/shaka.ts'

export interface FailedRequest {
  /** "MANIFEST", "SEGMENT", "LICENSE" and others. */
  readonly requestType?: string
  /** Absent when the server never responded. */
  readonly status?: number
  /** Counts from 1. */
  readonly attempt: number
  /** A live stream is playing or loading, so what it lacks now may come in a moment. */
  readonly isOnAir: boolean
}

const { HttpFetchPlugin, NetworkingEngine } = shaka.net
const { Category, Code, Severity } = shaka.util.Error

const SCHEMES = ['http', 'https']
const MISSING = 404
const MISSING_OR_FORBIDDEN = [403, MISSING]
const STREAM_REQUESTS = ['MANIFEST', 'SEGMENT']
const MISSING_DELAY_MS = 2000

/** Returns how long to wait before repeating a failed request, or `undefined` to give it up. */
export function decideRetry(
  { requestType = '', status, attempt, isOnAir }: FailedRequest,
  maxRetries: number,
  random = Math.random(),
): number | undefined {
  if (status && MISSING_OR_FORBIDDEN.includes(status)) {
    console.warn(`[player] Received HTTP status ${status} for ${requestType} request`)
    const mayComeYet = isOnAir && status === MISSING && STREAM_REQUESTS.includes(requestType)
    if (!mayComeYet) return undefined
    // The player skips a segment that stays missing, but can't go on without its playlist.
    if (requestType === 'SEGMENT') return MISSING_DELAY_MS
  }
  // Repeating it would count as yet another open stream.
  if (status && isConcurrencyRefusal({ status })) return undefined
  if (attempt > maxRetries) {
    console.error(`[player] Retrying ${requestType} request failed after ${attempt} attempt(s)`)
    return undefined
  }
  const backoffMs = Math.max(1000, Math.min(15_000, 1000 * 2 ** attempt))
  return backoffMs + Math.floor(2500 * (random - 0.5))
}

/**
 * Puts the page's media requests under `decideRetry`. The package's own back-off has no upper limit
 * and can't be replaced, so the requests are repeated below it, in the transport.
 */
export function installRetries(
  maxRetries: number,
  isOnAir: () => boolean,
  onMissingSegment: () => void,
): Remover {
  const fetchWithRetries: shaka.extern.SchemePlugin = (...request) => {
    const aborting = new AbortController()
    const response = repeat(request, maxRetries, isOnAir, onMissingSegment, aborting.signal)
    return new shaka.util.AbortableOperation(response, async () => aborting.abort())
  }
  // Without progress support the package sets no timer of its own across all attempts.
  setTransport(fetchWithRetries, false)
  return () => setTransport(HttpFetchPlugin.parse, true)
}

function setTransport(plugin: shaka.extern.SchemePlugin, supportsProgress: boolean): void {
  const priority = NetworkingEngine.PluginPriority.APPLICATION
  for (const scheme of SCHEMES) {
    NetworkingEngine.registerScheme(scheme, plugin, priority, supportsProgress)
  }
}

async function repeat(
  request: Parameters<shaka.extern.SchemePlugin>,
  maxRetries: number,
  isOnAir: () => boolean,
  onMissingSegment: () => void,
  signal: AbortSignal,
): Promise<shaka.extern.Response> {
  const requestType = getRequestTypeName(request[2])
  let attempt = 1
  while (true) {
    const operation = HttpFetchPlugin.parse(...request)
    signal.addEventListener('abort', () => operation.abort())
    try {
      return await operation.promise
    } catch (error) {
      if (signal.aborted || !isEngineError(error)) throw error
      const status = getRefusedResponse(error)?.status
      const delayMs = decideRetry({ requestType, status, attempt, isOnAir: isOnAir() }, maxRetries)
      // The package repeats this request itself, until `installNetworkRules` gives it an empty segment.
      if (isMissingSubtitles(error, request[1])) throw error
      if (delayMs === undefined) {
        // The package would repeat a request whose error is marked recoverable.
        error.severity = Severity.CRITICAL
        throw error
      }
      const lacksSegment = isMissingSegment(error, request[1])
      if (lacksSegment) onMissingSegment()
      await wait(delayMs, signal)
      console.warn(`[player] Retrying ${requestType} request (${attempt} attempt(s))`)
      // The host has answered, so waiting for a missing segment uses up none of the attempts.
      if (!lacksSegment) attempt += 1
    }
  }
}

function wait(delayMs: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, delayMs)
    signal.addEventListener('abort', () => {
      clearTimeout(timer)
      reject(new shaka.util.Error(Severity.RECOVERABLE, Category.NETWORK, Code.OPERATION_ABORTED))
    })
  })
}
