import { notNull } from '../../../../shared/notNull.ts'
import type { Remover } from '../../../../shared/remover.ts'
import {
  isAlignmentAccepted,
  MIN_ALIGNMENT_LAPS,
  MIN_CIRCUIT_TURNS,
  searchCircuitAlignment,
} from '../../../../shared/telemetry/alignmentSearch.ts'
import type { CircuitGeometry } from '../../../../shared/telemetry/circuitCorners.ts'
import type { CircuitCorners, LoadedLap } from '../../../../shared/telemetry/cornerConsensus.ts'
import { buildCornerConsensus, loadedLapOf } from '../../../../shared/telemetry/cornerConsensus.ts'
import type { CleanLap } from '../../../../shared/telemetry/lapSets.ts'
import {
  cleanLapCandidates,
  fastestFirst,
  lapSetKey,
  newestFirst,
  pickLapSet,
} from '../../../../shared/telemetry/lapSets.ts'
import type { LapTrace } from '../../../../shared/telemetry/lapTrace.ts'
import type { DriverLaps } from '../../../../shared/telemetry/queries.ts'

type SurveyFindings = Pick<CircuitCorners, 'alignment' | 'consensus'>
type RequestTrace = (driverNumber: string, lap: number) => Promise<LapTrace | undefined>

const MOST_ATTEMPTS = 12
const LAPS_BETWEEN_LATE_ATTEMPTS = 24
const LAPS_BETWEEN_REFRESHES = 20

/**
 * Learns from one session's clean laps where they lie against the circuit's turns, and how the field
 * takes each turn. It searches the fastest laps until it accepts an alignment, and from then on only
 * refreshes the consensus from the newest laps.
 */
export class CornerSurvey {
  #findings: SurveyFindings = { consensus: [] }
  #onChange?: () => void
  #isBusy = false
  #attempts = 0
  #lastSetKey?: string
  /** How many clean laps there were at the last attempt or refresh that counted. */
  #lastCleanCount = 0

  readonly getFindings = () => this.#findings

  /** A survey has one listener at a time. */
  readonly subscribe = (onChange: () => void): Remover => {
    this.#onChange = onChange
    return () => {
      this.#onChange = undefined
    }
  }

  /** Works through a new set of laps if one is due. */
  async update(
    drivers: readonly DriverLaps[],
    geometry: CircuitGeometry,
    requestTrace: RequestTrace,
  ): Promise<void> {
    if (this.#isBusy || geometry.markers.length < MIN_CIRCUIT_TURNS) return
    const clean = cleanLapCandidates(drivers)
    const set = this.#pickDueSet(clean)
    const setKey = lapSetKey(set)
    if (set.length === 0 || setKey === this.#lastSetKey) return

    this.#isBusy = true
    try {
      const loads = set.map(({ driverNumber, lap }) =>
        requestTrace(driverNumber, lap).then(loadedLapOf),
      )
      const laps = (await Promise.all(loads)).filter(notNull)
      // A set whose load failed isn't remembered, so that the next update tries it again.
      const hasLoaded = laps.length >= Math.min(set.length, MIN_ALIGNMENT_LAPS)
      if (hasLoaded) this.#lastSetKey = setKey
      if (laps.length >= MIN_ALIGNMENT_LAPS) {
        this.#attempts++
        this.#lastCleanCount = clean.length
      }
      this.#learnFrom(laps, geometry)
    } finally {
      this.#isBusy = false
    }
  }

  #pickDueSet(clean: readonly CleanLap[]): CleanLap[] {
    const newLaps = clean.length - this.#lastCleanCount
    if (this.#findings.alignment) {
      return newLaps >= LAPS_BETWEEN_REFRESHES ? pickLapSet(clean.toSorted(newestFirst)) : []
    }
    const isDue = this.#attempts < MOST_ATTEMPTS || newLaps >= LAPS_BETWEEN_LATE_ATTEMPTS
    return isDue ? pickLapSet(clean.toSorted(fastestFirst)) : []
  }

  #learnFrom(laps: readonly LoadedLap[], geometry: CircuitGeometry): void {
    const alignment = this.#findings.alignment ?? findAlignment(laps, geometry)
    const consensus = buildCornerConsensus(laps, { ...geometry, alignment })
    if (consensus.length > 0 || alignment !== this.#findings.alignment) {
      this.#findings = { alignment, consensus }
      this.#onChange?.()
    }
  }
}

function findAlignment(laps: readonly LoadedLap[], { markers, lapMetres }: CircuitGeometry) {
  const apexLists = laps.map(({ apexes }) => apexes)
  const metres = lapMetres ?? laps[0]?.resampled.lapLength ?? 0
  const found = searchCircuitAlignment(apexLists, markers, metres)
  return found && isAlignmentAccepted(found) ? found : undefined
}
