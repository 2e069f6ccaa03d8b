import { listEntries } from './feedList.ts'
import type { SessionData } from './state.ts'

export enum NeutralisationKind {
  SAFETY_CAR = 'safety-car',
  VIRTUAL_SAFETY_CAR = 'virtual-safety-car',
}

/** In feed time. `toTs` is infinite while the period lasts. */
export interface NeutralisationPeriod {
  readonly kind: NeutralisationKind
  readonly fromTs: number
  readonly toTs: number
}

const KIND_BY_STATUS = new Map([
  ['SCDeployed', NeutralisationKind.SAFETY_CAR],
  ['VSCDeployed', NeutralisationKind.VIRTUAL_SAFETY_CAR],
  ['VSCEnding', NeutralisationKind.VIRTUAL_SAFETY_CAR],
])

/** The session's real and virtual safety cars. `startTime` is the wall-clock time of feed time 0. */
export function neutralisationPeriods(
  statusSeries: SessionData['StatusSeries'],
  startTime: number,
): NeutralisationPeriod[] {
  const periods: NeutralisationPeriod[] = []
  let open: NeutralisationPeriod | undefined
  for (const { Utc = '', TrackStatus } of listEntries(statusSeries)) {
    const ts = Date.parse(Utc) - startTime
    if (!TrackStatus || Number.isNaN(ts)) continue

    const kind = KIND_BY_STATUS.get(TrackStatus)
    if (kind === open?.kind) continue
    if (open) periods.push({ ...open, toTs: ts })
    open = kind && { kind, fromTs: ts, toTs: Number.POSITIVE_INFINITY }
  }
  return open ? [...periods, open] : periods
}
