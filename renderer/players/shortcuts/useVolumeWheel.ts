import { useEffect, useEffectEvent } from 'react'
import { isInsideVolumeControl } from './controlTargets.ts'
import { stepVolume } from './steps.ts'

const VOLUME_PER_NOTCH = 0.05
const UNITS_PER_NOTCH = 100
/** By the event's `deltaMode`: pixels, lines, pages. */
const UNITS_PER_DELTA = [1, 40, 400]
const GESTURE_PAUSE_MS = 200

/** Turns the wheel over a volume control into volume steps. Volumes are fractions: 1 is 100 %. */
export function useVolumeWheel(
  readVolume: () => number | undefined,
  writeVolume: (volume: number) => void,
  maximum = 1,
): void {
  const turn = useEffectEvent((notches: number) => {
    const volume = readVolume()
    if (volume !== undefined) writeVolume(stepVolume(volume, notches * VOLUME_PER_NOTCH, maximum))
  })

  useEffect(() => {
    const countNotches = createNotchCounter()
    function onWheel(event: WheelEvent): void {
      if (!isInsideVolumeControl(event.target)) return
      event.preventDefault()
      event.stopPropagation()
      const notches = countNotches(event)
      if (notches !== 0) turn(notches)
    }
    document.addEventListener('wheel', onWheel, { capture: true, passive: false })
    return () => document.removeEventListener('wheel', onWheel, { capture: true })
  }, [])
}

/** A trackpad sends many small deltas where a wheel sends one: they add up within one gesture. */
function createNotchCounter(): (event: WheelEvent) => number {
  let total = 0
  let lastEventTs = Number.NEGATIVE_INFINITY

  return ({ deltaY, deltaMode }) => {
    const units = -deltaY * (UNITS_PER_DELTA[deltaMode] ?? 1)
    const now = performance.now()
    if (now - lastEventTs > GESTURE_PAUSE_MS || Math.sign(units) !== Math.sign(total)) total = 0
    lastEventTs = now
    total += units
    const notches = Math.trunc(total / UNITS_PER_NOTCH)
    total -= notches * UNITS_PER_NOTCH
    return notches
  }
}
