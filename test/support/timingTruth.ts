import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { countedStintsOf } from '../../shared/liveTiming/stints.ts'
import { lapTimeText } from '../../weekend/session/texts.ts'
import type { Truth } from '../../weekend/session/truth.ts'

// A race as the timing state has it and as the weekend knows it, in one form that can be compared.
// Compounds agree only while no car has left the pits within the last minute: the feed names them late.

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
      compound: tyres?.compound,
    })),
  }
}
