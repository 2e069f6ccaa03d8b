import { PanDirection } from '../channelPanner.ts'
import type { RadioGateNode } from './RadioGateNode.ts'

/** For each input channel, its gain towards the left and towards the right speaker. */
const PAN_GAINS = {
  [PanDirection.CENTER]: [1, 0, 0, 1],
  [PanDirection.LEFT]: [1, 1, 0, 0],
  [PanDirection.RIGHT]: [0, 0, 1, 1],
} as const

const LIMITER = { threshold: -1, knee: 0, ratio: 20, attack: 0.003, release: 0.25 }

const capturedElements = new WeakSet<HTMLMediaElement>()

/**
 * Returns `undefined` for an element that has had a graph, since browsers allow only one in its
 * life, and when the system has no audio context to give. The video plays on in both cases.
 */
export function captureMediaElement(element: HTMLMediaElement): ChannelPannerGraph | undefined {
  if (capturedElements.has(element)) {
    console.warn('[player] Channel panner: media element already captured, skipping rebuild')
    return undefined
  }
  capturedElements.add(element)
  try {
    return new ChannelPannerGraph(element)
  } catch (error) {
    console.error('[player] Channel panner: failed to build the audio graph', error)
    return undefined
  }
}

/**
 * Takes over a media element's sound:
 * source → radio gate (optional) → splitter → four pan gains → merger → boost → limiter (optional).
 */
export class ChannelPannerGraph {
  readonly context = new AudioContext({ latencyHint: 'interactive' })
  readonly mediaElement: HTMLMediaElement
  /** The sound comes out of this element, and so on this element's output device. */
  readonly audioOutput = new Audio()
  readonly #source: MediaElementAudioSourceNode
  readonly #splitter = this.context.createChannelSplitter(2)
  readonly #merger = this.context.createChannelMerger(2)
  readonly #panGains: readonly GainNode[]
  readonly #boost = this.context.createGain()
  readonly #limiter = new DynamicsCompressorNode(this.context, LIMITER)
  readonly #destination = this.context.createMediaStreamDestination()
  #isLimiterActive = false
  #isClosed = false

  constructor(mediaElement: HTMLMediaElement) {
    this.mediaElement = mediaElement
    this.#source = this.context.createMediaElementSource(mediaElement)
    this.#panGains = [0, 1].flatMap((channel) =>
      [0, 1].map((speaker) => {
        const gain = this.context.createGain()
        this.#splitter.connect(gain, channel).connect(this.#merger, 0, speaker)
        return gain
      }),
    )
    this.#merger.connect(this.#boost).connect(this.#destination)
    this.audioOutput.srcObject = this.#destination.stream
    this.setPanDirection(PanDirection.CENTER)
    this.routeThrough(undefined)
  }

  /** A failure is logged, and the graph stays in use. */
  start(): void {
    Promise.all([this.context.resume(), this.audioOutput.play()]).catch((error) => {
      if (this.#isClosed) return
      console.error('[player] Channel panner: failed to start audio output', error)
    })
  }

  setPanDirection(direction: PanDirection): void {
    this.#panGains.forEach(({ gain }, index) => {
      gain.value = PAN_GAINS[direction][index] ?? 0
    })
  }

  applyBoost(boostGain: number): void {
    this.#boost.gain.value = Math.max(1, boostGain)
    const needsLimiter = boostGain > 1
    if (needsLimiter === this.#isLimiterActive) return
    this.#isLimiterActive = needsLimiter
    this.#boost.disconnect()
    this.#limiter.disconnect()
    const last = needsLimiter ? this.#boost.connect(this.#limiter) : this.#boost
    last.connect(this.#destination)
  }

  routeThrough(gate: RadioGateNode | undefined): void {
    if (this.#isClosed) return
    this.#source.disconnect()
    if (gate) this.#source.connect(gate.detector)
    const last = gate ? this.#source.connect(gate.worklet, 0, 0) : this.#source
    last.connect(this.#splitter)
  }

  /** Never rejects. */
  async teardown(): Promise<void> {
    this.#isClosed = true
    try {
      this.audioOutput.pause()
      this.audioOutput.srcObject = null
      const input = [this.#source, this.#splitter, ...this.#panGains]
      const output = [this.#merger, this.#boost, this.#limiter, this.#destination]
      for (const node of [...input, ...output]) node.disconnect()
      await this.context.close()
    } catch (error) {
      console.error('[player] Channel panner: teardown failed', error)
    }
  }
}
