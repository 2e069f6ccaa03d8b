/*
 * Holds the ordered table that gives a race control message its subcategory and, for some
 * messages, a flag, scope or category. `enhanceRaceControlMessage` tries the rules from the top,
 * stops at the first match, and spreads what that rule's `enhance` returns for the same text over
 * the message. A narrow pattern therefore has to stand ahead of a wider one that fits the same
 * text: VIRTUAL SAFETY CAR before SAFETY CAR, PENALTY SERVED before TIME PENALTY. The table is
 * built as the module loads, by the small helpers that follow it.
 */
import { RaceControlMessageSubCategory as Sub } from './raceControlCategories.ts'
import type { RaceControlMessage } from './state.ts'

/**
 * A field that a rule leaves out keeps the feed's value: a result with just `Flag` touches neither
 * `Scope` nor `Category`.
 */
type Fields = Pick<RaceControlMessage, 'Category' | 'Flag' | 'Scope'>

export interface RaceControlMessageRule {
  /**
   * Asking only for `test` lets the plain object from `inEffect` stand where a regular expression
   * does. The expressions are shared by all messages, so they must not have the `g` or `y` flag:
   * `test` would then start from where the last match ended and could miss a text.
   */
  readonly match: Pick<RegExp, 'test'>
  /**
   * Becomes the message's `SubCategory`, which `effectiveRaceControlCategory` prefers to the
   * feed's `Category`.
   */
  readonly subCategory: Sub
  /** The fields that replace the feed's own. */
  readonly enhance?: (text: string) => Fields
}

/**
 * Called before `flagByWord` appears in the file, which works because function declarations are
 * hoisted; as a `const` arrow function it would throw while the module loads. DISABLED doesn't
 * contain ENABLED, so "DRS DISABLED" finds no word and gets the fallback.
 */
const enabledOrDisabled = flagByWord(['ENABLED'], 'DISABLED')
/**
 * The pit exit and pit entry patterns need OPEN or CLOSED in the text, so the fallback is reached
 * only by texts that say CLOSED.
 */
const openOrClosed = flagByWord(['OPEN'], 'CLOSED')

