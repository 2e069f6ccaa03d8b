import { useRef } from 'react'
import { CAPTURE_ACTIVE_CLASS, CAPTURE_TARGET_CLASS } from '../../shared/capture.ts'
import { useNotifications } from '../main_window/kit/notifications.tsx'
import { usePageKeys } from '../main_window/kit/usePageKeys.ts'

/**
 * Copies a picture of the element that has `targetRef`, on request and with the key s.
 * `reveal` is awaited first, for a target that may be folded away.
 */
export function useReportScreenshot(reveal?: () => Promise<void>) {
  const { enqueue } = useNotifications()
  const targetRef = useRef<HTMLDivElement>(null)

  async function takeScreenshot(): Promise<void> {
    const target = targetRef.current
    // A second capture would lose its classes when the first one ends.
    if (!target || target.classList.contains(CAPTURE_TARGET_CLASS)) return

    document.body.classList.add(CAPTURE_ACTIVE_CLASS)
    target.classList.add(CAPTURE_TARGET_CLASS)
    await reveal?.()
    const isCopied = await window.f1rv.utils
      .screenshotElementToClipboard(`.${CAPTURE_TARGET_CLASS}`)
      .catch((error) => console.warn("[troubleshooting] couldn't take the screenshot:", error))
    document.body.classList.remove(CAPTURE_ACTIVE_CLASS)
    target.classList.remove(CAPTURE_TARGET_CLASS)

    if (isCopied) enqueue('Screenshot copied to clipboard', { variant: 'success' })
    else enqueue("Couldn't take the screenshot", { variant: 'error' })
  }
  usePageKeys(['s', 'shift+s'], () => void takeScreenshot())

  return { targetRef, takeScreenshot }
}
