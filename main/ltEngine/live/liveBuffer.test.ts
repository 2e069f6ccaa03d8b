/*
 * Checks that jumps back in a `LiveBuffer` reuse stored states and still include late patches.
 */
import { expect, test } from 'vitest'
import { LiveBuffer } from './liveBuffer.ts'

test('a longer delay folds few patches again, and misses none that has come late', () => {
  let readCount = 0
  const buffer = LiveBuffer.fromState({ LapCount: { TotalLaps: 52 } }, 0)
  const insert = (ts: number, name: string) =>
    buffer.insert({
      ts,
      originalTs: ts,
      topic: 'DriverList',
      get data() {
        readCount++
        return { [name]: { Line: ts } }
      },
    })
  for (let ts = 1; ts <= 9000; ts++) {
    insert(ts, `${ts % 50}`)
    buffer.advanceTo(ts)
  }

  readCount = 0
  // The keyframe near patch 8000 is dropped, so folding starts near 6000 and reads about 1990
  // patches.
  buffer.jumpTo(7990)
  expect(readCount).toBeLessThan(2000)

  // Gets the time of the last folded patch, 7990.
  insert(7000, 'late')
  buffer.advanceTo(9000)
  buffer.jumpTo(8900)
  expect(buffer.state).toEqual(new LiveBuffer([...buffer.patches], 8900).state)
  expect(buffer.state.DriverList).toHaveProperty('late')
})
