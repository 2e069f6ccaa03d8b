/*
 * Measures how alike two channels are and fades the sound between full volume and the closed gain.
 * For a stereo block, `process` updates the decaying sums, lets them decide whether the gate is
 * open unless the sound is too quiet, moves the gain one step and ramps the samples towards it.
 * Settings arrive through `receive` between blocks and act on the same state. The sums, the open
 * state and the gain carry over from block to block, so an instance serves a single continuous
 * stream.
 */
import {
  clampClosedGain,
  clampInputVolume,
  clampThreshold,
  type RadioGateMessage,
  type RadioGateOptions,
  type RadioGateReport,
} from './radioGateProtocol.ts'

type Channels = readonly Float32Array[]

/**
 * Time constants are the time in which a smoothed value covers about 63% of the way to a new one.
 */
const SUM_TIME_CONSTANT_MS = 60
const ATTACK_TIME_CONSTANT_MS = 10
const RELEASE_TIME_CONSTANT_MS = 250
const MONO_TIME_CONSTANT_MS = 20_000
const SUSTAIN_SECONDS = 0.05
/**
 * Longer than the sustain, so pauses between words don't close the gate. At 44,100 Hz it is 17,640
 * frames, reached after 138 blocks of 128.
 */
const HANGOVER_SECONDS = 0.4
/** The energy of one frame whose two channels both sit at -60 dBFS. */
const SILENT_FRAME_ENERGY = 2e-6
const MONO_SIDE_RATIO = 0.01
/**
 * From zero, the average needs 20 s * ln 10, about 46 s of mono sound above the silence floor, to
 * get here.
 */
const MONO_SHARE = 0.9
const GAIN_TOLERANCE = 0.00001

/**
 * Turns an on-board camera's sound down while nobody is on the radio. Speech is mixed identically
 * into both channels and engine noise is not, so the gate is open while they are correlated.
 *
 * It runs on the audio thread and allocates nothing per block apart from its reports.
 */
export class RadioGate {
  readonly #sampleRate: number
  readonly #report: (report: RadioGateReport) => void

  #openRho: number
  #closedGain: number
  #inputVolume: number
  #bypass: boolean

  /**
   * Zero until the first stereo block, whose differing length then makes `process` compute the
   * factors below.
   */
  #blockLength = 0
  #sumDecay = 0
  #attackCoef = 0
  #releaseCoef = 0
  #monoDecay = 0
  #silenceSum = 0

  #sumLR = 0
  #sumLL = 0
  #sumRR = 0
  #sumEnergy = 0
  #rho = 0
  #rhoPeak = 0
  #monoAverage = 0
  #mono = false
  #open = false
  /** For how many frames in a row the correlation has contradicted the open state. */
  #contraryFrames = 0
  #gain = 1

  #openEvents = false
  #meterIntervalFrames = 0
  #framesSinceMeter = 0
  #isDisposed = false

  constructor(
    sampleRate: number,
    options: Partial<RadioGateOptions>,
    report: (report: RadioGateReport) => void,
  ) {
    this.#sampleRate = sampleRate
    this.#report = report
    this.#openRho = clampThreshold(options.openRho)
    this.#closedGain = clampClosedGain(options.closedGain)
    this.#inputVolume = clampInputVolume(options.inputVolume)
    this.#bypass = options.bypass === true
    // This may call `report` before the constructor has returned, so the callback must not rely on
    // the finished gate.
    this.receive({ type: 'openEvents', enabled: options.openEvents === true })
  }

