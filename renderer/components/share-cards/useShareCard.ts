/*
 * Records the use of the feature, asks for the capture through the window's bridge and shows a
 * success or an error notification.
 */
import { useCallback } from 'react'
import type { ShareCardSpec } from '../../../shared/ipc/screenshot.ts'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { useNotifications } from '../../main_window/kit/notifications.tsx'

/** Returns a function that copies the card as an image and tells the user how that went. */
export function useShareCard(spec: ShareCardSpec, analytics: string): () => Promise<void> {
  const notifications = useNotifications()
  // A spec object built anew on each render also gives a new function each time.
  return useCallback(async () => {
    // Sent before the capture, so failed attempts count too.
    trackFeature('share.screenshot', { value: analytics })
    try {
      await window.f1rv.screenshot.captureCard(spec)
      notifications.enqueue('Image copied to clipboard', { variant: 'success' })
    } catch (error) {
      // The error isn't thrown on, so the returned promise still resolves after a failed capture.
      console.error('[share card] could not copy the image:', error)
      notifications.enqueue("Couldn't copy the image. Please try again.", { variant: 'error' })
    }
  }, [spec, analytics, notifications])
}
