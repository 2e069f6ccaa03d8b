/*
 * Runs a poll among the drivers, whose state follows the session clock. `getOutcome` works that
 * state out anew for each request; the poll's description includes it, and the voting route
 * accepts a vote only while it is open. Votes are kept in memory by device and can be read through
 * `getVotes`, but the winner comes from the simulated race and not from them.
 */
import { randomUUID } from 'node:crypto'
import express from 'express'
import { requireFields } from './frame/checks.ts'
import type { Frame } from './frame/frame.ts'
import { Refusal } from './frame/listen.ts'
import { DRIVERS } from './session/drivers.ts'
import type { Plan } from './session/plan.ts'
import { preparePlan } from './session/plans.ts'
import type { Stage } from './session/stage.ts'
import { findMoment, getTruth } from './session/truth.ts'

const COUNTING_MS = 45_000

/** The Driver of the Day poll. It opens at the start of the race, closes at the flag and then has no winner for a while. */
export async function startPoll(frame: Frame, { calendar, clock, seed }: Stage) {
  const { origin, routes } = await frame.listen('poll', { cors: true })
  const { meeting } = calendar
  const pollId = `poll-${meeting.key}`
  /** Option ids by device. */
  const votes = new Map<string, string>()

  // Nothing is stored, so moving the clock back opens the poll again. With the flag at 5,400,000
  // ms, the poll is closed from that very moment and names a winner from 5,445,000 on. Outside a
  // race session it stays upcoming.
  async function getOutcome() {
    if (calendar.running.kind !== 'race' || clock.now() < 0) return { state: 'upcoming' }
    const plan = await preparePlan('race', seed)
    const closesAtMs = findMoment(plan, 'chequeredFlag')
    if (clock.now() < closesAtMs) return { state: 'open' }
    if (clock.now() < closesAtMs + COUNTING_MS) return { state: 'closed' }
    return { state: 'closed', winner: { optionId: findBestClimber(plan), percent: 27.4 } }
  }

  routes.get('/v1/polls/current', async (_request, response) => {
    response.set('cache-control', 'no-store').json({
      id: pollId,
      title: meeting.name,
      season: meeting.season,
      countryKey: meeting.country.key,
      options: DRIVERS.map(({ number, tla, firstName, lastName, team }) => ({
        id: number,
        name: `${firstName} ${lastName}`,
        tla,
        teamName: team.name,
      })),
      ...(await getOutcome()),
    })
  })

  // A random UUID has 36 characters, hexadecimal digits and hyphens, as the pattern for votes
  // expects.
  routes.post('/v1/devices', (_request, response) => {
    response.status(201).json({ id: randomUUID() })
  })

  routes.post('/v1/polls/:id/votes', express.json(), async (request, response) => {
    if (request.params.id !== pollId) throw new Refusal(404, { error: 'No such poll' })
    requireFields(request.body, { deviceId: /^[\da-f-]{36}$/, optionId: /^\d+$/ })
    const { deviceId, optionId } = request.body
    // Option ids are racing numbers as text, and are compared as such.
    if (!DRIVERS.some(({ number }) => number === optionId)) {
      throw new Refusal(400, { error: 'No such option' })
    }
    // The waiting is done before the device is looked up. From there to storing the vote nothing
    // is awaited, so two simultaneous requests from one device can't both count.
    if ((await getOutcome()).state !== 'open') throw new Refusal(409, { error: 'Voting is closed' })
    if (votes.has(deviceId)) throw new Refusal(409, { error: 'This device has voted already' })
    votes.set(deviceId, optionId)
    response.sendStatus(204)
  })

  return {
    services: { dotdAPI: `${origin}/v1` },
    calls: {
      /** The racing numbers that were voted for. */
      getVotes: () => [...votes.values()],
    },
  }
}

/** The fans reward whoever has gained the most places. */
function findBestClimber(plan: Plan): string | undefined {
  // The index counts from 0. With places counted from 1, a climb from fifth to second gives 4 - 2
  // = 2 rather than 3, but the shift is the same for each car and the ranking holds.
  const gain = ({ number, position }: { number: string; position: number }) =>
    plan.startOrder.findIndex((driver) => driver.number === number) - position
  // Equal gains keep the order of `cars`, so the first of them wins. Without cars the result is
  // undefined.
  return getTruth(plan, plan.endMs).cars.toSorted((a, b) => gain(b) - gain(a))[0]?.number
}
