/*
 * Binds keys for pause, mute and seeking to the radio page's audio element. The handlers go
 * through `withAudio`, which looks the element up at the time of the key press, so they work
 * across renders and do nothing while it isn't mounted.
 */
import type { RefObject } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'

const EARLIEST_POSITION_SECONDS = 2

/**
 * The hotkeys library matches modifiers exactly, so `up` alone wouldn't fire with Shift held. Each
 * combination is therefore registered by name.
 */
const withModifiers = (key: string) =>
  ['', 'alt+', 'ctrl+', 'meta+', 'shift+'].map((held) => held + key)

/** The radio page's keys. `targetLatency` is in seconds, and only these keys change it. */
export function useRadioShortcuts(
  audioRef: RefObject<HTMLAudioElement | null>,
  targetLatency: RefObject<number>,
): void {
  const withAudio =
    (act: (audio: HTMLAudioElement, event: KeyboardEvent) => void) => (event: KeyboardEvent) => {
      event.preventDefault()
      if (audioRef.current) act(audioRef.current, event)
    }

  // The audio element and buttons act on Space themselves while they have the focus.
  useHotkeys('space', withAudio(togglePause), {
    ignoreEventWhen: ({ target }) => target instanceof Element && target.matches('audio, button'),
  })
  useHotkeys(
    'm',
    withAudio((audio) => {
      audio.muted = !audio.muted
    }),
  )
  useHotkeys(
    withModifiers('up'),
    withAudio((audio, event) => {
      const step = getStepSeconds(event)
      targetLatency.current += step
      if (audio.buffered.length === 0) return
      // Stops at the end of the first buffered range: from 30 s with a step of 1 and a buffer up
      // to 30.4 s, the position becomes 30.4.
      audio.currentTime = Math.min(audio.currentTime + step, audio.buffered.end(0))
    }),
  )
  useHotkeys(
    withModifiers('down'),
    withAudio((audio, event) => {
      const step = getStepSeconds(event)
      targetLatency.current -= step
      // Near the start the position is held at 2 s, so a step of 1 from 2.5 s gives 2.
      audio.currentTime = Math.max(audio.currentTime - step, EARLIEST_POSITION_SECONDS)
    }),
  )
  useHotkeys(
    'l',
    withAudio((audio) => {
      audio.currentTime = targetLatency.current
    }),
  )
}

function togglePause(audio: HTMLAudioElement): void {
  if (audio.paused) audio.play().catch((error) => console.warn("[radio] Couldn't play", error))
  else audio.pause()
}

function getStepSeconds({ metaKey, ctrlKey, shiftKey, altKey }: KeyboardEvent): number {
  if (metaKey || ctrlKey) return 0.5
  if (shiftKey) return 0.1
  return altKey ? 0.01 : 1
}
