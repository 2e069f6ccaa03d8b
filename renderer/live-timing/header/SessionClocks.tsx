/*
 * Two header clocks that read the same series clock at different steps: the remaining time of the
 * session and the time of day at the track. Both go through `usePlayheadTime`, which rounds the
 * clock's time down to a whole step.
 */
import { getCurrentTime, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { ExtrapolatedClock } from '../../../shared/liveTiming/state.ts'
import { SessionCountdown } from '../../components/timing/SessionCountdown.tsx'
import { useClockReading } from '../../components/timing/useClockReading.ts'
import { HeaderStat } from '../../components/timing-window/header/HeaderStat.tsx'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'

/** Fine enough that the countdown, whose seconds begin anywhere, looks even. */
const COUNTDOWN_STEP_MS = 100

export function RemainingTime(props: { clock: SeriesClock; extrapolatedClock: ExtrapolatedClock }) {
  const currentTime = usePlayheadTime(props.clock, COUNTDOWN_STEP_MS)
  return (
    <HeaderStat
      large
      title="Remaining"
      minWidth="6ch"
      value={
        <SessionCountdown extrapolatedClock={props.extrapolatedClock} currentTime={currentTime} />
      }
    />
  )
}

export function TrackTime({ clock, timeZone }: { clock: SeriesClock; timeZone: string }) {
  const currentTime = usePlayheadTime(clock, 1000)
  // Without a reading there is no date to format, so the whole stat is left out.
  if (currentTime === undefined) return null
  return (
    <HeaderStat
      title="Track time"
      value={
        <TimestampDisplay
          timestamp={new Date(currentTime)}
          timeZone={timeZone}
          showDate={false}
          disableTooltip
        />
      }
    />
  )
}

/**
 * Rounding down keeps the reading equal within a step: 12,345 ms reads as 12,300 at a step of 100
 * and as 12,000 at 1000. An undefined time is passed on as it is.
 */
function usePlayheadTime(clock: SeriesClock, stepMs: number): number | undefined {
  return useClockReading(() => {
    const time = getCurrentTime(clock)
    return time && Math.floor(time / stepMs) * stepMs
  })
}
