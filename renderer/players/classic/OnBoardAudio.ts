/*
 * Takes the sound of a video element into a Web Audio graph, splits it into its two channels and
 * sends them through one gain each to a separate audio element. Panning changes only the two
 * gains, so the graph stays as it was built. The hook ties one such graph to each ready engine and
 * returns undefined while there is none.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { PanDirection } from '../channelPanner.ts'
import type { SdkPlayer } from './engine/SdkPlayer.ts'
import { useIsReady } from './engine/useIsReady.ts'

/**
 * The pairs are the gains of the left and the right channel. With [1, 0] only the left one is
 * heard, and since it reaches the destination as mono, it plays in both ears.
 */
const GAINS = {
  [PanDirection.CENTER]: [1, 1],
  [PanDirection.LEFT]: [1, 0],
  [PanDirection.RIGHT]: [0, 1],
} as const

const NEXT_DIRECTION = {
  [PanDirection.CENTER]: PanDirection.RIGHT,
  [PanDirection.RIGHT]: PanDirection.LEFT,
  [PanDirection.LEFT]: PanDirection.CENTER,
}

/** Plays the two channels of an on-board stream mixed, or one of them alone, in both ears. */
export class OnBoardAudio {
  /** The video element's sound comes out of this element, and so on this element's device. */
  readonly output = new Audio()
  readonly #context = new AudioContext({ latencyHint: 'interactive' })
  readonly #left = this.#context.createGain()
  readonly #right = this.#context.createGain()
  #direction = PanDirection.CENTER

  constructor(video: HTMLVideoElement, sinkId: string | undefined) {
    const destination = this.#context.createMediaStreamDestination()
    const splitter = this.#context.createChannelSplitter(2)
    // From here on the video element's sound flows into the graph instead of to its own device.
    this.#context.createMediaElementSource(video).connect(splitter)
    // connect returns the node it was given, which allows the chain. The second argument picks the
    // splitter's output, 0 for left and 1 for right.
    splitter.connect(this.#left, 0).connect(destination)
    splitter.connect(this.#right, 1).connect(destination)

    this.output.srcObject = destination.stream
    this.output.play().catch(logAudioFailure)
    if (sinkId) this.setSinkId(sinkId)
  }

  get direction(): PanDirection {
    return this.#direction
  }

  cyclePan(): void {
    this.#direction = NEXT_DIRECTION[this.#direction]
    const [left, right] = GAINS[this.#direction]
    this.#left.gain.value = left
    this.#right.gain.value = right
  }

  setSinkId(sinkId: string): void {
    this.output.setSinkId(sinkId).catch(logAudioFailure)
  }

  close(): void {
    this.output.srcObject = null
    this.#context.close().catch(logAudioFailure)
  }
}

/** Builds the audio graph once the engine is ready, and closes it when the engine goes. */
export function useOnBoardAudio(engine: SdkPlayer | null, sinkId: string | undefined) {
  const [audio, setAudio] = useState<OnBoardAudio>()
  const isReady = useIsReady(engine)
  const getSinkId = useEffectEvent(() => sinkId)

  useEffect(() => {
    if (!engine || !isReady) return undefined
    try {
      // The device is read through an effect event, so a later change of device doesn't rebuild
      // the graph. It has to reach the existing one through setSinkId.
      const created = new OnBoardAudio(engine.video, getSinkId())
      setAudio(created)
      return () => {
        created.close()
        setAudio(undefined)
      }
    } catch (error) {
      // The void makes this return undefined, so a failed build leaves the effect without a
      // cleanup.
      return void logAudioFailure(error)
    }
  }, [engine, isReady])

  return audio
}

function logAudioFailure(error: unknown): void {
  console.error('[player] The on-board audio output failed', error)
}
