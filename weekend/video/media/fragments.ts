import { findPayload, readBoxes } from './boxes.ts'

/** A fragmented MP4 file of one track, in the pieces that a player asks for. */
export interface Clip {
  readonly header: Buffer
  readonly fragments: readonly Buffer[]
}

export function splitClip(file: Buffer): Clip {
  const boxes = readBoxes(file)
  const header = boxes.filter(({ type }) => type === 'ftyp' || type === 'moov')
  return {
    header: Buffer.concat(header.map(({ whole }) => whole)),
    fragments: boxes.flatMap(({ type, whole }, index) => {
      const samples = boxes[index + 1]
      return type === 'moof' && samples ? [Buffer.concat([whole, samples.whole])] : []
    }),
  }
}

/** A copy of `fragment` that plays at `decodeTime`, counted in its track's time scale. */
export function moveFragment(fragment: Buffer, decodeTime: number): Buffer {
  const moved = Buffer.from(fragment)
  findPayload(moved, 'moof/traf/tfdt').writeBigUInt64BE(BigInt(decodeTime), 4)
  return moved
}
