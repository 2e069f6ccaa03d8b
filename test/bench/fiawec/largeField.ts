/*
 * Makes up a feed of 60 cars with 380 laps behind each. getBootstrap gives the whole state and
 * takeItems the next changes; both draw on the same tick and running order, which takeItems
 * advances. Apart from clock times, the values follow from car, lap and tick, so a run can be
 * repeated.
 */
import { CLASSES } from '../../../weekend/fiawec/entryList.ts'
import { FIAWEC_SERIES_ID, type ProviderFeed } from '../../../weekend/fiawec/feed.ts'
import { itemAt, range } from '../../../weekend/session/lists.ts'

export const CAR_COUNT = 60
const LAP_COUNT = 380

/** The last hour of a day-long race. Every payload moves all cars and times a sector of one. */
export function createLargeField(): ProviderFeed {
  const pids = range(CAR_COUNT).map((index) => index + 1)
  // The cars by rank, which takeItems reorders in place; `pids` keeps its order.
  const order = [...pids]
  let tick = 0

  // Spreads lap times from 205,000 to 234,999 ms without chance: car 1 on lap 1 gets 205,000 +
  // 112,648 % 30,000 = 227,648.
  const lapOf = (pid: number, lapNumber: number) => ({
    pid,
    lapNumber,
    lapTimeMillis: 205_000 + ((pid * 7919 + lapNumber * 104_729) % 30_000),
    color: (pid + lapNumber) % 23 === 0 ? 'Green' : 'None',
  })
  const logItem = (id: number) => {
    return { raceLogItemId: id, type: 'PitIn', carNumber: id % 60, ts: new Date().toISOString() }
  }
  // The second position starts again at 1 after 20 cars, so the 21st overall has 1.
  const ranks = () =>
    order.map((pid, index) => ({ pid, overallPosition: index + 1, position: 1 + (index % 20) }))
  const positions = () => pids.map((pid) => ({ pid, rd: pid / CAR_COUNT + tick / 2100 }))

  return {
    getBootstrap: () => ({
      sessionInfo: {
        seriesId: FIAWEC_SERIES_ID,
        sessionName: 'Race',
        startTime: new Date(Date.now() - 23 * 3_600_000).toISOString(),
        isRaceSession: true,
        isStarted: true,
        sessionClasses: CLASSES,
      },
      participants: pids.map((pid) => ({
        pid,
        carNumber: String(pid),
        classId: itemAt(CLASSES, pid % CLASSES.length).classId,
        teamName: `Endurance Team ${pid}`,
        manufacturer: `Maker ${pid % 13}`,
        drivers: range(3).map((seat) => ({
          driverId: 10 * pid + seat,
          displayName: `Driver Number ${pid}-${seat}`,
          threeLettersName: `D${pid}`,
          countryCodeTwo: 'FR',
        })),
      })),
      ranks: ranks(),
      laps: pids.flatMap((pid) => range(LAP_COUNT).map((index) => lapOf(pid, index + 1))),
      raceLogFirstPage: { items: range(60).map((index) => logItem(60 - index)) },
      carsGeoLocations: { items: positions() },
    }),

    takeItems() {
      // Uses the tick before the next line raises it. Tick 60 gives car 1 in round 1, so lap 381
      // and sector 2, and what follows sees 61.
      const pid = itemAt(pids, tick % CAR_COUNT)
      const round = Math.floor(tick++ / CAR_COUNT)
      const lapNumber = LAP_COUNT + 1 + Math.floor(round / 3)
      const sectorNumber = 1 + (round % 3)
      const sectors = [{ pid, lapNumber, sectorNumber, sectorTimeMillis: 70_000 + 17 * tick }]
      const gap = { pid, gapToFirstMillis: 4000 * pid + tick, gapToAheadMillis: 900 + tick }
      const items = [
        { channel: 'cars-geo-locations', view: { items: positions() } },
        { channel: 'sector-cross-updates', view: { sectors, gaps: { items: [gap] } } },
        { channel: 'laps', view: sectorNumber === 3 ? [lapOf(pid, lapNumber)] : [] },
      ]
      if (tick % 20 !== 0) return items

      // Tick 20 gives place 1, so the second and third cars swap. The remainder stays below 59,
      // which leaves a car behind to swap with.
      const place = (tick / 20) % (CAR_COUNT - 1)
      order.splice(place, 2, itemAt(order, place + 1), itemAt(order, place))
      return [
        ...items,
        { channel: 'ranks', view: ranks() },
        { channel: 'race-log', view: logItem(100 + tick) },
      ]
    },
  }
}
