import processorUrl from './RadioGateProcessor.ts?worker&url'
import {
  RADIO_GATE_HIGHPASS_HZ,
  RADIO_GATE_PROCESSOR_NAME,
  type RadioGateMessage,
  type RadioGateOptions,
  type RadioGateReport,
} from './radioGateProtocol.ts'

/** The options of the processor, and how many meter records it sends a second (0: none). */
export interface RadioGateSettings extends RadioGateOptions {
  readonly meterHz: number
}

/** A high-pass filter's Q is given in decibels. */
const BUTTERWORTH_Q = 20 * Math.log10(Math.SQRT1_2)

const loads = new WeakMap<AudioContext, Promise<void>>()

/** Loads the processor's script once for a context. A failed load is tried again by the next call. */
export function loadRadioGate(context: AudioContext): Promise<void> {
  let load = loads.get(context)
  if (!load) {
    load = context.audioWorklet.addModule(processorUrl)
    loads.set(context, load)
    load.catch(() => loads.delete(context))
  }
  return load
}

/** The page's side of one running processor, with the filter that feeds its detector input. */
export class RadioGateNode {
  readonly worklet: AudioWorkletNode
  readonly detector: BiquadFilterNode
  #settings: RadioGateSettings

  constructor(
    context: AudioContext,
    settings: RadioGateSettings,
    onReport: (report: RadioGateReport) => void,
  ) {
    const { meterHz, ...processorOptions } = settings
    this.#settings = settings
    this.worklet = new AudioWorkletNode(context, RADIO_GATE_PROCESSOR_NAME, {
      numberOfInputs: 2,
      numberOfOutputs: 1,
      outputChannelCount: [2],
      processorOptions,
    })
    this.worklet.port.onmessage = ({ data }) => onReport(data)
    if (meterHz > 0) this.#send({ type: 'metering', hz: meterHz })

    this.detector = new BiquadFilterNode(context, {
      type: 'highpass',
      frequency: RADIO_GATE_HIGHPASS_HZ,
      Q: BUTTERWORTH_Q,
      channelCount: 2,
      channelCountMode: 'explicit',
      channelInterpretation: 'discrete',
    })
    this.detector.connect(this.worklet, 0, 1)
  }

  /** Sends the processor those settings that have changed. */
  update(next: RadioGateSettings): void {
    const messages: Record<keyof RadioGateSettings, RadioGateMessage> = {
      openRho: { type: 'threshold', value: next.openRho },
      closedGain: { type: 'closedGain', value: next.closedGain },
      inputVolume: { type: 'inputVolume', value: next.inputVolume },
      bypass: { type: 'bypass', bypass: next.bypass },
      openEvents: { type: 'openEvents', enabled: next.openEvents },
      meterHz: { type: 'metering', hz: next.meterHz },
    }
    for (const name of Object.keys(messages) as (keyof RadioGateSettings)[]) {
      if (next[name] !== this.#settings[name]) this.#send(messages[name])
    }
    this.#settings = next
  }

  dispose(): void {
    this.worklet.port.onmessage = null
    this.#send({ type: 'dispose' })
    this.detector.disconnect()
    this.worklet.disconnect()
  }

  #send(message: RadioGateMessage): void {
    this.worklet.port.postMessage(message)
  }
}
