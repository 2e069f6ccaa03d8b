import { SESSION_KINDS, type SessionKind } from './calendar.ts'
import { simulateRace } from './driving/race.ts'
import { simulatePractice, simulateQualifying } from './driving/timedSessions.ts'
import type { Plan } from './plan.ts'
import { Random } from './random.ts'
import { Standings } from './standings.ts'

export const DEFAULT_SEED = 1

const plans = new Map<string, Plan>()

/** Simulated when it is first asked for, in a few tenths of a second. */
export function getPlan(kind: SessionKind, seed: number): Plan {
  const key = `${kind} ${seed}`
  const plan = plans.get(key) ?? simulate(kind, seed)
  plans.set(key, plan)
  return plan
}

function simulate(kind: SessionKind, seed: number): Plan {
  const random = new Random(seed * SESSION_KINDS.length + SESSION_KINDS.indexOf(kind))
  switch (kind) {
    case 'practice':
      return simulatePractice(random)
    case 'qualifying':
      return simulateQualifying(random)
    case 'race': {
      const qualifying = getPlan('qualifying', seed)
      const grid = Standings.at(qualifying, qualifying.endMs).order.map(({ driver }) => driver)
      return simulateRace(random, grid)
    }
  }
}
