import { expect } from 'vitest'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../shared/liveTiming/stints.ts'
import { STINT_BEAT_MS } from '../../weekend/session/feed/stintTopic.ts'
import { lapTimeText } from '../../weekend/session/texts.ts'
import type { Truth } from '../../weekend/session/truth.ts'
import type { WeekendControl } from '../../weekend/weekend.ts'

// A race as the timing state has it and as the weekend knows it, in one form that can be compared.

/** By this long after a pit exit, the feed has corrected a compound that it named wrongly. */
const TYRES_SETTLE_MS = 55_000

/** The truth of a race, without the tyres that the feed may not have caught up with yet. */
export async function getSettledTruth(control: WeekendControl, sessionMs?: number): Promise<Truth> {
  const truth = await control.getTruth(sessionMs, 'race')
  const lastBeat = await control.getTruth(truth.sessionMs - STINT_BEAT_MS, 'race')
  const earlier = await control.getTruth(truth.sessionMs - TYRES_SETTLE_MS, 'race')
  const cars = truth.cars.map((car) => {
    const [atBeat, before] = [lastBeat, earlier].map(({ cars }) =>
      cars.find(({ number }) => number === car.number),
    )
    const hasStopped = before?.inPit || before?.pitStops !== car.pitStops
    return hasStopped || atBeat?.laps !== car.laps ? { ...car, tyres: undefined } : car
  })
  return { ...truth, cars }
}

export function raceInState(state: F1LiveTimingState) {
  const cars = Object.entries(state.TimingData?.Lines ?? {}).map(([number, line]) => ({
    number,
    position: Number(line.Position),
    laps: line.NumberOfLaps ?? 0,
    lastLap: line.LastLapTime?.Value || undefined,
    pitStops: line.NumberOfPitStops ?? 0,
    compound: countedStintsOf(state, number).at(-1)?.Compound,
  }))
  return {
    status: state.SessionStatus?.Status,
    lap: state.LapCount?.CurrentLap,
    cars: cars.sort((a, b) => a.position - b.position),
  }
}

export function raceInTruth({ status, lap, cars }: Truth): ReturnType<typeof raceInState> {
  return {
    status,
    lap,
    cars: cars.map(({ number, position, laps, lastLapMs, pitStops, tyres }) => ({
      number,
      position,
      laps,
      // The feed has no time for the first lap.
      lastLap: lastLapMs === undefined || laps === 1 ? undefined : lapTimeText(lastLapMs),
      pitStops,
      compound: tyres?.compound ?? expect.any(String),
    })),
  }
}
