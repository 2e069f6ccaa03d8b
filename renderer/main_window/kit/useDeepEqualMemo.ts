import { useRef } from 'react'
import { isStructurallyEqual } from '../../../shared/records.ts'

/** The value of an earlier render for as long as the new one says the same. For JSON values. */
export function useDeepEqualMemo<Value>(value: Value): Value {
  const kept = useRef(value)
  if (!isStructurallyEqual(kept.current, value, isLooselySame)) kept.current = value
  return kept.current
}

/** Ids come as numbers from services and as texts from routes; null and absent both mean none. */
function isLooselySame(a: unknown, b: unknown): boolean {
  const normalize = (value: unknown) =>
    typeof value === 'number' ? String(value) : (value ?? null)
  return normalize(a) === normalize(b)
}
