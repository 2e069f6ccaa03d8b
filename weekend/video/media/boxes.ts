/** An MP4 box. Both buffers are views into the one it was read from. */
export interface Box {
  readonly type: string
  readonly whole: Buffer
  readonly payload: Buffer
}

export const BOX_HEADER_BYTES = 8

/** Boxes that have fields of their own in front of their children. */
const FIELD_BYTES: Readonly<Record<string, number>> = { stsd: 8 }

export function readBoxes(bytes: Buffer): Box[] {
  const boxes: Box[] = []
  for (let offset = 0; offset < bytes.length; ) {
    const whole = bytes.subarray(offset, offset + bytes.readUInt32BE(offset))
    const type = whole.toString('latin1', 4, BOX_HEADER_BYTES)
    if (!type) throw new Error(`No MP4 box at byte ${offset}`)
    boxes.push({ type, whole, payload: whole.subarray(BOX_HEADER_BYTES) })
    offset += whole.length
  }
  return boxes
}

export function writeBox(type: string, ...parts: readonly Buffer[]): Buffer {
  const size = parts.reduce((sum, part) => sum + part.length, BOX_HEADER_BYTES)
  return Buffer.concat([words(size), Buffer.from(type, 'latin1'), ...parts])
}

/** The payload of the box at a path such as "moof/traf/tfdt", as a view into `bytes`. */
export function findPayload(bytes: Buffer, path: string): Buffer {
  return path.split('/').reduce((parent, type) => {
    const box = readBoxes(parent).find((child) => child.type === type)
    if (!box) throw new Error(`No box "${type}" on the way to "${path}"`)
    return box.payload
  }, bytes)
}

/** A copy of `bytes` in which `replace` gives the box at `path`, and its parents fit around it. */
export function replaceBox(
  bytes: Buffer,
  path: string,
  replace: (payload: Buffer) => Buffer,
): Buffer {
  const [wanted, ...deeper] = path.split('/')
  return Buffer.concat(
    readBoxes(bytes).map(({ type, whole, payload }) => {
      if (type !== wanted) return whole
      if (deeper.length === 0) return replace(payload)
      const fields = payload.subarray(0, FIELD_BYTES[type] ?? 0)
      const children = replaceBox(payload.subarray(fields.length), deeper.join('/'), replace)
      return writeBox(type, fields, children)
    }),
  )
}

/** Big-endian numbers of 32 bits. */
export function words(...values: readonly number[]): Buffer {
  const bytes = Buffer.alloc(values.length * 4)
  for (const [index, value] of values.entries()) bytes.writeUInt32BE(value, index * 4)
  return bytes
}
