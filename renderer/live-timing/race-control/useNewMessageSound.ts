import { useMessageSound } from '../../components/timing-window/race-control/useMessageSound.ts'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'
import type { RaceControlEntry } from './raceControlEntries.ts'

/** Sounds when the session gains a message that is shown; never for the first list or a changed filter. */
export function useNewMessageSound(
  all: readonly RaceControlEntry[],
  shown: readonly RaceControlEntry[],
): void {
  const announce = useMessageSound()
  useChangeEffect(all[0]?.id ?? -1, (previousId) => {
    if ((shown[0]?.id ?? -1) > previousId) announce()
  })
}
