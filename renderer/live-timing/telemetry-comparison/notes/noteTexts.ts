/*
 * Turns the rated confidence of a comparison into the sentences the user reads. buildLapNotes
 * gathers warnings about distance and displacement, then milder infos; buildHeaderNotes tells of
 * coverage and pit laps. The builders work independently and return undefined or an empty list
 * when they have nothing to say. Which text appears follows from the reason and level that
 * confidence.ts gave each side, so a change to those rules changes the notes as well.
 */
import type { Units } from '../../../../shared/config/enumerations.ts'
import { notNull } from '../../../../shared/notNull.ts'
import type { ComparisonAnalysis } from '../analysis.ts'
import { formatDistance, formatLapDistance } from '../format.ts'
import type { Side } from '../lapVocabulary.ts'
import { OTHER_SIDE, SIDES } from '../lapVocabulary.ts'
import type { SideConfidence, TelemetryConfidence } from './confidence.ts'

export interface LapNote {
  /**
   * Has to be unique within one list, since the components use it as the React key.
   */
  readonly key: string
  readonly severity: 'warning' | 'info'
  readonly title?: string
  readonly body: string
  /** Whether the text holds figures, which are set in tabular digits. */
  readonly figures?: boolean
  readonly muted?: boolean
}

export type LapNoteInputs = Pick<ComparisonAnalysis, 'confidence' | 'labels' | 'displaced'>

/**
 * SIDES has the comparison lap first. The copy leaves that shared order alone and lets a sentence
 * name the reference lap first.
 */
const REFERENCE_FIRST = SIDES.toReversed()
const ROUNDED = 'Times are rounded to a tenth.'
const PICK_ANOTHER = 'Pick another lap if you need the corners to line up.'
/**
 * Continues a sentence after a comma, so it starts in lower case and brings its own full stop.
 */
const FOUND_IN_TRACE = 'so the corner markers are the corners we found in the speed trace.'

/**
 * "circuit" and "displaced" have no entry and so get no numbering note.
 */
const NUMBERING_NOTES: Partial<Record<TelemetryConfidence['cornerNumbering'], string>> = {
  unaligned: `The circuit's corner list didn't match these laps, ${FOUND_IN_TRACE} They aren't numbered, and there are no sector markers.`,
  unpublished: `There's no corner list for this circuit, ${FOUND_IN_TRACE} They aren't numbered.`,
}

const PIT_EXPLANATIONS = {
  in: 'The slow run at the end is the pit entry, not a drop-off.',
  out: 'The slow start is the pit exit, not a drop-off.',
  mixed: 'The slow stretches are the pit lane, not a drop-off.',
}

/** What the user should know about the quality of the data. The warnings come first. */
export function buildLapNotes(inputs: LapNoteInputs, units: Units): LapNote[] {
  // The order is relied on: LapNotesIcon picks its icon and colour from the first note.
  return [
    ...buildDistanceWarnings(inputs, units),
    buildDisplacedWarning(inputs, units),
    ...buildInfos(inputs),
  ].filter(notNull)
}

/** How far each lap has got, and which of them used the pit lane. */
export function buildHeaderNotes(analysis: ComparisonAnalysis, units: Units): string[] {
  return [coverageNote(analysis, units), pitLapNote(analysis)].filter(notNull)
}

/**
 * A side carries one reason at most, but the two sides can differ, so a lap that is too long and a
 * frozen one give two warnings.
 */
