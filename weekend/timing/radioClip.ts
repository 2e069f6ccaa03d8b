import { Random } from '../session/random.ts'

const SAMPLE_RATE = 8000
const BEEP_S = 0.25
const SYLLABLE_S = 0.18

/** A few seconds of WAV sound: the radio's beep, then a murmur with the rhythm of speech. */
export function makeRadioClip(seed: number): Buffer {
  const random = new Random(seed)
  const beep = tone(BEEP_S, (seconds) => 0.4 * Math.sin(2 * Math.PI * 1200 * seconds))
  const syllables = Array.from({ length: random.wholeNumber(12, 28) }, () => {
    const pitch = random.between(110, 170)
    const vowel = random.between(450, 950)
    const loudness = random.chance(0.2) ? 0 : random.between(0.3, 0.6)
    return tone(SYLLABLE_S, (seconds) => {
      const sincePulse = seconds % (1 / pitch)
      const voice = Math.sin(2 * Math.PI * vowel * sincePulse) * Math.exp(-400 * sincePulse)
      const swell = Math.sin((Math.PI * seconds) / SYLLABLE_S)
      return loudness * swell * voice + random.between(-0.02, 0.02)
    })
  })
  const samples = Buffer.concat([beep, ...syllables])
  return Buffer.concat([wavHeader(samples.length), samples])
}

/** Unsigned 8-bit samples of a wave between -1 and 1. */
function tone(lengthS: number, waveAt: (seconds: number) => number): Uint8Array {
  const length = Math.round(lengthS * SAMPLE_RATE)
  return Uint8Array.from({ length }, (_, index) => 128 + 127 * waveAt(index / SAMPLE_RATE))
}

function wavHeader(sampleCount: number): Buffer {
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(36 + sampleCount, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20) // Uncompressed
  header.writeUInt16LE(1, 22) // Channels
  header.writeUInt32LE(SAMPLE_RATE, 24)
  header.writeUInt32LE(SAMPLE_RATE, 28) // Bytes a second
  header.writeUInt16LE(1, 32) // Bytes a sample
  header.writeUInt16LE(8, 34) // Bits a sample
  header.write('data', 36)
  header.writeUInt32LE(sampleCount, 40)
  return header
}
