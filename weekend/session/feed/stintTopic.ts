import { MINI_SECTORS_PER_LAP } from '../circuit.ts'
import type { Driver } from '../drivers.ts'
import { itemAt } from '../lists.ts'
import type { Plan, PlanEvent } from '../plan.ts'
import type { Entry, Standings, Stint } from '../standings.ts'
import type { FeedWriter, Fields } from './messages.ts'

/** Stints change only on this beat. */
export const STINT_BEAT_MS = 5000
/** Every fifth set that is fitted during a session is announced wrongly, in turn as one of these. */
const WRONG_ANNOUNCEMENTS = [
  { guess: () => 'UNKNOWN', correctedAfterMs: 10_000 },
  { guess: (real: string) => (real === 'HARD' ? 'MEDIUM' : 'HARD'), correctedAfterMs: 45_000 },
]
const WRONG_EVERY = 5

/** Writes the stints of `TimingAppData`: late, sometimes wrong at first, and one that is never fitted. */
export class StintTopic {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  /** How many of each car's stints have been announced. */
  readonly #announced = new Map<Entry, number>()
  readonly #neverStopper: Driver | undefined
  #changeCount = 0

  constructor(feed: FeedWriter, standings: Standings, plan: Plan) {
    this.#feed = feed
    this.#standings = standings
    this.#neverStopper = standings.isRace ? findNeverStopper(plan) : undefined
  }

  /** The standings have taken `event` already. */
  write(event: PlanEvent): void {
    if (!('driver' in event)) return
    const entry = this.#standings.entryOf(event.driver)
    const isFirstSet = event.type === 'tyres' && entry.stints.length === 1
    if (isFirstSet || event.type === 'pitOut') this.#announce(entry)
    if (event.type !== 'miniSector' || event.index !== MINI_SECTORS_PER_LAP - 1) return

    const index = (this.#announced.get(entry) ?? 0) - 1
    this.#send(entry, index, { TotalLaps: itemAt(entry.stints, index).totalLaps })
    if (entry.driver === this.#neverStopper && entry.laps === 2) {
      this.#send(entry, 1, stintFields({ compound: 'HARD', startLaps: 0, totalLaps: 0 }))
    }
  }

  #announce(entry: Entry): void {
    for (let index = this.#announced.get(entry) ?? 0; index < entry.stints.length; index++) {
      const stint = itemAt(entry.stints, index)
      const isWrong = index > 0 && ++this.#changeCount % WRONG_EVERY === 0
      if (!isWrong) {
        this.#send(entry, index, stintFields(stint))
        continue
      }
      const turn = (this.#changeCount / WRONG_EVERY) % WRONG_ANNOUNCEMENTS.length
      const { guess, correctedAfterMs } = itemAt(WRONG_ANNOUNCEMENTS, turn)
      this.#send(entry, index, { ...stintFields(stint), Compound: guess(stint.compound) })
      this.#send(entry, index, { Compound: stint.compound }, correctedAfterMs)
    }
    this.#announced.set(entry, entry.stints.length)
  }

  #send({ driver }: Entry, index: number, fields: Fields, afterMs = 0): void {
    const atMs = Math.ceil((this.#feed.nowMs + afterMs) / STINT_BEAT_MS) * STINT_BEAT_MS
    const Lines = { [driver.number]: { Stints: { [index]: fields } } }
    this.#feed.send('TimingAppData', { Lines }, atMs)
  }
}

function stintFields({ compound, startLaps, totalLaps }: Stint): Fields {
  return {
    Compound: compound,
    New: String(startLaps === 0),
    TyresNotChanged: '0',
    TotalLaps: totalLaps,
    StartLaps: startLaps,
  }
}

/** A car that retires before it has ever been in the pits. */
function findNeverStopper({ events, startOrder }: Plan): Driver | undefined {
  const stoppers = new Set(events.flatMap((event) => (event.type === 'pitIn' ? event.driver : [])))
  return startOrder.find((driver) => !stoppers.has(driver))
}
