/*
 * Serves stock car data files made from the simulated drivers and session. The live-ops file leads
 * a client to the live feed, which takes the true state of the cars at the present session time
 * and turns each into a vehicle. Camera list, driver list and feed are tied together by the ids
 * from `driverIdOf`, so these must agree across all three.
 */
import { requireFields, requireHeaders } from '../frame/checks.ts'
import type { Frame } from '../frame/frame.ts'
import { servePosters } from '../frame/poster.ts'
import { mphOverLap } from '../session/circuit.ts'
import { DRIVERS } from '../session/drivers.ts'
import { preparePlan } from '../session/plans.ts'
import type { Stage } from '../session/stage.ts'
import { type CarTruth, getTruth } from '../session/truth.ts'
import { getStreamAddress, ON_BOARD_CAMERAS, type OrderStream } from '../video/otherSeries.ts'

/** Only the Cup Series is racing. */
const LIVE_SERIES_ID = '1'
/**
 * Chosen by the remainder of the car number: 44 leaves 2 when divided by 3 and so gets the last
 * one.
 */
const MAKERS = ['Tyt', 'Chv', 'Frd']
/** Only ever named in headers. */
const WEBSITE = 'https://nascar.localhost'

/**
 * Car "44" becomes driver 4044.
 */
const driverIdOf = (carNumber: string) => 4000 + Number(carNumber)

/** NASCAR's public data files. */
export async function startNascar(frame: Frame, stage: Stage, orderStream: OrderStream) {
  const { origin, routes } = await frame.listen('nascar', { tls: true, cors: true })
  // Express runs handlers in the order they were added, so any route added here comes before the
  // referer check below.
  const poster = servePosters(origin, routes)

  // The files are served only to the series' own site.
  routes.use((request, _response, next) => {
    // This has to stay above the data routes, or they would answer without the check.
    requireHeaders(request, { referer: `${WEBSITE}/` }, 403)
    next()
  })

  routes.get('/drive/:seriesId/configs-ng.json', ({ params, query }, response) => {
    requireFields(query, { _: /^\d+$/ })
    const fixed = [{ id: 1, title: 'Race broadcast', stream1: getStreamAddress(orderStream, true) }]
    const onBoards = ON_BOARD_CAMERAS.slice(0, 10).map(({ driver, channelId }) => ({
      id: channelId,
      title: `#${driver.number} ${driver.firstName} ${driver.lastName}`,
      stream1: getStreamAddress(orderStream, true, channelId),
      driverID: driverIdOf(driver.number),
    }))
    response.json({
      live: params.seriesId === LIVE_SERIES_ID,
      data: [
        { componentName: 'fixed', videos: fixed },
        { componentName: 'driver', videos: onBoards },
      ],
    })
  })

  routes.get('/cacher/drivers.json', (_request, response) => {
    // The fourth driver has an empty image instead of a poster.
    const drivers = DRIVERS.map(({ number, lastName, team }, index) => ({
      Nascar_Driver_ID: driverIdOf(number),
      Firesuit_Image: index === 3 ? '' : poster(number, team.colour),
      Team: `${lastName} Motorsports`,
    }))
    response.json({ response: drivers })
  })

  routes.get('/live-ops/live-ops.json', (_request, response) => {
    const address = `${origin}/live/feeds/series_${LIVE_SERIES_ID}/5402/live_feed.json`
    response.json({ [`live_feed_url_series${LIVE_SERIES_ID}`]: address })
  })

  // Series and race in the path aren't read: each address of this form gives the running session's
  // cars.
  routes.get('/live/feeds/:series/:race/live_feed.json', async (_request, response) => {
    const plan = await preparePlan(stage.calendar.running.kind, stage.seed)
    const { cars } = getTruth(plan, stage.clock.now())
    // Ordered by car number, not by place, so a client has to go by `running_position`. The copy
    // leaves the order of `cars` itself alone.
    const byNumber = cars.toSorted((a, b) => Number(a.number) - Number(b.number))
    response.json({ vehicles: byNumber.map(describeVehicle) })
  })

  return {
    services: {
      nascarWebsite: WEBSITE,
      nascarDataCDN: origin,
      nascarHosts: [new URL(origin).host],
    },
  }
}

/**
 * A gap in laps becomes a negative count and a gap in time positive seconds: 2 laps give -2, 1500
 * ms give 1.5. Without a best lap the speed stays 0 and nothing is divided by zero. Pit stop times
 * follow from car number and stop, so they don't change between requests: the first stop of car 44
 * takes 9.4 + 10 / 8 = 10.65.
 */
function describeVehicle({
  number,
  position,
  gap,
  lastLapMs = 0,
  bestLapMs = 0,
  pitStops,
}: CarTruth) {
  const driver = DRIVERS.find((one) => one.number === number)
  return {
    running_position: position,
    vehicle_number: number,
    driver: {
      driver_id: driverIdOf(number),
      first_name: driver?.firstName,
      last_name: driver?.lastName,
    },
    vehicle_manufacturer: MAKERS[Number(number) % MAKERS.length],
    delta: gap && ('laps' in gap ? -gap.laps : gap.ms / 1000),
    last_lap_time: lastLapMs / 1000,
    best_lap_time: bestLapMs / 1000,
    best_lap_speed: bestLapMs && mphOverLap(bestLapMs),
    pit_stops: Array.from({ length: pitStops }, (_, stop) => ({
      pit_stop_duration: 9.4 + ((Number(number) + stop) % 17) / 8,
    })),
  }
}
