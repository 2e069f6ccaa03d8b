/*
 * Checks which drivers `useSlowDrivers` lists while a mock answers the engine's telemetry channel.
 * A small component prints the list as text, and the test polls that text, since each answer
 * arrives asynchronously. The clock is paused, so each poll asks about the same time, 61,000.
 */
import { expect, test, vi } from 'vitest'
import { LTEngineChannel } from '../../../shared/ipc/ltEngine.ts'
import type { SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { HotLapState } from '../../../shared/telemetry/queries.ts'
import { renderPage } from '../../../test/support/pages.tsx'
import { useSlowDrivers } from './useSlowDrivers.ts'

const CLOCK: SeriesClock = {
  mode: 'replay',
  speed: 1,
  paused: true,
  systemTime: 5,
  startTime: 7,
  offset: 61_000,
}
const STATE = { TimingData: { Lines: { 1: {}, 4: {}, 16: { InPit: true }, 44: {} } } }

function Slow({ isEnabled }: { isEnabled: boolean }) {
  return <output>{useSlowDrivers(STATE, CLOCK, isEnabled).join()}</output>
}

test("the engine's verdicts decide who is slow, and the pit flags where it has none", async () => {
  const verdict = (driverNumber: string, state: HotLapState) => ({
    driverNumber,
    state,
    lap: 3,
    lapStartTs: 9,
    reason: 'delta' as const,
  })
  // Car 1 is hot, 4 is not, 16 has no verdict but is in the pit, and 44 has neither: hence "4,16".
  let verdicts = [verdict('1', 'hot'), verdict('4', 'not-hot')]
  const answer = vi.fn((..._args: unknown[]) => ({
    ingestedTs: 61_000,
    catchingUp: false,
    verdicts,
  }))
  const { rerender } = await renderPage(<Slow isEnabled />, {
    answers: { [LTEngineChannel.TELEMETRY]: answer },
  })
  const shown = () => document.querySelector('output')?.textContent

  await expect.poll(shown).toBe('4,16')
  expect(answer.mock.lastCall).toEqual(['f1', 61_000, { kind: 'hot-laps' }])
  // The mock reads `verdicts` when it is called, so a later poll gets this list. Car 4 then has
  // neither verdict nor pit flag and drops out.
  verdicts = [verdict('1', 'not-hot')]
  await expect.poll(shown, { timeout: 10_000 }).toBe('1,16')
  rerender(<Slow isEnabled={false} />)
  expect(shown()).toBe('')
})
