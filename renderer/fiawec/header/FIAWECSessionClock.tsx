/*
 * Works out the session clock of the header from the start, the duration and the status of the
 * session. useSessionClock supplies the delayed present, and formatClock turns its distance from
 * the start and the end into text.
 */
import { useEffect, useState } from 'react'
import type { FIAWECSession } from '../../../shared/fiawec/state.ts'
import { zeroPad } from '../../../shared/text.ts'
import { HeaderStat } from '../../components/timing-window/header/HeaderStat.tsx'

const TICK_MS = 1000

/** Counts down to the start, then shows the elapsed and the remaining time, both with the delay. */
export function FIAWECSessionClock(props: { session: FIAWECSession; delayMs: number }) {
  const { liveStatus, startsAt, duration } = props.session
  // Ticks before the start and while the session runs. Once it has started and isn't running, the
  // last value stays.
  const nowTs = useSessionClock(liveStatus.isSessionRunning || !liveStatus.isStarted, props.delayMs)
  // With neither start time known, NaN makes the date invalid and no clock is shown.
  const startTs = new Date(liveStatus.sessionStartTime ?? startsAt ?? Number.NaN).getTime()
  if (Number.isNaN(startTs)) return null

  if (!liveStatus.isStarted) {
    // Drops the hours when they are zero: 243 s reads 04:03, but 7509 s reads 02:05:09.
    const countdown = formatClock(startTs - nowTs).replace(/^00:/, '')
    return <HeaderStat large title="TO START" value={countdown} />
  }
  // Without a known duration the end coincides with the start.
  const endTs = startTs + 1000 * (liveStatus.finalDurationSeconds ?? duration ?? 0)
  return (
    <HeaderStat
      large
      title="Elapsed / remaining"
      value={
        <>
          {formatClock(nowTs - startTs)}
          <small> / {formatClock(endTs - nowTs)}</small>
        </>
      }
    />
  )
}

/** The present less the delay. It stands still while `isRunning` is false. */
function useSessionClock(isRunning: boolean, delayMs: number): number {
  const [nowTs, setNowTs] = useState(() => Date.now() - delayMs)
  useEffect(() => {
    if (!isRunning) return
    const tick = () => setNowTs(Date.now() - delayMs)
    // Without this first call, a changed delay would show up to a second late.
    tick()
    const timer = setInterval(tick, TICK_MS)
    return () => clearInterval(timer)
  }, [isRunning, delayMs])
  return nowTs
}

function formatClock(durationMs: number): string {
  // Negative spans read as zero. Ten seconds after the start, a window 30 s behind has an elapsed
  // time of -20 s and shows 00:00:00.
  const seconds = Math.max(Math.floor(durationMs / 1000), 0)
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
    .map((part) => zeroPad(part))
    .join(':')
}
