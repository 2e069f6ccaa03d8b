/*
 * Copies the current engine view to the clipboard as indented, redacted JSON.
 */
import { useCallback, useEffect, useRef } from 'react'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { redactValue } from '../../../shared/redaction/redactValue.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'

/** Returns a stable callback that copies what the window has been sent, without secrets. */
export function useCopyState(view: EngineView): () => Promise<void> {
  const { enqueue } = useNotifications()
  // Holds the last committed view, so the callback reads fresh data although its identity doesn't
  // depend on `view`.
  const latest = useRef(view)
  useEffect(() => {
    latest.current = view
  })

  return useCallback(async () => {
    const { state, clock, delay, status } = latest.current
    const text = JSON.stringify(redactValue({ state, clock, delay, status }), null, 2)
    await window.f1rv.utils.copyToClipboard(text)
    // Reached only after the copy has succeeded; a rejection goes to the caller and no notice
    // appears.
    enqueue('Copied debug information', { variant: 'success' })
  }, [enqueue])
}
