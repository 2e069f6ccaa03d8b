/*
 * Follows each car of a race through the pit lane and publishes how long it took. A visit begins
 * at `pitIn`, gets its end at `pitOut`, and is dropped when the car next completes a lap. The
 * `pitStop` event needs both times, so it must arrive between the exit and that lap's end. Outside
 * a race no visit is recorded, and the later steps therefore write nothing.
 */
import { MINI_SECTORS_PER_LAP } from '../circuit.ts'
import type { PlanEvent } from '../plan.ts'
import type { Entry, Standings } from '../standings.ts'
import { secondsText } from '../texts.ts'
import { linesOf } from './lines.ts'
import { type FeedWriter, type Fields, mergeInto } from './messages.ts'

/**
 * `outMs` stays undefined while the car is in the pit lane; the other steps test it to tell a
 * finished visit from a running one.
 */
interface Visit {
  readonly lap: number
  readonly inMs: number
  outMs?: number
}

/** Opens `TimingAppData`, and writes `PitStop` and `PitLaneTimeCollection`. */
export class PitTopics {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  /** Of a race: each car's visit to the pit lane, until it has finished the lap after. */
  readonly #visits = new Map<Entry, Visit>()
  /**
   * Changed in place by `#writeStop`, and shared by all cars.
   */
  readonly #lastStop: Fields = {}

  constructor(feed: FeedWriter, standings: Standings) {
    this.#feed = feed
    this.#standings = standings
    // `GridPos` appears in a race alone, since spreading `false` adds no field. `Stints` starts
    // empty and is filled by `StintTopic`.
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
      case 'miniSector':
        if (event.index !== MINI_SECTORS_PER_LAP - 1) break
        // A car that crosses the line inside the pit lane has no `outMs` yet, so its visit
        // survives until the next crossing.
        if (visit?.outMs === undefined) break
        this.#visits.delete(entry)
        this.#feed.update('PitLaneTimeCollection', { PitTimes: { _deleted: [RacingNumber] } })
        break
      case 'pitIn':
        // `laps` counts finished laps: a car that has done 12 comes in on lap 13.
        if (this.#standings.isRace)
          this.#visits.set(entry, { lap: entry.laps + 1, inMs: event.atMs })
        break
      case 'pitOut': {
        if (!visit) break
        // Changes the object held in the map, so the later `pitStop` finds the time there.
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
        // 2449 ms standing still becomes "2.4"; the time in the lane covers entry to exit and so
        // includes it.
        this.#writeStop({
          RacingNumber,
          PitStopTime: (event.stationaryMs / 1000).toFixed(1),
          PitLaneTime: secondsText(visit.outMs - visit.inMs),
          Lap: String(visit.lap),
        })
    }
  }

  /** Leaves out the fields that equal those of the stop before, whichever car made it. */
  #writeStop(stop: Fields): void {
    // `mergeInto` brings `#lastStop` up to date and gives back what changed. Two stops in a row on
    // the same lap, for example, send `Lap` once.
    const change = mergeInto(this.#lastStop, stop)
    if (change) this.#feed.send('PitStop', change)
  }
}
