import { type FeedList, listEntries } from '../../../../shared/liveTiming/feedList.ts'
import type { RaceControlMessage } from '../../../../shared/liveTiming/state.ts'

export type IncidentStage =
  | 'noted'
  | 'investigated'
  | 'dismissed'
  | 'penalised'
  | 'served'
  | 'other'

/** One message about an incident. */
export interface IncidentStep {
  /** The message's place in the session's list. */
  readonly id: number
  readonly stage: IncidentStage
  readonly label: string
  readonly text: string
  readonly lap?: number
  /** The cars that this message names. */
  readonly driverNumbers: readonly string[]
  /** The penalty that it gives, or that has been served. */
  readonly penalty?: string
}

export interface Incident {
  readonly id: number
  readonly driverNumbers: readonly string[]
  readonly offence?: string
  /** "TURN 4", "LAP 1 TURN 2", "PIT LANE", "Q1". */
  readonly place?: string
  /** Oldest first, and never empty. */
  readonly steps: IncidentStep[]
}

const STEWARDS_BUSINESS = /INCIDENT|STEWARDS|PENALTY|INVESTIGAT|REPRIMAND|\bNOTED\b/

/** The first pattern that matches a ruling decides. */
const RULINGS: readonly (readonly [pattern: RegExp, stage: IncidentStage, label: string])[] = [
  [/PENALTY SERVED/, 'served', 'Penalty served'],
  [/NO FURTHER ACTION/, 'dismissed', 'No further action'],
  [/NO (FURTHER )?INVESTIGATION/, 'dismissed', 'No further investigation'],
  [/WILL BE INVESTIGATED/, 'investigated', 'To be investigated'],
  [/UNDER INVESTIGATION/, 'investigated', 'Under investigation'],
  [/\bNOTED\b/, 'noted', 'Noted'],
  [/REPRIMAND/, 'penalised', 'Reprimand'],
  [/WARNING/, 'penalised', 'Warning'],
  [/DISQUALIFIED/, 'penalised', 'Disqualified'],
  [/PENALTY/, 'penalised', 'Penalty'],
]

/** The session's incidents, newest first, each with the messages that belong to it. */
export function getIncidents(messages: FeedList<RaceControlMessage> | undefined): Incident[] {
  const incidents: Incident[] = []
  for (const [id, { Message = '', Lap }] of listEntries(messages).entries()) {
    const text = Message.toUpperCase()
    if (!STEWARDS_BUSINESS.test(text)) continue

    const { step, offence, place } = readMessage(id, text, Lap)
    const own = { id, driverNumbers: step.driverNumbers, offence, place, steps: [step] }
    const isNew = step.stage === 'noted' && !text.includes('UPDATE:')
    const earlier = isNew ? undefined : findIncident(incidents, own, step)
    if (earlier) earlier.steps.push(step)
    else incidents.push(own)
  }
  return incidents.reverse()
}

/**
 * The newest incident with the message's offence and cars. Where a car has committed the same offence
 * twice, the place or the penalty that the message repeats tells the two apart.
 */
function findIncident(incidents: readonly Incident[], named: Incident, step: IncidentStep) {
  const candidates = incidents.filter(
    ({ offence, driverNumbers }) =>
      (offence === named.offence || !named.offence) &&
      named.driverNumbers.every((driverNumber) => driverNumbers.includes(driverNumber)),
  )
  const atSamePlace = candidates.findLast(({ place }) => place && place === named.place)
  if (named.driverNumbers.length === 0) return atSamePlace ?? candidates.findLast(isAnonymous)

  const awaitsServing = ({ steps }: Incident) =>
    step.stage === 'served' &&
    steps.at(-1)?.stage === 'penalised' &&
    steps.at(-1)?.penalty === step.penalty
  return atSamePlace ?? candidates.findLast(awaitsServing) ?? candidates.at(-1)

  function isAnonymous({ driverNumbers, place }: Incident): boolean {
    return step.stage !== 'other' && driverNumbers.length === 0 && !(place && named.place)
  }
}

/**
 * The ruling is read apart from the offence. The classifier reads the whole text, and so takes an
 * incident about DRS or a yellow line for a message about those.
 */
function readMessage(id: number, text: string, lap: number | undefined) {
  const [ruling = '', ...reasons] = text
    .replace(/FIA STEWARDS:|UPDATE:|CORRECTION:|\(\d\d?:\d\d(:\d\d)?\)/g, '')
    .replace(/PENALTY SERVED [-–]/, 'PENALTY SERVED')
    .split(/ [-–] /)
    .map((part) => part.trim())
  const [, stage = 'other', label = 'Stewards'] =
    RULINGS.find(([pattern]) => pattern.test(ruling)) ?? []
  const cars = /\bCARS? ((?:\d+(?: \(\w+\))?(?:,? AND |, )?)+)/.exec(ruling)?.[1] ?? ''
  const penalty = describePenalty(ruling)
  const step: IncidentStep = {
    id,
    stage,
    label: stage === 'penalised' && penalty ? penalty : label,
    text,
    lap,
    driverNumbers: cars.match(/\b\d+\b/g) ?? [],
    penalty,
  }
  return {
    step,
    offence: reasons.join(' – ') || undefined,
    place: /^(.+?) INCIDENT/.exec(ruling)?.[1],
  }
}

function describePenalty(ruling: string): string | undefined {
  const seconds = /(\d+) SECOND/.exec(ruling)?.[1]
  if (/DRIVE.THROUGH/.test(ruling)) return 'Drive-through'
  if (/STOP.{0,5}GO/.test(ruling)) return seconds ? `${seconds} sec stop-and-go` : 'Stop-and-go'
  return seconds && `${seconds} sec penalty`
}
