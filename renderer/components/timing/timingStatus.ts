import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import { SessionType } from '../../../shared/liveTiming/sessionInfo.ts'
import { parseLapTime } from '../../../shared/liveTiming/timingValues.ts'
import { useCustomColors } from './customColors.ts'
import { timingHues } from './timingStyle.ts'

export type TimingValueType =
  | 'last-lap-time'
  | 'best-lap-time'
  | 'sector'
  | 'best-sector'
  | 'interval'
  | 'gap-to-leader'

export type TimingStatus = keyof typeof DEFAULT_COLORS

export type CarStatuses = Readonly<Partial<Record<(typeof CAR_STATUSES)[number], boolean>>>

/** A time or a gap as the feed wrote it, with what is known about it and about the car. */
export interface MarkedTimingValue
  extends Readonly<Partial<Record<Exclude<TimingStatus, 'withinDRS'>, boolean>>> {
  readonly type: TimingValueType
  readonly value?: string
  readonly sessionType?: SessionType
}

const DEFAULT_COLORS = {
  personalFastest: timingHues.personalBest[500],
  catching: timingHues.personalBest[500],
  withinDRS: timingHues.personalBest[500],
  overallFastest: timingHues.overallBest[500],
  notImproved: timingHues.notImproved[600],
  inPit: timingHues.pitStatus[500],
  stopped: timingHues.pitStatus[500],
  retired: timingHues.pitStatus[500],
  knockedOut: timingHues.pitStatus[500],
  pitOut: timingHues.pitStatus[800],
  finished: '#fff',
}

export const timingStatusByColorCustomization = {
  [ColorCustomizationType.PERSONAL_BEST]: 'personalFastest',
  [ColorCustomizationType.OVERALL_BEST]: 'overallFastest',
  [ColorCustomizationType.NOT_IMPROVED]: 'notImproved',
  [ColorCustomizationType.STATUS_CATCHING]: 'catching',
  [ColorCustomizationType.STATUS_IN_PIT]: 'inPit',
  [ColorCustomizationType.STATUS_PIT_OUT]: 'pitOut',
  [ColorCustomizationType.STATUS_KNOCKED_OUT]: 'knockedOut',
  [ColorCustomizationType.STATUS_STOPPED]: 'stopped',
  [ColorCustomizationType.STATUS_RETIRED]: 'retired',
  [ColorCustomizationType.STATUS_FINISHED]: 'finished',
  [ColorCustomizationType.STATUS_WITHIN_DRS]: 'withinDRS',
} as const

const STATUS_WORDS = [
  ['retired', 'RETIRED'],
  ['stopped', 'STOP'],
  ['knockedOut', 'KO'],
  ['finished', 'FINISHED'],
  ['inPit', 'IN PIT'],
  ['pitOut', 'PIT OUT'],
] as const

// In both lists the last one that holds gives the colour.
const PACE_MARKS = ['personalFastest', 'overallFastest', 'notImproved'] as const
const CAR_STATUSES = ['inPit', 'pitOut', 'stopped', 'retired', 'knockedOut', 'finished'] as const

/** A longer "lap" was spent in the garage or under a red flag. */
const MAX_SHOWN_SECONDS = 540
const DRS_RANGE_SECONDS = 1

export function useTimingStatusColors(own?: readonly ColorCustomization[]) {
  return useCustomColors<TimingStatus>(DEFAULT_COLORS, timingStatusByColorCustomization, own)
}

/** What a pill says, and the statuses whose colours its background and its text take. */
export function describeTimingValue(marked: MarkedTimingValue) {
  const { type, value, sessionType } = marked
  const seconds = value ? parseLapTime(value) : 0
  const isSector = type === 'sector' || type === 'best-sector'
  const { word, status: carStatus } = describeCarStatus(marked)

  const isWithinDRS =
    isRace(sessionType) && type === 'interval' && seconds !== 0 && seconds <= DRS_RANGE_SECONDS
  // The feed leaves best flags set on empty values.
  const pace = value ? PACE_MARKS.findLast((mark) => marked[mark]) : undefined
  const fill: TimingStatus | undefined = isWithinDRS
    ? 'withinDRS'
    : (carStatus ?? (isSector ? undefined : pace))

  return {
    text: word ?? (isShownTime(value) ? value : isSector ? '' : '—'),
    isWord: word !== undefined,
    fill,
    ink: fill ? undefined : pace,
    isCatchingTinted: Boolean(marked.catching) && !isWithinDRS,
  }
}

export function isShownTime(value: string | undefined): value is string {
  // In a race the leader's gap is the number of the lap.
  return !!value && !value.startsWith('LAP ') && !(parseLapTime(value) > MAX_SHOWN_SECONDS)
}

/** The word for a car's statuses, and the status whose colour goes with it. */
export function describeCarStatus(statuses: CarStatuses) {
  return {
    word: STATUS_WORDS.find(([status]) => statuses[status])?.[1],
    status: CAR_STATUSES.findLast((status) => statuses[status]),
  }
}

export function isRace(sessionType: SessionType | undefined): boolean {
  return sessionType === SessionType.RACE || sessionType === SessionType.SPRINT_RACE
}
