/*
 * Retells the running order of the standings as feed topics. The constructor opens each topic with
 * a full value; afterwards `write` compares the order with the one it saw last and sends partial
 * updates when cars have changed places or one has finished a lap. It reads positions, gaps and
 * laps straight from the standings, so it must run after they have taken the event.
 * `TimingAppData` is updated here but opened in `PitTopics`. The championship forecast is worked
 * out afresh from each new order of a race.
 */
import { MINI_SECTORS_PER_LAP } from '../circuit.ts'
import { DRIVERS, type Driver, TEAMS } from '../drivers.ts'
import { type PlanEvent, RACE_LAPS } from '../plan.ts'
import type { Entry, Standings } from '../standings.ts'
import { lapTimeText } from '../texts.ts'
import { gapTexts, linesOf, statusFields } from './lines.ts'
import { byIndex, type FeedWriter, type Fields } from './messages.ts'

/**
 * Index 0 is the winner's share. A place beyond the tenth falls off the end and counts as 0 in
 * `pointsToday`.
 */
const POINTS = [25, 18, 15, 12, 10, 8, 6, 4, 2, 1]

/** Writes the topics that retell the running order: driver list, leaders, lap chart, championship. */
export class OrderTopics {
  readonly #feed: FeedWriter
  readonly #standings: Standings
  /**
   * The array that was written last. `write` compares it by identity, so a change is noticed
   * because the standings hold a different array, not because the contents differ.
   */
  #order: readonly Entry[]

  constructor(feed: FeedWriter, standings: Standings) {
    this.#feed = feed
    this.#standings = standings
    this.#order = standings.order

    const { order } = standings
    feed.open(
      'DriverList',
      this.#byCar(({ driver }, index) => ({ ...describe(driver), Line: index + 1 })),
    )
    feed.open('TopThree', { Withheld: false, Lines: this.#topThree() })
    feed.open('DriverTracker', { Withheld: false, Lines: this.#trackerLines(order) })
    feed.open(
      'LapSeries',
      this.#byCar(({ driver }, index) => ({
        RacingNumber: driver.number,
        LapPosition: [String(index + 1)],
      })),
    )
    // Practice and qualifying stop here; `write` and `#finishLap` test `isRace` too before they
    // update these two topics.
    if (!standings.isRace) return
    feed.open('LapCount', { CurrentLap: 1, TotalLaps: RACE_LAPS })
    feed.open('ChampionshipPrediction', predictChampionship(order))
  }

  /** The standings have taken `event` already. */
  write(event: PlanEvent): void {
    const { order, isRace } = this.#standings
    const isNewOrder = order !== this.#order
    // Mini-sectors count from 0, so the end of the highest index is the finish line.
    const isAtLine = event.type === 'miniSector' && event.index === MINI_SECTORS_PER_LAP - 1
    this.#order = order

    if (isNewOrder) {
      const lineOf = (_: Entry, index: number) => ({ Line: index + 1 })
      this.#feed.update('DriverList', this.#byCar(lineOf))
      this.#feed.update('TimingAppData', linesOf(order, lineOf))
      if (isRace) this.#feed.update('ChampionshipPrediction', predictChampionship(order))
    }
    // At the line the lap time and the gaps are new even if nobody has changed places, so these
    // two topics are refreshed in both cases.
    if (isNewOrder || isAtLine) {
      this.#feed.update('TopThree', { Lines: byIndex(this.#topThree()) })
      this.#feed.update('DriverTracker', { Lines: byIndex(this.#trackerLines(order)) })
    }
    // `isAtLine` also narrows the type of `event`, which is what makes `event.driver` available
    // here.
    if (isAtLine) this.#finishLap(this.#standings.entryOf(event.driver))
  }

  #finishLap(entry: Entry): void {
    const { order, isRace, lap } = this.#standings
    if (!isRace || entry.hasTakenFlag) return
    // The list was opened with the starting place at index 0, so the lap count is the index: a car
    // that is third after lap 5 adds "3" at 5.
    const LapPosition = { [entry.laps]: String(order.indexOf(entry) + 1) }
    this.#feed.update('LapSeries', { [entry.driver.number]: { LapPosition } })
    // The lap of the standings, not this car's own count, which is lower for a car that has been
    // lapped.
    this.#feed.update('LapCount', { CurrentLap: lap })
  }

