import { useEffect, useRef } from 'react'

/** Calls `callback` after a render in which `value` has changed; never for the first value. */
export function useChangeEffect<Value>(
  value: Value,
  callback: (previous: Value, value: Value) => void,
  same: (previous: Value, value: Value) => boolean = Object.is,
): void {
  const remembered = useRef(value)
  useEffect(() => {
    const previous = remembered.current
    if (same(previous, value)) return
    remembered.current = value
    callback(previous, value)
  }, [value, callback, same])
}
