/*
 * Plays one sound at a time through an audio element kept in a ref, and silences it when the
 * component goes away.
 */
import { useEffect, useRef } from 'react'

/** Gives `play`, which starts the sound from its beginning, and `stop`. */
export function useSound(
  source: string,
  { volume = 1 } = {},
): [play: () => void, stop: () => void] {
  const audio = useRef<HTMLAudioElement>(undefined)
  useEffect(() => () => audio.current?.pause(), [])

  function stop(): void {
    audio.current?.pause()
  }

  function play(): void {
    // Without this the old element would play on, out of reach of `stop` once the ref is replaced.
    stop()
    audio.current = new Audio(source)
    audio.current.volume = volume
    audio.current.play().catch((error) => console.warn('[sound] could not play:', error))
  }

  return [play, stop]
}
