import { useRef } from 'react'
import { useConfig } from '../../../main_window/kit/useConfig.tsx'
import { useSound } from '../../../main_window/kit/useSound.ts'
import notificationSound from './notification.ogg?inline'

const QUIET_MS = 1500

/** Returns the function that announces a new message: if the user wants it, and once in a burst. */
export function useMessageSound(): () => void {
  const isEnabled = useConfig().config.telemetryRCMAudioNotificationEnabled
  const [play] = useSound(notificationSound, { volume: 0.5 })
  const playedAt = useRef(-Infinity)

  return () => {
    if (!isEnabled || Date.now() - playedAt.current < QUIET_MS) return
    playedAt.current = Date.now()
    play()
  }
}
