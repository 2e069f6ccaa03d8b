/*
 * Answers a client that plays behind the live session with a keyframe and the patches after it,
 * taken from the hub's memory. The query is checked first, and a request that breaks a rule ends
 * in a `Refusal`.
 */
import type { Frame } from '../frame/frame.ts'
import { Refusal } from '../frame/listen.ts'
import type { Stage } from '../session/stage.ts'
import type { TimingHub } from './hub.ts'

const TIERS = ['ops', 'vip', 'premium', 'pro', 'access', 'none']
const DELAY_GRID_SECONDS = 20
const LONGEST_DELAY_SECONDS = 600

/** The maker's relay, which tells what the hub has sent lately. Returns its address. */
export async function startRelay(frame: Frame, stage: Stage, hub: TimingHub): Promise<string> {
  const { origin, routes } = await frame.listen('relay', { cors: true })
  routes.get('/api/v1/backfill', async ({ query, headers }, response) => {
    const seconds = Number(query.delay)
    if (headers.authorization) throw new Refusal(400, 'No token may be sent to the relay.')
    if (!TIERS.includes(String(query.sub))) throw new Refusal(400, `"sub" is one of ${TIERS}.`)
    // Written as a negation so that a missing or unreadable `delay`, which becomes NaN, is refused
    // too: 40 passes, 50 and -20 don't.
    if (!(seconds >= 0 && seconds % DELAY_GRID_SECONDS === 0)) {
      throw new Refusal(400, `"delay" is a multiple of ${DELAY_GRID_SECONDS} seconds.`)
    }
    if (query.path !== stage.calendar.running.path) throw new Refusal(404, 'No such live session.')

    // Longer delays are shortened, not refused: 900 seconds gives a `delayMs` of 600,000, which
    // the answer reports.
    const delayMs = 1000 * Math.min(seconds, LONGEST_DELAY_SECONDS)
    const { keyframe, patches } = await hub.recall(delayMs)
    // Without patches the keyframe itself is the newest thing known.
    const headTs = patches.at(-1)?.originalTs ?? keyframe.ts
    response.json({ keyframe, patches, delayMs, headTs, telemetry: true })
  })
  return origin
}