/** The first rule that matches wins, so the order matters. */
export const raceControlMessageRules: readonly RaceControlMessageRule[] = [
  rule(/DRS/i, Sub.Drs, enabledOrDisabled),
  rule(/^STRAIGHT (LINE )?MODE/i, Sub.StraightLineMode, (text) => ({
    Scope: 'Track',
    Flag: /DISABLED|(NORMAL|LOW) GRIP/i.exec(text)?.[0] ?? 'UNKNOWN',
  })),
  rule(/^OVERTAKE/i, Sub.OvertakeMode, enabledOrDisabled),
  rule(/SESSION TEMPERATURES:|AIR TEMPERATURE/i, Sub.SessionTemperatures),
  rule(/RECOVERY VEHICLE/i, Sub.RecoveryVehicle),
  rule(/THROUGH (THE )?PIT LANE/i, Sub.CarsThroughPitLane),
  rule(/PIT LANE (ENTRY )?CLEAR/i, Sub.PitLaneClear),
  rule(/MARSHALS ON TRACK/i, Sub.MarshalsOnTrack),
  rule(/GROUNDHOGS ON TRACK|HUNGRY GEESE FEEDING/i, Sub.AnimalsOnTrack),
  rule(/RAIN LIGHTS ON/i, Sub.RainLights),
  rule(/EXTRA FORMATION LAP/i, Sub.ExtraFormationLap),
  rule(/WILL BE EXTENDED BY/i, Sub.SessionExtended),
  rule(/PASS HOLDERS/i, Sub.PassHolders),
  rule(/DEBRIS|BARRIER REPAIR|TRACK REPAIR|TRACK CLEANING/i, Sub.TrackRepair),
  rule(/BEYOND TRACK LIMITS|YELLOW LINE/i, Sub.TrackLimits),
  rule(/YELLOW IN PIT\s?LANE/i, Sub.Flag, (text) => ({
    Scope: 'PitLane',
    Flag: /DOUBLE/i.test(text) ? 'DOUBLE YELLOW' : 'YELLOW',
  })),
  rule(/AWNINGS .*(ALLOWED|USED)/i, Sub.AwningsAllowed),
  rule(
    /USE OF (INTERMEDIATE|WET)( WEATHER)? TYRES IS MANDATORY/i,
    Sub.MandatoryTireCompound,
    flagByWord(['INTERMEDIATE'], 'WET'),
  ),
  rule(/ORDER FOR RESTART:/i, Sub.RestartOrder),
  rule(/CORRECTION/i, Sub.Correction),
  rule(
    /(BLUE|PINK) HEAD PADDING MATERIAL MUST BE USED/i,
    Sub.PaddingMaterial,
    flagByWord(['LIGHT BLUE', 'BLUE'], 'PINK'),
  ),
  rule(/ .* NOTED/i, Sub.IncidentNoted),
  rule(/(INCIDENTS?|FIA STEWARDS:)( .*)? UNDER INVESTIGATION/i, Sub.IncidentUnderInvestigation),
  rule(/ WILL BE INVESTIGATED/i, Sub.IncidentInvestigationAfterSession),
  rule(/(INCIDENTS?|FIA STEWARDS:) .* NO FURTHER ACTION/i, Sub.IncidentNoFurtherAction),
  rule(
    /(INCIDENTS?|FIA STEWARDS:) .* NO (FURTHER )?INVESTIGATION/i,
    Sub.IncidentNoFurtherInvestigation,
  ),
  rule(/PENALTY SERVED/i, Sub.TimePenaltyServed),
  rule(/TIME PENALTY/i, Sub.TimePenalty),
  rule(/NO PRACTICE START/i, Sub.NoPracticeStarts),
  rule(/STOP(\/|-AND-)?GO PENALTY/i, Sub.StopGoPenalty),
  rule(/DRIVE THROUGH PENALTY FOR CAR/i, Sub.DriveThroughPenalty),
  rule(/REPRIMAND/i, Sub.Reprimand),
  flagRule(/FIRST CAR TO TAKE THE FLAG/i, 'Track', 'CHEQUERED'),
  flagRule(/BLACK AND ORANGE/i, 'Driver', 'BLACK AND ORANGE'),
  flagRule(/BLACK AND WHITE/i, 'Driver', 'BLACK AND WHITE'),
  flagRule(/^RED FLAG/i, 'Track', 'RED'),
  rule(
    /WILL START AT \d{1,2}:\d{1,2}|START OF .* DELAYED|START(ING)? PROCEDURE SUSPENDED|DELAYED START|\d+ MIN SIGNAL WILL BE SHOWN/i,
    Sub.SessionStartDelayed,
  ),
  rule(/START ABORTED|ABORTED START/i, Sub.SessionStartAborted),
  rule(/REMAINING SESSION DURATION WILL BE/i, Sub.SessionDurationChanged),
  rule(/(LAP| TIME.*|^TIME.*) (DELETED|DISALLOWED)/i, Sub.LapTimeDeleted),
  rule(/(LAP| TIME.*) WILL BE REINSTATED/i, Sub.LapTimeReinstated),
  rule(/LAPPED CARS? MAY NOW OVERTAKE/i, Sub.LappedCarsMayOvertake),
  rule(/LAPPED CARS WILL NOT BE ALLOWED TO OVERTAKE/i, Sub.LappedCarsMayNotOvertake),
  rule(/NORMAL GRIP (CONDITIONS|DELTA)/i, Sub.NormalGripConditions),
  rule(/OFF TRACK AND CONTINUED/i, Sub.OffTrackAndContinued),
  rule(/SPUN AND CONTINUED/i, Sub.SpunAndContinued),
  rule(/MISSED THE (APEX OF TURN|.*CHICANE)/i, Sub.MissedApex),
  rule(/CARS? .* STOPPED (AT|ON|NEAR|AND CONTINUED)/i, Sub.CarStopped),
  rule(/VIRTUAL SAFETY CAR|^VSC (DEPLOYED|ENDING)/i, Sub.VirtualSafetyCar),
  rule(/SAFETY CAR/i, Sub.SafetyCar),
  rule(/MEDICAL CAR/i, Sub.MedicalCar),
  rule(/\b(STANDING|ROLLING) START/i, Sub.RaceStartProcedure),
  rule(/TRACK TEST COMPLETED/i, Sub.TrackTestCompleted),
  rule(/TRACK SURFACE SLIPPERY/i, Sub.TrackSurfaceSlippery),
  rule(/LOW GRIP (CONDITIONS|DELTA)/i, Sub.LowGripConditions),
  rule(/CLIMATIC|WEATHER RADAR|WEATHER SITUATION/i, Sub.ClimaticConditions),
  rule(/WET TRACK|RISK OF RAIN/i, Sub.Weather),
  rule(
    inEffect(/^GREEN LIGHT - PIT EXIT OPEN$|PIT( LANE)? EXIT CLOSED/i),
    Sub.PitExit,
    openOrClosed,
  ),
  rule(inEffect(/PIT( LANE)? ENTRY (OPEN|CLOSED)/i), Sub.PitEntry, openOrClosed),
  rule(
    /(SESSION|SPRINT|RACE|QUALIFYING|Q[123]) WILL( NOT| NOT BE)? (RESUME|RE-?START)/i,
    Sub.SessionResume,
  ),
  rule(/CANCELLED/i, Sub.SessionCancelled),
]

function rule(
  match: RaceControlMessageRule['match'],
  subCategory: Sub,
  enhance?: RaceControlMessageRule['enhance'],
): RaceControlMessageRule {
  // Without `enhance` the message gets a subcategory and nothing else, since the reader calls it
  // optionally and spreading undefined adds no fields.
  return { match, subCategory, enhance }
}

/**
 * For flags that the pattern alone settles, whatever else the text says. Unlike the rule for
 * yellow in the pit lane, it also replaces the category: "RED FLAG" sent as Other comes out as
 * Flag, with scope Track and flag RED.
 */
function flagRule(match: RegExp, Scope: string, Flag: string): RaceControlMessageRule {
  return rule(match, Sub.Flag, () => ({ Category: 'Flag', Scope, Flag }))
}

/** The flag is the first of `words` that the text holds. */
function flagByWord(words: readonly string[], otherwise: string) {
  // The order of `words` counts where one contains another: "LIGHT BLUE" has to come before
  // "BLUE", or a light blue text would be read as blue. The text is put in upper case because the
  // patterns ignore case, so `words` must be in upper case too.
  return (text: string): Fields => {
    const word = words.find((candidate) => text.toUpperCase().includes(candidate))
    // Only the first space is replaced, enough for "LIGHT BLUE" to become LIGHT_BLUE. The fallback
    // is returned as it is written.
    return { Flag: word?.replace(' ', '_') ?? otherwise }
  }
}

/** Leaves out messages that only announce something for later. */
function inEffect(pattern: RegExp): RaceControlMessageRule['match'] {
  // "PIT EXIT CLOSED AT 14:30" fits the pattern but is turned down for its AT, so the search goes
  // on with the rules after this one.
  return { test: (text) => pattern.test(text) && !/DELAYED|ESTIMATE|NOTIFICATION|AT/i.test(text) }
}