  receive(message: RadioGateMessage): void {
    switch (message.type) {
      case 'metering':
        this.#meterIntervalFrames =
          message.hz > 0 ? Math.max(1, Math.round(this.#sampleRate / message.hz)) : 0
        // Makes the next measured block send a record at once instead of after a full interval.
        this.#framesSinceMeter = this.#meterIntervalFrames
        break
      case 'threshold':
        this.#openRho = clampThreshold(message.value)
        break
      case 'closedGain':
        this.#closedGain = clampClosedGain(message.value)
        break
      case 'inputVolume':
        this.#inputVolume = clampInputVolume(message.value)
        // The silence floor depends on the volume. Before the first stereo block the length is 0,
        // and that block computes the factors anew.
        this.#computeFactors(this.#blockLength)
        break
      case 'bypass':
        this.#bypass = message.bypass
        break
      case 'openEvents':
        this.#openEvents = message.enabled
        if (message.enabled) this.#report({ type: 'open', open: this.#open })
        break
      case 'dispose':
        this.#isDisposed = true
    }
  }

  /** Gates one block. `detector` is the input without its lowest frequencies. Returns false once disposed. */
  process(input: Channels, detector: Channels, output: Channels): boolean {
    if (this.#isDisposed) return false
    if (output.length === 0) return true
    const left = input[0]
    const right = input[1]
    // Without input there is nothing to measure: the output is silent, and the sums, gain and open
    // state stay as they were.
    if (!left) {
      for (const channel of output) channel.fill(0)
      return true
    }

    if (right) {
      if (left.length !== this.#blockLength) this.#computeFactors(left.length)
      // Correlation needs both detector channels; with fewer, the unfiltered input stands in.
      const hasDetector = detector.length >= 2
      this.#addBlock(left, right, hasDetector ? detector : input)
      // In silence the correlation says nothing, so the open state and the count of contrary
      // frames are frozen. An open gate stays open.
      if (this.#sumEnergy >= this.#silenceSum) {
        this.#watchForMono()
        this.#followCorrelation()
      }
      // Must be read before `#moveGain` so that the ramp starts where the last block ended.
      const previousGain = this.#gain
      this.#moveGain()
      applyRamp(left, output[0], previousGain, this.#gain)
      applyRamp(right, output[1], previousGain, this.#gain)
    } else {
      for (const channel of output) channel.set(left)
      // A single channel passes at full volume, so a return to stereo ramps from 1.
      this.#gain = 1
    }
    this.#meter(left.length)
    return true
  }

  /**
   * Deriving the factors from the block's duration keeps the timing the same at any block length
   * or sample rate. The floor covers a whole block, and energy goes with the square of the volume:
   * 128 frames at volume 0.5 give 2e-6 * 128 * 0.25 = 6.4e-5.
   */
  #computeFactors(blockLength: number): void {
    const blockMs = (blockLength / this.#sampleRate) * 1000
    this.#blockLength = blockLength
    this.#sumDecay = Math.exp(-blockMs / SUM_TIME_CONSTANT_MS)
    this.#attackCoef = Math.exp(-blockMs / ATTACK_TIME_CONSTANT_MS)
    this.#releaseCoef = Math.exp(-blockMs / RELEASE_TIME_CONSTANT_MS)
    this.#monoDecay = Math.exp(-blockMs / MONO_TIME_CONSTANT_MS)
    this.#silenceSum = SILENT_FRAME_ENERGY * blockLength * this.#inputVolume ** 2
  }

  #addBlock(left: Float32Array, right: Float32Array, detector: Channels): void {
    const detectedLeft = detector[0] ?? left
    const detectedRight = detector[1] ?? right
    const decay = this.#sumDecay
    // Loudness is taken from the full input, not from the detector, so the silence check also
    // counts low frequencies.
    const energy = dot(left, left) + dot(right, right)
    this.#sumLR = smooth(this.#sumLR, dot(detectedLeft, detectedRight), decay)
    this.#sumLL = smooth(this.#sumLL, dot(detectedLeft, detectedLeft), decay)
    this.#sumRR = smooth(this.#sumRR, dot(detectedRight, detectedRight), decay)
    this.#sumEnergy = smooth(this.#sumEnergy, energy, decay)
  }

  #watchForMono(): void {
    if (this.#mono) return
    // The energies of L - R and L + R follow from the sums without another loop. For equally loud
    // channels, a ratio below 0.01 means a correlation above about 0.98.
    const differenceEnergy = this.#sumLL + this.#sumRR - 2 * this.#sumLR
    const sumEnergy = this.#sumLL + this.#sumRR + 2 * this.#sumLR
    const isMonoBlock = differenceEnergy < MONO_SIDE_RATIO * sumEnergy
    this.#monoAverage = smooth(this.#monoAverage, isMonoBlock ? 1 : 0, this.#monoDecay)
    this.#mono = this.#monoAverage >= MONO_SHARE
    if (this.#mono) this.#report({ type: 'mono' })
  }

  #followCorrelation(): void {
    const product = this.#sumLL * this.#sumRR
    // Dividing by both levels makes the result independent of loudness, from -1 to 1. A channel
    // without energy gives 0 rather than NaN.
    this.#rho = product > 0 ? this.#sumLR / Math.sqrt(product) : 0
    this.#rhoPeak = Math.max(this.#rhoPeak, this.#rho)

    const isSpeech = this.#rho >= this.#openRho
    // One measured block that agrees with the current state restarts the wait.
    this.#contraryFrames = isSpeech === this.#open ? 0 : this.#contraryFrames + this.#blockLength
    const waitSeconds = this.#open ? HANGOVER_SECONDS : SUSTAIN_SECONDS
    if (this.#contraryFrames < Math.round(waitSeconds * this.#sampleRate)) return
    this.#open = isSpeech
    this.#contraryFrames = 0
    if (this.#openEvents) this.#report({ type: 'open', open: isSpeech })
  }

  #moveGain(): void {
    const target = this.#open || this.#bypass ? 1 : this.#closedGain
    // Rising takes the fast attack and falling the slow release. With 128 frames at 44,100 Hz,
    // opening from 0.1 gives about 0.75 * 0.1 + 0.25 * 1 = 0.33 after one block.
    const coefficient = target > this.#gain ? this.#attackCoef : this.#releaseCoef
    const gain = smooth(this.#gain, target, coefficient)
    // Smoothing alone only creeps towards the target; snapping lets an open gate reach exactly 1.
    this.#gain = Math.abs(gain - target) < GAIN_TOLERANCE ? target : gain
  }

  #meter(blockLength: number): void {
    if (this.#meterIntervalFrames > 0) {
      this.#framesSinceMeter += blockLength
      if (this.#framesSinceMeter < this.#meterIntervalFrames) return
      this.#report({ rho: this.#rho, rhoPeak: this.#rhoPeak, gain: this.#gain, open: this.#open })
      this.#framesSinceMeter = 0
    }
    // Reached after a record, or on each block while metering is off. The early return above skips
    // it, which keeps the peak until it has been sent.
    this.#rhoPeak = this.#rho
  }
}

function smooth(held: number, next: number, decay: number): number {
  return decay * held + (1 - decay) * next
}

function dot(a: Float32Array, b: Float32Array): number {
  let sum = 0
  // Samples missing from a shorter `b` count as 0.
  for (let index = 0; index < a.length; index++) sum += (a[index] ?? 0) * (b[index] ?? 0)
  return sum
}

/** A gain that jumped from block to block would be heard as clicks. */
function applyRamp(
  input: Float32Array,
  output: Float32Array | undefined,
  from: number,
  to: number,
) {
  if (!output) return
  const step = (to - from) / input.length
  for (let index = 0; index < input.length; index++) {
    // The last sample gets exactly `to`. Each sample is read before it is written, so input and
    // output may be the same array.
    output[index] = (input[index] ?? 0) * (from + step * (index + 1))
  }
}
