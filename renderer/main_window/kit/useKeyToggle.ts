import { useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'

/** A flag that the key turns over, except while the user types in a field. */
export function useKeyToggle(key: string, isOnAtFirst = false): boolean {
  const [isOn, setIsOn] = useState(isOnAtFirst)
  useHotkeys(key, () => setIsOn((wasOn) => !wasOn))
  return isOn
}
