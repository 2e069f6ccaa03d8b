import { createCipheriv, randomBytes } from 'node:crypto'
import { BOX_HEADER_BYTES, findPayload, replaceBox, words, writeBox } from './boxes.ts'

// Common Encryption of H.264, scheme "cenc". ffmpeg can't do it for fragments.

/** 16 bytes each. */
export interface ContentKey {
  readonly id: Buffer
  readonly value: Buffer
}

export const WIDEVINE_SYSTEM_ID = 'edef8ba9-79d6-4ace-a3c8-27dcd51d21ed'
const COMMON_SYSTEM_ID = '1077efec-c0b2-4d02-ace3-3c1e52e2fb4b'

const VECTOR_BYTES = 8
const BLOCK_BYTES = 16
/** Enough for a slice's length and header, which a player reads before it decrypts. */
const CLEAR_SLICE_BYTES = 32
/** The vector, the number of subsamples, and the two lengths of the only one. */
const SAMPLE_ENTRY_BYTES = VECTOR_BYTES + 2 + 6

const RunFlag = { FIRST_SAMPLE_FLAGS: 0x4, DURATION: 0x100, SIZE: 0x200 } as const
const HAS_SUBSAMPLES = 0x2

/** Names the key to Widevine, and to the clear-key system that tests put in its place. */
export function writeKeyRequestData({ id }: ContentKey): Buffer {
  const widevineData = Buffer.concat([Buffer.from([0x12, id.length]), id])
  return Buffer.concat([
    writeBox(
      'pssh',
      words(0),
      uuidBytes(WIDEVINE_SYSTEM_ID),
      words(widevineData.length),
      widevineData,
    ),
    writeBox('pssh', words(1 << 24), uuidBytes(COMMON_SYSTEM_ID), words(1), id, words(0)),
  ])
}

export function protectHeader(header: Buffer, { id }: ContentKey): Buffer {
  const protection = writeBox(
    'sinf',
    writeBox('frma', Buffer.from('avc1')),
    writeBox('schm', words(0), Buffer.from('cenc'), words(0x10000)),
    writeBox('schi', writeBox('tenc', words(0), Buffer.from([0, 0, 1, VECTOR_BYTES]), id)),
  )
  return replaceBox(header, 'moov/trak/mdia/minf/stbl/stsd/avc1', (entry) =>
    writeBox('encv', entry, protection),
  )
}

export function encryptFragment(fragment: Buffer, key: ContentKey): Buffer {
  const encrypted = Buffer.from(fragment)
  const run = findPayload(encrypted, 'moof/traf/trun')
  const entries = readSamples(run, findPayload(encrypted, 'mdat')).map((sample) =>
    encryptSample(sample, key),
  )

  // The track's box ends the "moof", so what is appended to it begins where that ends now.
  const movieBytes = BOX_HEADER_BYTES + findPayload(encrypted, 'moof').length
  const entriesOffset = movieBytes + BOX_HEADER_BYTES + 8
  const added = Buffer.concat([
    writeBox('senc', words(HAS_SUBSAMPLES, entries.length), ...entries),
    writeBox('saiz', words(0), Buffer.from([SAMPLE_ENTRY_BYTES]), words(entries.length)),
    writeBox('saio', words(0, 1, entriesOffset)),
  ])
  const samplesOffset = run.readUInt32BE(8)
  run.writeUInt32BE(samplesOffset + added.length, 8)
  return replaceBox(encrypted, 'moof/traf', (track) => writeBox('traf', track, added))
}

function readSamples(run: Buffer, data: Buffer): Buffer[] {
  const flags = run.readUInt32BE(0)
  const count = run.readUInt32BE(4)
  if (!(flags & RunFlag.SIZE)) throw new Error("The fragment doesn't list the sizes of its samples")
  const table = run.subarray(flags & RunFlag.FIRST_SAMPLE_FLAGS ? 16 : 12)
  const sizeOffset = flags & RunFlag.DURATION ? 4 : 0

  let end = 0
  return Array.from({ length: count }, (_, index) => {
    const start = end
    end += table.readUInt32BE((index * table.length) / count + sizeOffset)
    return data.subarray(start, end)
  })
}

/** Encrypts the sample's only slice, which is its last unit, in place; gives its entry for "senc". */
function encryptSample(sample: Buffer, key: ContentKey): Buffer {
  let slice = sample
  while (4 + slice.readUInt32BE(0) < slice.length) slice = slice.subarray(4 + slice.readUInt32BE(0))
  const blocks = Math.floor(Math.max(0, slice.length - CLEAR_SLICE_BYTES) / BLOCK_BYTES)
  const secret = sample.subarray(sample.length - blocks * BLOCK_BYTES)

  const vector = randomBytes(VECTOR_BYTES)
  const counter = Buffer.concat([vector], BLOCK_BYTES)
  createCipheriv('aes-128-ctr', key.value, counter).update(secret).copy(secret)

  const subsamples = Buffer.alloc(SAMPLE_ENTRY_BYTES - VECTOR_BYTES)
  subsamples.writeUInt16BE(1, 0)
  subsamples.writeUInt16BE(sample.length - secret.length, 2)
  subsamples.writeUInt32BE(secret.length, 4)
  return Buffer.concat([vector, subsamples])
}

function uuidBytes(uuid: string): Buffer {
  return Buffer.from(uuid.replaceAll('-', ''), 'hex')
}
