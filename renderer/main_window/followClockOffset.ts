import { setClockOffsetMs } from '../../shared/clockOffset.ts'
import type { Remover } from '../../shared/remover.ts'

/** Keeps the page's clock offset equal to the main process's. */
export function followClockOffset(): Remover {
  let isAnswerWanted = true

  const unsubscribe = window.f1rv.clockOffset.subscribe((offsetMs) => {
    // A change is newer than whatever the request below may still bring.
    isAnswerWanted = false
    setClockOffsetMs(offsetMs)
  })
  window.f1rv.clockOffset.get().then(
    (offsetMs) => {
      if (isAnswerWanted) setClockOffsetMs(offsetMs)
    },
    (error) => console.warn("Couldn't read the clock offset", error),
  )

  return () => {
    isAnswerWanted = false
    unsubscribe()
  }
}
