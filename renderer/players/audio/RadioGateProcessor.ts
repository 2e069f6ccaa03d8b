// The script of the audio worklet. It is built into a file of its own, and no page imports it.

import { RadioGate } from './RadioGate.ts'
import { RADIO_GATE_PROCESSOR_NAME, type RadioGateMessage } from './radioGateProtocol.ts'

// The worklet's globals, which TypeScript's DOM library doesn't declare.
declare const sampleRate: number
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort }
declare function registerProcessor(name: string, processor: unknown): void

const NO_CHANNELS: Float32Array[] = []

class RadioGateProcessor extends AudioWorkletProcessor {
  readonly #gate: RadioGate

  constructor({ processorOptions = {} }: AudioWorkletNodeOptions) {
    super()
    const { port } = this
    this.#gate = new RadioGate(sampleRate, processorOptions, (report) => port.postMessage(report))
    port.onmessage = ({ data }: MessageEvent<RadioGateMessage | undefined>) => {
      if (data) this.#gate.receive(data)
      if (data?.type === 'dispose') port.onmessage = null
    }
  }

  process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
    return this.#gate.process(
      inputs[0] ?? NO_CHANNELS,
      inputs[1] ?? NO_CHANNELS,
      outputs[0] ?? NO_CHANNELS,
    )
  }
}

registerProcessor(RADIO_GATE_PROCESSOR_NAME, RadioGateProcessor)
