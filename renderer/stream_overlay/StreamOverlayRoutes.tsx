/*
 * Maps the overlay's routes to its pages and feeds them with polled live timing. Each page polls
 * the state for itself, so only the page on screen sends requests. The timing page and the clock
 * page also combine that state with a separately polled clock into the session progress, which
 * their components take as props. An unknown route draws nothing.
 */
import { useMemo } from 'react'
import { Route, Routes } from 'react-router'
import { listEntries } from '../../shared/liveTiming/feedList.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { ClockLapCounter } from './ClockLapCounter.tsx'
import { OverlaySessionHeader } from './OverlaySessionHeader.tsx'
import { useLiveTimingCurrentTime, usePolledClock, usePolledState } from './polling.ts'
import type { SessionProgress } from './sessionProgress.tsx'
import { selectColumns } from './towers/columns.ts'
import { OverlayTimingTable } from './towers/OverlayTimingTable.tsx'
import { TimingTower } from './towers/TimingTower.tsx'

export function StreamOverlayRoutes() {
  return (
    <Routes>
      <Route path="/" element={<OverlayTimingPage />} />
      <Route path="/p1/timing-tower" element={<TimingTowerPage />} />
      <Route path="/p1/clock-lap-counter" element={<ClockLapCounterPage />} />
      <Route path="*" element={null} />
    </Routes>
  )
}

function OverlayTimingPage() {
  const state = usePolledState()
  const progress = useSessionProgress(state)
  // Read once, on mount, from the query of the page and not from the router's route. The stable
  // array lets the memoised table skip the renders that the clock causes.
  const columns = useMemo(() => selectColumns(location.search), [])
  return (
    <>
      <OverlaySessionHeader {...progress} qualifyingPart={getQualifyingPart(state)} />
      {state && <OverlayTimingTable state={state} columns={columns} />}
    </>
  )
}

function TimingTowerPage() {
  const state = usePolledState()
  return state ? <TimingTower state={state} /> : 'Loading...'
}

function ClockLapCounterPage() {
  return <ClockLapCounter {...useSessionProgress(usePolledState())} />
}

/**
 * Ties the calling page to the clock, so it renders again as time moves on, with a new object each
 * time.
 */
function useSessionProgress(state: F1LiveTimingState | undefined): SessionProgress {
  return {
    extrapolatedClock: state?.ExtrapolatedClock,
    lapCount: state?.LapCount,
    sessionInfo: state?.SessionInfo,
    sessionStatus: state?.SessionStatus,
    currentTime: useLiveTimingCurrentTime(usePolledClock()),
  }
}

/**
 * The last entry of the series counts as the current part: entries for 1 and 2 give 2.
 */
function getQualifyingPart(state: F1LiveTimingState | undefined): number | undefined {
  if (state?.SessionInfo?.Type !== 'Qualifying') return undefined
  return listEntries(state.SessionData?.Series).at(-1)?.QualifyingPart
}
