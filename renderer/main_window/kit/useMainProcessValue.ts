import { useEffect, useState } from 'react'
import type { Remover } from '../../../shared/remover.ts'

export interface MainProcessValue<Value> {
  readonly name: string
  get(): Promise<Value>
  subscribe(listener: (value: Value) => void): Remover
}

/**
 * The latest of a value that the main process owns; undefined until the first has arrived.
 *
 * Answer and changes come in the order in which they were made, so the last one wins.
 */
export function useMainProcessValue<Value>(source: MainProcessValue<Value>): Value | undefined {
  const [value, setValue] = useState<Value>()

  useEffect(() => {
    const unsubscribe = source.subscribe(setValue)
    source.get().then(setValue, (error) => console.error(`Couldn't read ${source.name}`, error))
    return unsubscribe
  }, [source])

  return value
}
