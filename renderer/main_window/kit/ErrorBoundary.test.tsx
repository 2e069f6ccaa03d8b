import { cleanup, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { ErrorBoundary } from './ErrorBoundary.tsx'

afterEach(cleanup)

function Broken(): never {
  throw new Error('No laps')
}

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
  rerender(<ErrorBoundary fallback={fallback}>Mended</ErrorBoundary>)

  expect(container.textContent).toBe(text)
  expect(onError).toHaveBeenCalledExactlyOnceWith(new Error('No laps'), expect.anything())
})
