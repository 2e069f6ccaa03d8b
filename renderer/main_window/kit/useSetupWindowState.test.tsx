/*
 * Runs the hook in a window whose address carries a saved state, and reads what reaches the main
 * process through the bridge. The tests cover how saved values and defaults are merged, and how
 * updates add up.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { SetupManagerChannel } from '../../../shared/ipc/setupManager.ts'
import { installBridge } from '../../../test/support/pages.tsx'
import { useSetupWindowState } from './useSetupWindowState.ts'

type State = Record<string, unknown>

function openWindow(savedState: string, defaults?: State) {
  const main = installBridge()
  // The hook reads the address during its first render, so the state has to be there before
  // `renderHook`.
  history.replaceState(null, '', `/?${new URLSearchParams({ setupWindowState: savedState })}#/`)
  const hook = renderHook((props) => useSetupWindowState<State>('f1tv.player', props.defaults), {
    initialProps: { defaults },
  })
  const sent = (channel: SetupManagerChannel) => main.requests(channel).map(([, state]) => state)
  return { ...hook, sent }
}

test('saved values win over the first defaults, and defaults that change win over both', () => {
  // At first only `b` is missing from the saved state and taken from the defaults. Equal defaults
  // in a new object register nothing. Then `a` goes from 1 to 4 and replaces the saved 5, while
  // `c`, still 3, leaves the saved 7 alone.
  const { result, rerender, sent } = openWindow('{"a":5,"c":7}', { a: 1, b: 2, c: 3 })
  rerender({ defaults: { a: 1, b: 2, c: 3 } })
  rerender({ defaults: { a: 4, b: 2, c: 3 } })

  expect(sent(SetupManagerChannel.REGISTER_WINDOW)).toEqual([
    { a: 5, b: 2, c: 7 },
    { a: 4, b: 2, c: 7 },
  ])
  expect(result.current.state).toEqual({ a: 4, b: 2, c: 7 })
})

test.each(['[1]', '{broken'])('a saved state of %s gives way to the defaults', (savedState) => {
  expect(openWindow(savedState, { a: 1 }).result.current.state).toEqual({ a: 1 })
})

test('updates between two renders build on each other and send the whole state', () => {
  // No render happens between the two calls, so the second must read `x` as 1 from the ref; the
  // rendered state would still say 0.
  const { result, sent } = openWindow('{"x":0,"y":2}')
  act(() => {
    result.current.updateState({ x: 1 })
    result.current.updateState(({ x }) => ({ z: x }))
  })

  expect(sent(SetupManagerChannel.UPDATE_STATE)).toEqual([
    { x: 1, y: 2 },
    { x: 1, y: 2, z: 1 },
  ])
})
