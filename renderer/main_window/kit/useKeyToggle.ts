import { useState } from 'react'
import { usePageKeys } from './usePageKeys.ts'

/** A flag that the key turns over. */
export function useKeyToggle(key: string, isOnAtFirst = false): boolean {
  const [isOn, setIsOn] = useState(isOnAtFirst)
  usePageKeys(key, () => setIsOn((wasOn) => !wasOn))
  return isOn
}