  #topThree(): Fields[] {
    const leaders = this.#standings.order.slice(0, 3)
    // The slice starts at the front, so the indices inside `#trackerLines` are still true
    // positions.
    const lines = this.#trackerLines(leaders)
    return leaders.map(({ driver }, index) => {
      const { Tla, BroadcastName, FullName, TeamName, TeamColour } = describe(driver)
      return { ...lines[index], Tla, BroadcastName, FullName, Team: TeamName, TeamColour }
    })
  }

  /**
   * `entries` must begin with the leader and have no holes, because `Position` is taken from the
   * index.
   */
  #trackerLines(entries: readonly Entry[]): Fields[] {
    return entries.map((entry, index) => {
      const [DiffToLeader, DiffToAhead] = gapTexts(this.#standings, entry)
      // A race shows the last lap, other sessions the best one. A car without such a lap gets an
      // empty text.
      const lapMs = this.#standings.isRace ? entry.lastLapMs : entry.bestLap?.ms
      return {
        Position: String(index + 1),
        ShowPosition: true,
        RacingNumber: entry.driver.number,
        LapTime: lapMs ? lapTimeText(lapMs) : '',
        LapState: statusFields(entry).Status,
        DiffToAhead,
        DiffToLeader,
      }
    })
  }

  /**
   * These topics hold the cars at their top level, so the `Lines` wrapper is taken off.
   */
  #byCar(fieldsOf: (entry: Entry, index: number) => Fields): Fields {
    return linesOf(this.#standings.order, fieldsOf).Lines
  }
}

/**
 * For a first name "Anna" and a `tla` of "BER", `Reference` becomes "ANNBER01".
 */
function describe({ number, tla, firstName, lastName, countryCode, team }: Driver) {
  return {
    RacingNumber: number,
    BroadcastName: `${firstName[0]} ${lastName.toUpperCase()}`,
    FullName: `${firstName} ${lastName.toUpperCase()}`,
    Tla: tla,
    TeamName: team.name,
    TeamColour: team.colour,
    FirstName: firstName,
    LastName: lastName,
    Reference: `${firstName.slice(0, 3).toUpperCase()}${tla}01`,
    CountryCode: countryCode,
  }
}

/** The standings of the season if the race ended in `order`. */
function predictChampionship(order: readonly Entry[]): Fields {
  // The season so far has gone by pace.
  const pointsBefore = (driver: Driver) => Math.round(220 * driver.pace ** 170)
  // A driver missing from `order` gives index -1, which reads undefined and so counts as 0. Third
  // place, index 2, gives 15.
  const pointsToday = (driver: Driver) =>
    POINTS[order.findIndex((entry) => entry.driver === driver)] ?? 0

  // Serves drivers and teams alike, a driver being a contender with a list of one. A team whose
  // cars are first and fourth gains 25 + 12 = 37 on top of its current points.
  const table = (idField: string, contenders: [id: string, drivers: Driver[]][]) => {
    const rows = contenders.map(([id, drivers]) => {
      const current = drivers.reduce((sum, driver) => sum + pointsBefore(driver), 0)
      const predicted = drivers.reduce((sum, driver) => sum + pointsToday(driver), current)
      return { id, current, predicted }
    })
    // `toSorted` copies, and is stable: sorting `before` again leaves contenders with equal
    // predicted points in their current order. Both lists share the row objects, which lets
    // `indexOf` find them below.
    const before = rows.toSorted((a, b) => b.current - a.current)
    const after = before.toSorted((a, b) => b.predicted - a.predicted)
    return Object.fromEntries(
      rows.map((row) => [
        row.id,
        {
          [idField]: row.id,
          CurrentPosition: before.indexOf(row) + 1,
          PredictedPosition: after.indexOf(row) + 1,
          CurrentPoints: row.current,
          PredictedPoints: row.predicted,
        },
      ]),
    )
  }

  return {
    Drivers: table(
      'RacingNumber',
      DRIVERS.map((driver) => [driver.number, [driver]]),
    ),
    Teams: table(
      'TeamName',
      TEAMS.map((team) => [team.name, DRIVERS.filter((driver) => driver.team === team)]),
    ),
  }
}
