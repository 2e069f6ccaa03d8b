import { listEntries } from '../../shared/liveTiming/feedList.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'
import { lapTimeText } from '../../weekend/session/texts.ts'
import type { Truth } from '../../weekend/session/truth.ts'

// A race as the timing state has it and as the weekend knows it, in one form that can be compared.

export function raceInState(state: F1LiveTimingState) {
  const cars = Object.entries(state.TimingData?.Lines ?? {}).map(([number, line]) => ({
    number,
    position: Number(line.Position),
    laps: line.NumberOfLaps ?? 0,
    lastLap: line.LastLapTime?.Value || undefined,
    pitStops: line.NumberOfPitStops ?? 0,
    compound: listEntries(state.TimingAppData?.Lines?.[number]?.Stints).at(-1)?.Compound,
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
      lastLap: lastLapMs === undefined ? undefined : lapTimeText(lastLapMs),
      pitStops,
      compound: tyres?.compound,
    })),
  }
}
