/*
 * Builds the notice for one resolved side whose lap turns out to be a pit lap. The text shows
 * display numbers, but the action carries the engine's number, which is what a lap selection
 * stores.
 */
import type { LapOption } from '../lapVocabulary.ts'
import { findLapOption } from './lapOptions.ts'
import type { ResolvedSide } from './lapSelection.ts'

export interface PitLapNotice {
  readonly text: string
  readonly action?: { readonly label: string; readonly lap: number }
}

export const LAP_MODE_LABELS = { current: 'Current lap', same: 'Same lap' } as const

/** Warns when a rule, and not the user, has picked a pit lap, and offers the nearest normal one. */
export function buildPitLapNotice(
  { mode, lap, car }: ResolvedSide,
  driverLabel: string,
): PitLapNotice | undefined {
  const picked = findLapOption(car?.options, lap)
  // Past this check the mode is `same` or `current`, the two that have a label.
  if (mode === 'fixed' || !car || !picked?.pit) return undefined

  const distanceTo = (option: LapOption) => Math.abs(option.lap - picked.lap)
  // The running lap is no alternative. On a tie the later lap wins: for lap 2, lap 3 comes before
  // lap 1.
  const [alternative] = car.options
    .filter((option) => !option.pit && option.lap !== car.open?.lap)
    .sort((a, b) => distanceTo(a) - distanceTo(b) || b.lap - a.lap)
  return {
    text: `${LAP_MODE_LABELS[mode]} picked lap ${picked.displayLap}, which is ${driverLabel}'s ${picked.pit} lap. Pit laps cover a different distance, so the traces won't line up.`,
    action: alternative && {
      label: `Use lap ${alternative.displayLap} instead`,
      lap: alternative.lap,
    },
  }
}
