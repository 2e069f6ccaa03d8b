/*
 * Turns the feed's race control messages into coloured rows for display and narrows them by the
 * user's settings. Reading comes first: each message is enhanced, then classified, and its
 * category and flag decide the colour and kind of the row. Filtering works on the finished
 * entries, because it needs the category that reading worked out.
 */
import { blue, green, grey, orange, red, yellow } from '@mui/material/colors'
import type { Config } from '../../../shared/config/config.ts'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import {
  effectiveRaceControlCategory,
  enhanceRaceControlMessage,
} from '../../../shared/liveTiming/raceControl.ts'
import { RaceControlMessageSubCategory as Category } from '../../../shared/liveTiming/raceControlCategories.ts'
import type { RaceControlMessage } from '../../../shared/liveTiming/state.ts'
import { withZone } from '../../components/timing/trackTime.ts'
import type { RaceControlRow } from '../../components/timing-window/race-control/RaceControlMessageItem.tsx'

/**
 * The id is the message's index in the feed list, not its place among the rows, so it stays the
 * same when other messages are hidden or dropped.
 */
export interface RaceControlEntry extends RaceControlRow {
  /** The message's place in the session's list. */
  readonly id: number
  readonly message: RaceControlMessage
  readonly category: string
}

type Filter = Pick<Config, 'telemetryRCMHideBlueFlags' | 'telemetryRCMFilterTypes'>

const FLAG_COLORS: Readonly<Record<string, string>> = {
  GREEN: green[500],
  CLEAR: green[500],
  ENABLED: green[500],
  OPEN: green[500],
  YELLOW: yellow[500],
  'DOUBLE YELLOW': yellow[700],
  RED: red[500],
  DISABLED: red[500],
  CLOSED: red[500],
  BLUE: blue[500],
}

const MESSAGE_COLORS: Readonly<Record<string, string>> = {
  [Category.SafetyCar]: orange[500],
  [Category.VirtualSafetyCar]: orange[300],
  [Category.MedicalCar]: orange[500],
}

const EVENT_COLORS: Readonly<Record<string, string>> = {
  [Category.TimePenalty]: red[500],
  [Category.StopGoPenalty]: red[500],
  [Category.DriveThroughPenalty]: red[500],
  [Category.Reprimand]: red[500],
  [Category.IncidentUnderInvestigation]: orange[500],
  [Category.IncidentInvestigationAfterSession]: orange[500],
  [Category.IncidentNoted]: yellow[700],
  [Category.CarStopped]: yellow[700],
  [Category.IncidentNoFurtherAction]: green[500],
  [Category.IncidentNoFurtherInvestigation]: green[500],
  [Category.TimePenaltyServed]: green[500],
  [Category.LapTimeReinstated]: green[500],
  [Category.LapTimeDeleted]: grey[500],
  [Category.TrackLimits]: grey[500],
  [Category.OffTrackAndContinued]: grey[500],
  [Category.SpunAndContinued]: grey[500],
  [Category.MissedApex]: grey[500],
  [Category.CarEvent]: grey[500],
}

/** The feed's messages, newest first. */
export function readRaceControlEntries(
  messages: FeedList<RaceControlMessage> | undefined,
): RaceControlEntry[] {
  // Integer keys are enumerated in ascending order, so reversing puts the newest first. Messages
  // without text are left out, but the others keep their own index: of messages 0, 1 and 2 with no
  // text in 1, the result has ids 2 and 0.
  return Object.entries(messages ?? {})
    .flatMap(([index, message]) => (message?.Message ? readEntry(Number(index), message) : []))
    .reverse()
}

/** An empty list of categories lets all of them pass. */
export function filterEntries(entries: readonly RaceControlEntry[], filter: Filter) {
  const categories = filter.telemetryRCMFilterTypes
  // An entry has to pass both tests. Hidden blue flags stay hidden even when the chosen categories
  // include flags.
  return entries.filter(
    (entry) =>
      !(filter.telemetryRCMHideBlueFlags && isBlueFlag(entry)) &&
      (categories.length === 0 || categories.includes(entry.category)),
  )
}

/** The classifier also gives the flag "BLUE" to the message about blue head padding. */
function isBlueFlag({ message, category }: RaceControlEntry): boolean {
  return category === Category.Flag && message.Flag === 'BLUE'
}

function readEntry(id: number, sent: RaceControlMessage): RaceControlEntry {
  const message = enhanceRaceControlMessage(sent)
  // The fallback keeps the category a string, so that a message the classifier can't place can
  // still be chosen in the filter.
  const category = effectiveRaceControlCategory(message) ?? Category.Other
  // A message scoped to a driver counts as an event even when its category has no event colour.
  const isEvent = category in EVENT_COLORS || message.Scope === 'Driver'
  // The first table that knows the category wins, so the flag decides the colour only when neither
  // of the first two does. A message with no match at all has no colour.
  const color =
    EVENT_COLORS[category] ?? MESSAGE_COLORS[category] ?? FLAG_COLORS[message.Flag ?? '']
  return {
    id,
    message,
    category,
    color,
    kind: isEvent ? 'event' : 'message',
    text: message.Message ?? '',
    timestamp: message.Utc && withZone(message.Utc),
    lap: message.Lap,
  }
}
