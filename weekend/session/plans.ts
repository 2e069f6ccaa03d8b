/*
 * Builds the plan of a session from its kind and seed and keeps it while the process lives. Both
 * ways in drive the same generator, one in turns and one at once, and share the finished plans. A
 * race asks that same generator for its qualifying first.
 */
import { SESSION_KINDS, type SessionKind } from './calendar.ts'
import { simulateRace } from './driving/race.ts'
import { simulatePractice, simulateQualifying } from './driving/timedSessions.ts'
import type { Plan } from './plan.ts'
import { Random } from './random.ts'
import { Standings } from './standings.ts'
import { runAtOnce, runInTurns, type Steps } from './steps.ts'

export const DEFAULT_SEED = 1

const plans = new Map<string, Plan>()
const preparations = new Map<string, Promise<Plan>>()

/** Simulated when it is first asked for, in about a second, while the services go on answering. */
export function preparePlan(kind: SessionKind, seed: number): Promise<Plan> {
  const key = `${kind} ${seed}`
  // Stored before the plan is done, so that callers who come meanwhile wait for this run and start
  // no second one.
  const preparation = preparations.get(key) ?? runInTurns(recallOrSimulate(kind, seed))
  preparations.set(key, preparation)
  return preparation
}

/** The same plan without waiting, for where no service runs that it could hold up. */
export function getPlan(kind: SessionKind, seed: number): Plan {
  return runAtOnce(recallOrSimulate(kind, seed))
}

function* recallOrSimulate(kind: SessionKind, seed: number): Steps<Plan> {
  const key = `${kind} ${seed}`
  const plan = plans.get(key) ?? (yield* simulate(kind, seed))
  plans.set(key, plan)
  return plan
}

function* simulate(kind: SessionKind, seed: number): Steps<Plan> {
  // Kinds under one seed get different numbers here, so their random series differ too.
  const random = new Random(seed * SESSION_KINDS.length + SESSION_KINDS.indexOf(kind))
  switch (kind) {
    case 'practice':
      return yield* simulatePractice(random)
    case 'qualifying':
      return yield* simulateQualifying(random)
    case 'race': {
      const qualifying = yield* recallOrSimulate('qualifying', seed)
      const grid = Standings.at(qualifying, qualifying.endMs).order.map(({ driver }) => driver)
      return yield* simulateRace(random, grid)
    }
  }
}
