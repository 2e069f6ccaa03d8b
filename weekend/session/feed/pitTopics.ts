import { MINI_SECTORS_PER_LAP } from '../circuit.ts'
import { itemAt } from '../lists.ts'
import type { PlanEvent } from '../plan.ts'
import type { Entry, Standings } from '../standings.ts'
import { secondsText } from '../texts.ts'
import { linesOf } from './lines.ts'
import type { FeedWriter } from './messages.ts'

interface Visit {
  readonly lap: number
  readonly inMs: number
  outMs?: number
}

/** Writes the tyre stints of `TimingAppData`, `PitStop` and `PitLaneTimeCollection`. */
export class PitTopics {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  /** Of a race: each car's visit to the pit lane, until it has finished the lap after. */
  readonly #visits = new Map<Entry, Visit>()

  constructor(feed: FeedWriter, standings: Standings) {
    this.#feed = feed
    this.#standings = standings
    feed.open(
      'TimingAppData',
      linesOf(standings.order, ({ driver }, index) => ({
        RacingNumber: driver.number,
        Line: index + 1,
        ...(standings.isRace && { GridPos: String(index + 1) }),
        Stints: [],
      })),
    )
    feed.open('PitLaneTimeCollection', { PitTimes: {} })
  }

  /** The standings have taken `event` already. */
  write(event: PlanEvent): void {
    if (!('driver' in event)) return
    const entry = this.#standings.entryOf(event.driver)
    const RacingNumber = event.driver.number
    const visit = this.#visits.get(entry)

    switch (event.type) {
      case 'tyres':
        this.#writeStint(entry)
        break
      case 'miniSector':
        if (event.index !== MINI_SECTORS_PER_LAP - 1) break
        this.#writeStint(entry)
        if (visit?.outMs === undefined) break
        this.#visits.delete(entry)
        this.#feed.update('PitLaneTimeCollection', { PitTimes: { _deleted: [RacingNumber] } })
        break
      case 'pitIn':
        if (this.#standings.isRace)
          this.#visits.set(entry, { lap: entry.laps + 1, inMs: event.atMs })
        break
      case 'pitOut': {
        if (!visit) break
        visit.outMs = event.atMs
        const time = {
          RacingNumber,
          Duration: secondsText(visit.outMs - visit.inMs),
          Lap: String(visit.lap),
        }
        this.#feed.update('PitLaneTimeCollection', { PitTimes: { [RacingNumber]: time } })
        break
      }
      case 'pitStop':
        if (visit?.outMs === undefined) break
        this.#feed.send('PitStop', {
          RacingNumber,
          PitStopTime: (event.stationaryMs / 1000).toFixed(1),
          PitLaneTime: secondsText(visit.outMs - visit.inMs),
          Lap: String(visit.lap),
        })
    }
  }

  #writeStint({ driver, stints }: Entry): void {
    const { compound, startLaps, totalLaps } = itemAt(stints, -1)
    const stint = {
      Compound: compound,
      New: String(startLaps === 0),
      TyresNotChanged: '0',
      TotalLaps: totalLaps,
      StartLaps: startLaps,
    }
    const line = { Stints: { [stints.length - 1]: stint } }
    this.#feed.update('TimingAppData', { Lines: { [driver.number]: line } })
  }
}
