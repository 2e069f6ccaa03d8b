import { useEffect, useState } from 'react'
import type { Remover } from '../../../shared/remover.ts'

export interface MainProcessValue<Value> {
  readonly name: string
  get(): Promise<Value>
  subscribe(listener: (value: Value) => void): Remover
}

const followedAhead = new WeakMap<object, unknown>()

/** Follows a value for the rest of the page's life, so that it is there at the first render. Never rejects. */
export async function followAhead<Value>(source: MainProcessValue<Value>): Promise<void> {
  const keep = (value: Value) => followedAhead.set(source, value)
  source.subscribe(keep)
  // After a failure the hook asks again, and reports.
  await source.get().then(keep, () => {})
}

/** The value as it is now. One that is followed ahead costs no round trip. */
export async function readMainProcessValue<Value>(source: MainProcessValue<Value>): Promise<Value> {
  return followedAhead.has(source) ? (followedAhead.get(source) as Value) : source.get()
}

/**
 * The latest of a value that the main process owns; undefined until the first has arrived.
 *
 * Answer and changes come in the order in which they were made, so the last one wins.
 */
export function useMainProcessValue<Value>(source: MainProcessValue<Value>): Value | undefined {
  const [value, setValue] = useState(followedAhead.get(source) as Value | undefined)

  useEffect(() => {
    const unsubscribe = source.subscribe(setValue)
    if (followedAhead.has(source)) setValue(followedAhead.get(source) as Value)
    else
      source.get().then(setValue, (error) => console.error(`Couldn't read ${source.name}`, error))
    return unsubscribe
  }, [source])

  return value
}
