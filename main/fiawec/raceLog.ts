/*
 * Turns one item of the provider's race log into a race control message. `describeRaceLogItem`
 * asks `wordingOf` for a text and an optional colour, which depend on the item's type, and then
 * settles what is missing: the neutral colour, an empty id, a null time or lap. Driver swaps and
 * weather have helpers that leave out whatever the item doesn't tell. Nothing is kept between
 * calls.
 */
import type { FIAWECRaceControlMessage } from '../../shared/fiawec/state.ts'
import { formatFIAWECTime } from '../../shared/fiawec/timeText.ts'
import { findDriver } from './crew.ts'
import type { GriiipParticipant, GriiipRaceLogItem } from './providerRecords.ts'

type Wording = readonly [text: string, color?: string]

const NEUTRAL = '#3a3a3a'
const GREEN = '#2ecc71'
const YELLOW = '#f5c518'
const CHEQUERED: Wording = ['Chequered flag', '#6b7280']

/**
 * The key type is `unknown` so that whatever the provider sends as a flag can be looked up without
 * a cast.
 */
const FLAG_WORDINGS = new Map<unknown, Wording>([
  ['Green', ['Green flag', GREEN]],
  ['Chequered', CHEQUERED],
  ['Checkered', CHEQUERED],
  ['Yellow', ['Yellow flag', YELLOW]],
  ['Red', ['Red flag', '#e2231a']],
  ['FullYellow', ['Full course yellow', YELLOW]],
  ['SafetyCar', ['Safety car', YELLOW]],
  ['VirtualSafetyCar', ['Virtual safety car', YELLOW]],
])

/** `participant` is the car that the item is about, if there is one. */
export function describeRaceLogItem(
  item: GriiipRaceLogItem,
  participant: GriiipParticipant | undefined,
): FIAWECRaceControlMessage {
  const [text, backgroundColor = NEUTRAL] = wordingOf(item, participant)
  // Trimming removes the space that an empty tag or lap time leaves at an end: a pit entry without
  // a car number comes as " pit entry".
  return {
    id: item.raceLogItemId ?? '',
    text: String(text).trim(),
    backgroundColor,
    dayTime: item.ts ?? null,
    lapNumber: item.lapNumber && item.lapNumber > 0 ? item.lapNumber : null,
    kind: item.type === 'RCMessage' || item.type === 'RaceFlag' ? 'message' : 'event',
  }
}

function wordingOf(item: GriiipRaceLogItem, participant: GriiipParticipant | undefined): Wording {
  // Car number 0 still gives "#0", because the check is on the string "0", which is truthy; a
  // missing number gives an empty tag.
  const tag = String(item.carNumber ?? '') && `#${item.carNumber}`
  switch (item.type) {
    case 'RCMessage':
      return [item.text || 'Race control message', '#3b82f6']
    case 'RaceFlag':
      // A flag without an entry keeps its own name, so "Blue" becomes "Blue flag" in the neutral
      // colour.
      return FLAG_WORDINGS.get(item.flag) ?? [item.flag ? `${item.flag} flag` : 'Flag']
    case 'FastestLap': {
      const timeMs = item.lapTimeMillis ?? 0
      return [`${tag} fastest lap ${timeMs > 0 ? formatFIAWECTime(timeMs) : ''}`, '#b026ff']
    }
    case 'PitIn':
      return [`${tag} pit entry`, '#f5a623']
    case 'PitOut':
      return [`${tag} pit exit`, GREEN]
    case 'DriverSwap':
      return [`${tag} ${driverSwapText(item, participant)}`]
    case 'Overtake':
      return [`${tag} overtake`]
    case 'WeatherUpdate':
      return [weatherText(item)]
    default:
      // Splits a type at each step from a small to a capital letter: "TrackLimits" reads "Track
      // Limits".
      return [`${tag} ${String(item.type ?? '').replace(/([a-z])([A-Z])/g, '$1 $2')}`]
  }
}

function driverSwapText(item: GriiipRaceLogItem, participant?: GriiipParticipant): string {
  const [previous, next] = [item.previousDriverId, item.newDriverId].map((id) => {
    const driver = findDriver(participant, id)
    return driver?.threeLettersName || driver?.displayName
  })
  // Without a name for the new driver, the previous one isn't told either.
  if (!next) return 'driver change'
  return previous ? `driver change: ${previous} → ${next}` : `driver change to ${next}`
}

function weatherText({ sky, temperature, trackTemperature }: GriiipRaceLogItem): string {
  // Gives `false` for anything but a number, which the filter below drops together with an empty
  // sky. Zero degrees stays, as "air 0.0°C".
  const degrees = (of: string, celsius: unknown) =>
    typeof celsius === 'number' && `${of} ${celsius.toFixed(1)}°C`
  const parts = [
    String(sky ?? '').toLowerCase(),
    degrees('air', temperature),
    degrees('track', trackTemperature),
  ].filter(Boolean)
  return parts.length > 0 ? `Weather: ${parts.join(', ')}` : 'Weather update'
}
