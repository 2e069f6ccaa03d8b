/*
 * Reduces race control's messages and the current track status to three lookup functions, which
 * the map layers call with a sector or zone number. Messages are replayed from oldest to newest,
 * so a later one overrides what an earlier one said; the lookups then just read the result. A
 * state of the whole track takes precedence over the flags of single sectors, while DRS and
 * straight mode depend on the messages alone.
 */
import type { RaceControlMessage, TrackStatus } from '../../../shared/liveTiming/state.ts'
import { getTrackStatusCode, TrackStatusCode } from '../timing/TrackStatusBadge.tsx'

export type MarshallingState =
  | 'clear'
  | 'yellow'
  | 'doubleYellow'
  | 'virtualSafetyCar'
  | 'safetyCar'
  | 'safetyCarEnding'
  | 'red'
export type DrsState = 'drsUnknown' | 'drsEnabled' | 'drsDisabled'
export type StraightModeState = 'normalGrip' | 'lowGrip' | 'straightModeDisabled'

/** The state of each sector and zone, by the number that race control calls it. */
export interface LayerStates {
  readonly marshallingSector: (number: number) => MarshallingState
  readonly drsZone: (number: number) => DrsState
  readonly straightModeZone: (number: number) => StraightModeState
}

type Wordings<State> = readonly (readonly [wording: RegExp, state: State])[]

const DRS_WORDINGS: Wordings<DrsState> = [
  [/^DRS ENABLED/i, 'drsEnabled'],
  [/^DRS DISABLED/i, 'drsDisabled'],
]

/**
 * The first pattern that matches decides, so the order counts: a text with both "ENABLED" and "LOW
 * GRIP" gives `lowGrip`, because that pattern is tried before the one for `ENABLED`.
 */
const STRAIGHT_MODE_WORDINGS: Wordings<StraightModeState> = [
  [/^STRAIGHT (LINE )?MODE.*DISABLED/i, 'straightModeDisabled'],
  [/^STRAIGHT (LINE )?MODE.*LOW GRIP/i, 'lowGrip'],
  [/^STRAIGHT (LINE )?MODE.*(NORMAL GRIP|ENABLED)/i, 'normalGrip'],
]

/** `messages` are race control's, oldest first. */
export function getLayerStates(
  messages: readonly RaceControlMessage[],
  trackStatus: TrackStatus | undefined,
): LayerStates {
  const everywhere = getTrackWideState(messages, trackStatus)
  const flags = getSectorFlags(messages)
  return {
    marshallingSector: (number) => everywhere ?? flags.get(number) ?? 'clear',
    drsZone: followZones(messages, DRS_WORDINGS, 'drsUnknown'),
    straightModeZone: followZones(messages, STRAIGHT_MODE_WORDINGS, 'normalGrip'),
  }
}

/**
 * Returns undefined when the status says nothing that overrides the sectors; the caller then falls
 * back to the flags.
 */
function getTrackWideState(
  messages: readonly RaceControlMessage[],
  trackStatus: TrackStatus | undefined,
): MarshallingState | undefined {
  switch (getTrackStatusCode(trackStatus)) {
    case TrackStatusCode.RED:
      return 'red'
    case TrackStatusCode.VSC_DEPLOYED:
      return 'virtualSafetyCar'
    case TrackStatusCode.VSC_ENDING:
      return 'safetyCarEnding'
    case TrackStatusCode.SAFETY_CAR: {
      // The track status has no code for the last lap behind the safety car.
      const latest = messages.findLast(({ Message = '' }) =>
        /^SAFETY CAR (DEPLOYED|IN THIS LAP)/i.test(Message),
      )
      // A deployment that follows an earlier "IN THIS LAP" is the latest match, so the state
      // returns to `safetyCar`. With no matching message the empty text fails the test, which also
      // gives `safetyCar`.
      return /IN THIS LAP/i.test(latest?.Message ?? '') ? 'safetyCarEnding' : 'safetyCar'
    }
    default:
      return undefined
  }
}

function getSectorFlags(messages: readonly RaceControlMessage[]): Map<number, MarshallingState> {
  const flags = new Map<number, MarshallingState>()
  for (const { Flag, Scope, Sector } of messages) {
    // Relies on the order of the messages: only flags shown before this one are dropped.
    if (Scope === 'Track' && Flag === 'CLEAR') flags.clear()
    if (Sector === undefined) continue
    // The map holds only sectors under a flag. YELLOW, DOUBLE YELLOW and then CLEAR for sector 5
    // leave no entry for 5, which the lookup reads as `clear`.
    if (Flag === 'YELLOW') flags.set(Sector, 'yellow')
    else if (Flag === 'DOUBLE YELLOW') flags.set(Sector, 'doubleYellow')
    else if (Flag === 'CLEAR' || Flag === 'GREEN') flags.delete(Sector)
  }
  return flags
}

function followZones<State>(
  messages: readonly RaceControlMessage[],
  wordings: Wordings<State>,
  initial: State,
): (zone: number) => State {
  let ofAll = initial
  const byZone = new Map<number, State>()
  for (const { Message = '' } of messages) {
    const state = wordings.find(([wording]) => wording.test(Message))?.[1]
    if (!state) continue
    // "ZONES 1, 2 AND 3" captures "1, 2 AND 3" and yields 1, 2 and 3. Without a number after the
    // word, `zones` is undefined and the message counts for all zones.
    const zones = /ZONES? ((?:\d+|, | AND )+)/i.exec(Message)?.[1]?.match(/\d+/g)
    for (const zone of zones ?? []) byZone.set(Number(zone), state)
    if (zones) continue
    // Zones set one by one must be forgotten here, or their older states would hide the newer
    // general one.
    ofAll = state
    byZone.clear()
  }
  return (zone) => byZone.get(zone) ?? ofAll
}