function buildDistanceWarnings({ confidence, labels }: LapNoteInputs, units: Units): LapNote[] {
  const lengths = (sides: readonly Side[]) =>
    listOf(
      sides,
      (side) => `${labels[side]} at ${formatLapDistance(confidence[side].metres, units)}`,
    )
  const because = (reason: SideConfidence['unreliableBecause']) =>
    REFERENCE_FIRST.filter((side) => confidence[side].unreliableBecause === reason)
  const notes: LapNote[] = []

  const offCircuit = because('circuit')
  if (offCircuit.length > 0) {
    const isOne = offCircuit.length === 1
    // The reason "circuit" is only given when the circuit's length is known, so the 0 merely
    // satisfies the type.
    const circuit = formatLapDistance(confidence.circuitMetres ?? 0, units)
    notes.push(
      warning(
        'against-circuit',
        isOne ? "This lap's distance doesn't add up" : "These laps' distances don't add up",
        `We measured ${lengths(offCircuit)} on a ${circuit} circuit, so the corner markers don't line up with ${isOne ? 'that trace' : 'those traces'}. The speeds and gears are right, but not where they sit on the lap. ${ROUNDED} ${PICK_ANOTHER}`,
      ),
    )
  }

  // This reason needs an unknown circuit length, so it never appears together with
  // "against-circuit".
  const disagreeing = because('disagreement')
  if (disagreeing.length > 0) {
    notes.push(
      warning(
        'lap-length-disagree',
        "These laps don't agree on the lap length",
        `We measured ${lengths(disagreeing)} on the same circuit, so one of them is stretched and the corner markers don't line up with it. We couldn't load the circuit's length to tell which. ${ROUNDED}`,
      ),
    )
  }

  // As a reason, "frozen" means that the distance was also worked out from the speed, so a stuck
  // value distorts the axis itself. Frozen data on any other axis is left to buildInfos.
  const frozen = because('frozen')
  if (frozen.length > 0) {
    const isOne = frozen.length === 1
    const held = listOf(frozen, (side) => heldPhrase(confidence[side], labels[side]))
    notes.push(
      warning(
        'frozen-axis',
        `The car data froze on ${isOne ? 'this lap' : 'these laps'}`,
        `The car positions weren't usable, and the speed data we used instead stuck on one value for ${held}. So ${isOne ? 'the trace is' : 'those traces are'} stretched and the corner markers don't line up with ${isOne ? 'it' : 'them'}. ${ROUNDED} ${PICK_ANOTHER}`,
      ),
    )
  }
  return notes
}

function buildDisplacedWarning({ displaced, labels }: LapNoteInputs, units: Units) {
  // Compared with undefined because an offset of 0 still marks a displaced lap.
  const sides = SIDES.filter((side) => displaced[side] !== undefined)
  if (sides.length === 0) return undefined
  // One figure covers both laps, hence "up to": offsets of 90 m and 150 m give 150 m.
  const offset = formatDistance(Math.max(...sides.map((side) => displaced[side] ?? 0)), units)

  // At least one side is displaced by now, so without the reference it must be the comparison lap
  // alone. Only then may the text say that the other one lines up.
  if (displaced.reference === undefined) {
    const { reference, comparison } = labels
    return warning(
      'displaced-comparison',
      "One lap doesn't line up with the corner markers",
      `${reference} lines up fine, but the corners on ${comparison} sit up to ${offset} away from the markers, so ${comparison}'s speeds in the corner table come from the wrong part of the track. Pick another lap for ${comparison} if you're reading that table.`,
    )
  }
  return warning(
    'displaced-reference',
    `${sides.length === 1 ? "This lap doesn't" : "These laps don't"} line up with the corner markers`,
    `The corner markers show where the circuit's corners are, but the corners on ${listOf(sides, (side) => labels[side])} sit up to ${offset} away from them. A speed under a marker isn't that corner's speed, and the corner table rows aren't numbered. ${PICK_ANOTHER}`,
  )
}

