import { useRef } from 'react'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useSound } from '../../main_window/kit/useSound.ts'
import notificationSound from './notification.ogg?inline'
import type { RaceControlEntry } from './raceControlEntries.ts'

const QUIET_MS = 1500

/** Sounds when the session gains a message that is shown; never for the first list or a changed filter. */
export function useNewMessageSound(
  all: readonly RaceControlEntry[],
  shown: readonly RaceControlEntry[],
): void {
  const isEnabled = useConfig().config.telemetryRCMAudioNotificationEnabled
  const [play] = useSound(notificationSound, { volume: 0.5 })
  const playedAt = useRef(-Infinity)

  useChangeEffect(all[0]?.id ?? -1, (previousId) => {
    const hasNews = (shown[0]?.id ?? -1) > previousId
    if (!isEnabled || !hasNews || Date.now() - playedAt.current < QUIET_MS) return
    playedAt.current = Date.now()
    play()
  })
}
