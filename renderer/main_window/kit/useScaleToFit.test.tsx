import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { useScaleToFit } from './useScaleToFit.ts'

test('content shrinks with the tighter side of its box, never grows, and ignores a hidden box', () => {
  let tellResize: (() => void) | undefined
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(listener: () => void) {
        tellResize = listener
      }
      observe() {}
      disconnect() {
        tellResize = undefined
      }
    },
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  const boxRef = { current: { clientWidth: 960, clientHeight: 720 } as HTMLElement }
  const { result, unmount } = renderHook(() => useScaleToFit(boxRef, 1920, 1080))

  function scaleAt(clientWidth: number, clientHeight: number): number {
    Object.assign(boxRef.current, { clientWidth, clientHeight })
    act(() => tellResize?.())
    return result.current
  }

  // For content of 1920 by 1080, a box of 960 by 720 gives min(0.5, 0.67) = 0.5 and one of 960 by
  // 270 gives 0.25. The empty box leaves 0.25 standing, and 4000 by 3000 is capped at 1.
  expect([result.current, scaleAt(960, 270), scaleAt(0, 0), scaleAt(4000, 3000)]).toEqual([
    0.5, 0.25, 0.25, 1,
  ])
  // Disconnecting clears `tellResize`, which shows that the hook let go of its observer.
  unmount()
  expect(tellResize).toBeUndefined()
})
