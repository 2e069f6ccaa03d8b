import type { ViewSettings } from '../ChartSettingsMenu.tsx'
import type { BySide, CurrentLapSwitch, LapChoice, LapMode, Side } from '../lapVocabulary.ts'
import { bySide, CURRENT_LAP_SWITCH_FRACTIONS, SIDES } from '../lapVocabulary.ts'
import type { CarLaps } from './lapOptions.ts'

/** Which cars and laps a window compares, as its state stores that. Laps are the engine's numbers. */
export interface LapSelection {
  readonly referenceDriverNumber?: string
  readonly comparisonDriverNumber?: string
  readonly referenceLap?: number
  readonly comparisonLap?: number
  /** The reference side takes its car's lap nearest to the comparison lap. On unless set. */
  readonly lockLaps?: boolean
  readonly referenceLapMode?: 'fixed' | 'current'
  readonly comparisonLapMode?: 'fixed' | 'current'
}

/** What one side shows at the moment. */
export interface ResolvedSide {
  readonly driverNumber?: string
  /** Absent when the lap list doesn't name the car. */
  readonly car?: CarLaps
  readonly mode: LapMode
  readonly lap?: number
  readonly currentLap?: number
  /** Only on the reference side. */
  readonly sameLap?: number
}

type SwitchSettings = Pick<ViewSettings, 'currentLapSwitch' | 'currentLapWaitForBoth'>

const PLAUSIBLE_LAP_MS = { min: 30_000, max: 240_000, typical: 90_000 }

export function resolveSides(
  selection: LapSelection,
  cars: readonly CarLaps[],
  settings: SwitchSettings,
): BySide<ResolvedSide> {
  const { lockLaps = true, referenceLapMode = 'fixed', comparisonLapMode = 'fixed' } = selection
  const modes: BySide<LapMode> = {
    reference: lockLaps ? 'same' : referenceLapMode,
    comparison: comparisonLapMode,
  }
  const chosen = bySide((side) => {
    const driverNumber = selection[`${side}DriverNumber`]
    const car = cars.find((one) => one.driverNumber === driverNumber)
    return { driverNumber, car, mode: modes[side] }
  })
  const areBothFollowing = modes.comparison === 'current' && modes.reference !== 'fixed'
  const current = resolveCurrentLaps(
    bySide((side) => chosen[side].car),
    settings.currentLapSwitch,
    settings.currentLapWaitForBoth && areBothFollowing,
  )

  const ownLap = (side: Side) =>
    (modes[side] === 'current' ? current[side] : undefined) ?? selection[`${side}Lap`]
  const sameLap = nearestLap(chosen.reference.car, ownLap('comparison'))
  return {
    comparison: { ...chosen.comparison, currentLap: current.comparison, lap: ownLap('comparison') },
    reference: {
      ...chosen.reference,
      currentLap: current.reference,
      sameLap,
      lap: (lockLaps ? sameLap : undefined) ?? ownLap('reference'),
    },
  }
}

/** The car's lap nearest to `target`, the earlier of two; without a target, its last. */
export function nearestLap(car: CarLaps | undefined, target: number | undefined) {
  const laps = car?.options.map(({ lap }) => lap) ?? []
  if (target === undefined) return laps.at(-1)
  return laps.sort((a, b) => Math.abs(a - target) - Math.abs(b - target))[0]
}

/** The change that moves fixed laps which don't exist, after a seek for example, to ones that do. */
export function snapFixedLaps(sides: BySide<ResolvedSide>): LapSelection | undefined {
  const moves = SIDES.flatMap((side) => {
    const { mode, car, lap } = sides[side]
    const nearest = mode === 'fixed' && lap !== undefined ? nearestLap(car, lap) : undefined
    return nearest === undefined || nearest === lap ? [] : [[`${side}Lap`, nearest]]
  })
  return moves.length > 0 ? Object.fromEntries(moves) : undefined
}

export function selectLap(side: Side, choice: LapChoice): LapSelection {
  if (choice.mode === 'same') return { lockLaps: true, referenceLapMode: 'fixed' }
  return {
    [`${side}LapMode`]: choice.mode,
    ...(choice.mode === 'fixed' && { [`${side}Lap`]: choice.lap }),
    ...(side === 'reference' && { lockLaps: false }),
  }
}

/** With `waitForBoth`, neither side moves on to a new lap before the other one does. */
function resolveCurrentLaps(
  cars: BySide<CarLaps | undefined>,
  switchPoint: CurrentLapSwitch,
  waitForBoth: boolean,
): BySide<number | undefined> {
  const own = bySide((side) => cars[side] && findCurrentLap(cars[side], switchPoint))
  const areBothRunning = SIDES.every((side) => cars[side]?.open)
  if (!waitForBoth || !areBothRunning) return own
  if (own.reference === undefined || own.comparison === undefined) return own

  const lower = Math.min(own.reference, own.comparison)
  return bySide((side) => {
    if (own[side] === lower) return lower
    return cars[side]?.completed.findLast(({ lap }) => lap <= lower)?.lap ?? own[side]
  })
}

function findCurrentLap({ completed, open }: CarLaps, switchPoint: CurrentLapSwitch) {
  const last = completed.at(-1)
  const { min, max, typical } = PLAUSIBLE_LAP_MS
  const lastMs = last ? last.endTs - last.startTs : typical
  const lapMs = lastMs >= min && lastMs <= max ? lastMs : typical
  const thresholdMs = lapMs * CURRENT_LAP_SWITCH_FRACTIONS[switchPoint]
  return open && open.endTs - open.startTs >= thresholdMs ? open.lap : last?.lap
}
