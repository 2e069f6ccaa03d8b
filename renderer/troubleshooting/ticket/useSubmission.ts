/*
 * Sends a ticket's check results to the diagnostics service and tells the page how that goes. An
 * effect looks at the results after each change and starts the request once all of them are final.
 * The state then moves from gathering to sending, and ends as submitted or failed.
 */
import { useEffect, useRef, useState } from 'react'
import { withDeadline } from '../../../shared/deadline.ts'
import { errorMessage } from '../../../shared/errors.ts'
import { encodePathSegment } from '../../../shared/pathSegment.ts'
import { isRecord } from '../../../shared/records.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type CheckResults, countResults } from '../framework/results.ts'

export type Submission =
  | { readonly type: 'gathering' | 'sending' | 'submitted' }
  | { readonly type: 'failed'; readonly reason: string }

const SUBMISSION_TIMEOUT_MS = 30_000

/** Sends the results once, as soon as no check is loading. Neither a re-run nor a failure sends again. */
export function useSubmission(code: string, results: CheckResults): Submission {
  const { diagnosticsBaseURL } = useConfig().config
  const [submission, setSubmission] = useState<Submission>({ type: 'gathering' })
  // A ref, because the next run of the effect must see the change at once and no render depends on
  // it.
  const hasStarted = useRef(false)

  useEffect(() => {
    const { total, loading } = countResults(results)
    // Before any row has reported, none is loading either, so an empty total must not pass for a
    // finished run.
    if (hasStarted.current || total === 0 || loading > 0) return
    hasStarted.current = true

    setSubmission({ type: 'sending' })
    // The effect returns no cleanup, so results that change later don't abort the request under
    // way.
    withDeadline(SUBMISSION_TIMEOUT_MS, (signal) =>
      send(diagnosticsBaseURL, code, results, signal),
    ).then(setSubmission, (error) => {
      console.error('[troubleshooting] Error submitting diagnostics', error)
      setSubmission({
        type: 'failed',
        reason: errorMessage(error) || String(error) || 'Unknown error',
      })
    })
  }, [diagnosticsBaseURL, code, results])

  return submission
}

/**
 * A refusal with a JSON body resolves to "failed". A network error, an abort or a body that isn't
 * JSON rejects instead, and the caller turns that into the same type.
 */
async function send(
  baseURL: string,
  code: string,
  diagnostics: CheckResults,
  signal: AbortSignal,
): Promise<Submission> {
  const { arch, platform, appVersion } = await window.f1rv.utils.getSystemInfo()
  // The leading slash makes `new URL` drop any path that the base URL has.
  const path = `/api/v1/third-party/ravelton/troubleshooting/${encodePathSegment(code)}`
  const response = await fetch(new URL(path, baseURL), {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      'x-ravelton-arch': arch,
      'x-ravelton-platform': platform,
      'x-ravelton-version': appVersion,
    },
    body: JSON.stringify({ diagnostics }),
    signal,
  })
  // A captive portal answers 200 with a web page, so a success must be JSON too.
  const body: unknown = await response.json()
  if (response.ok) return { type: 'submitted' }

  // Without a usable message the status code has to do, as in "Failed to submit diagnostics
  // (503)".
  const message = isRecord(body) && typeof body.message === 'string' ? body.message : ''
  return { type: 'failed', reason: message || `Failed to submit diagnostics (${response.status})` }
}