function buildInfos({ confidence, labels }: LapNoteInputs): LapNote[] {
  const notes: LapNote[] = []

  const integrated = REFERENCE_FIRST.filter((side) => confidence[side].integrated)
  // An integrated lap is approximate at best, so the level check only drops this note when either
  // lap is unreliable.
  if (confidence.level === 'approximate' && integrated.length > 0) {
    const body = `The car positions weren't usable on ${listOf(integrated, (side) => labels[side])}, so we worked out distance from speed instead. That's less exact, so times are rounded to a tenth.`
    notes.push({ key: 'integrated', severity: 'info', body })
  }

  // Looks at the side's own level, not the overall one: a frozen lap keeps its note beside an
  // unreliable lap. An integrated frozen lap is unreliable itself, so the markers can be called
  // right here.
  const frozen = REFERENCE_FIRST.filter(
    (side) => confidence[side].frozen && confidence[side].level !== 'unreliable',
  )
  if (frozen.length > 0) {
    const held = listOf(frozen, (side) => heldPhrase(confidence[side], labels[side]))
    const body = `No new car data came in for ${held}, so the traces are flat over that stretch and the corner speeds there aren't real. The corner markers are still in the right place. ${ROUNDED}`
    notes.push({ key: 'frozen-trace', severity: 'info', body, figures: true })
  }

  const numbering = NUMBERING_NOTES[confidence.cornerNumbering]
  if (numbering)
    notes.push({ key: 'corner-numbering', severity: 'info', body: numbering, muted: true })

  // Corner types are only explained when the numbered corners of the circuit are in place.
  if (confidence.cornerNumbering === 'circuit' && confidence.cornerBands === 'thisLap') {
    const body =
      "We don't have stored corner speeds for this circuit yet, so the corner types below come from this lap's own apex speeds."
    notes.push({ key: 'corner-bands', severity: 'info', body, muted: true })
  }
  return notes
}

function coverageNote({ drawn, distance, labels }: ComparisonAnalysis, units: Units) {
  // A tie picks the comparison lap, which then has nothing beyond the shared part and ends at the
  // next check.
  const further = drawn.reference > drawn.comparison ? 'reference' : 'comparison'
  if (drawn[further] <= drawn.both) return undefined
  // The last sample that both laps have: with 250 shared samples, it is distance[249]. With none,
  // the index is -1 and the distance falls back to 0.
  const reached = formatLapDistance(distance[drawn.both - 1] ?? 0, units)
  return `Past ${reached}, only ${labels[further]} has data. ${labels[OTHER_SIDE[further]]} hasn't got there yet.`
}

function pitLapNote({ sides, labels, confidence }: ComparisonAnalysis) {
  const pitSides = SIDES.filter((side) => sides[side].pit)
  // With a single pit lap, otherKind takes the same kind, so the explanation below isn't "mixed".
  const [kind, otherKind = kind] = pitSides.map((side) => sides[side].pit)
  if (!kind) return undefined

  const nameOf = (side: Side) =>
    sides[side].lap === undefined ? labels[side] : `${labels[side]} lap ${sides[side].lap}`
  // The length check keeps a single pit lap out of the plural sentence, because its two kinds are
  // equal by default. An in lap and an out lap are named one by one: "NOR lap 5 is an in lap and
  // HAM lap 9 is an out lap."
  const sentences = [
    pitSides.length > 1 && kind === otherKind
      ? `${listOf(pitSides, nameOf)} are ${kind} laps.`
      : `${listOf(pitSides, (side) => `${nameOf(side)} is an ${sides[side].pit} lap`)}.`,
    PIT_EXPLANATIONS[kind === otherKind ? kind : 'mixed'],
  ]
  // One pit lap without a track axis is enough. A lap outside pitSides doesn't count.
  if (pitSides.some((side) => !confidence[side].onTrackAxis)) {
    sentences.push(
      "We couldn't place this lap on the circuit, so its trace is also shifted against a normal lap.",
    )
  }
  return sentences.join(' ')
}

/**
 * Sets figures for every warning, whether or not its text holds a number.
 */
function warning(key: string, title: string, body: string): LapNote {
  return { key, severity: 'warning', title, body, figures: true }
}

/**
 * Whole seconds: 2400 ms reads as 2 seconds, 7600 ms as 8.
 */
function heldPhrase({ heldMs }: SideConfidence, label: string): string {
  return `${Math.round(heldMs / 1000)} seconds on ${label}`
}

/**
 * Keeps the order of the sides it is given, so the caller decides who is named first. A single
 * side comes out without "and".
 */
function listOf(sides: readonly Side[], describe: (side: Side) => string): string {
  return sides.map(describe).join(' and ')
}
