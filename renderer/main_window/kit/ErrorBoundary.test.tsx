/*
 * Checks that the error boundary shows its fallback after a failure, and that only a changed reset
 * key brings the children back.
 */
import { cleanup, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { ErrorBoundary } from './ErrorBoundary.tsx'

afterEach(cleanup)

function Broken(): never {
  throw new Error('No laps')
}

// Null has to stay distinct from a missing fallback: it shows nothing, not the default text.
test.each([
  [undefined, 'Something went wrong'],
  [null, ''],
])('a failure with the fallback %s leaves "%s", for good', (fallback, text) => {
  const onError = vi.fn()
  const { container, rerender } = render(
    <ErrorBoundary fallback={fallback} onError={onError}>
      <Broken />
    </ErrorBoundary>,
  )
  // The children are healthy now, but without reset keys the fallback must stay.
  rerender(<ErrorBoundary fallback={fallback}>Mended</ErrorBoundary>)

  expect(container.textContent).toBe(text)
  expect(onError).toHaveBeenCalledExactlyOnceWith(new Error('No laps'), expect.anything())
})

test('a new reset key tries the children again, also when it is the one that broke them', () => {
  const Lap = ({ lap }: { lap: number }) => (lap === 7 ? <Broken /> : `Lap ${lap}`)
  const page = (lap: number, key = lap) => (
    <ErrorBoundary resetKeys={['f1', key]}>
      <Lap lap={lap} />
    </ErrorBoundary>
  )
  const { container, rerender } = render(page(6))

  // `page(7)` breaks in the same render that brings key 7. `page(8, 7)` has a healthy lap but the
  // old key, so it stays failed, and `page(8)` recovers through its new key.
  const texts = [page(7), page(8, 7), page(8)].map((next) => {
    rerender(next)
    return container.textContent
  })

  expect(texts).toEqual(['Something went wrong', 'Something went wrong', 'Lap 8'])
})
