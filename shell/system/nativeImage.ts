import { existsSync, readFileSync } from 'node:fs'
import { notImplemented } from '../limits.ts'

type Offered = Pick<Electron.NativeImage, 'getSize' | 'isEmpty' | 'toDataURL' | 'toPNG'>

const PNG_SIGNATURE = 0x8950_4e47
const JPEG_SIGNATURE = 0xffd8

/**
 * A PNG or JPEG picture. Node has no picture codec, so resizing only notes the size, and Chromium
 * scales the picture when it draws it for a menu or the clipboard.
 */
export class NativeImage implements Offered {
  readonly #bytes: Buffer
  readonly #resizedTo?: Electron.Size

  constructor(bytes: Buffer, resizedTo?: Electron.Size) {
    this.#bytes = bytes
    this.#resizedTo = resizedTo
  }

  /** For the shell: the picture as it was given, before any resizing. */
  get sourceUrl(): string {
    const type = isPNG(this.#bytes) ? 'png' : 'jpeg'
    return `data:image/${type};base64,${this.#bytes.toString('base64')}`
  }

  getSize = () => this.#resizedTo ?? readSize(this.#bytes)
  isEmpty = () => this.getSize().width === 0

  /** The type can be JPEG, and names the size of a resized picture: "image/png;width=40;height=30". */
  toDataURL(): string {
    if (!this.#resizedTo) return this.sourceUrl
    const { width, height } = this.#resizedTo
    return this.sourceUrl.replace(';', `;width=${width};height=${height};`)
  }

  toPNG(): Buffer {
    if (this.isEmpty()) return Buffer.alloc(0)
    if (isPNG(this.#bytes) && !this.#resizedTo) return this.#bytes
    throw notImplemented('NativeImage.toPNG for a resized picture or a JPEG')
  }

  resize({ width, height }: Electron.ResizeOptions): NativeImage {
    if (this.isEmpty()) return this
    const size = this.getSize()
    const scale = width ? width / size.width : (height ?? size.height) / size.height
    return new NativeImage(this.#bytes, {
      width: width ?? Math.round(size.width * scale),
      height: height ?? Math.round(size.height * scale),
    })
  }
}

export const nativeImage = {
  createEmpty: () => new NativeImage(Buffer.alloc(0)),
  createFromBuffer: (bytes: Buffer) => new NativeImage(bytes),
  createFromDataURL: (url: string) =>
    new NativeImage(Buffer.from(url.slice(url.indexOf(',') + 1), 'base64')),
  createFromPath: (path: string) =>
    new NativeImage(existsSync(path) ? readFileSync(path) : Buffer.alloc(0)),
}

function isPNG(bytes: Buffer): boolean {
  return bytes.length >= 24 && bytes.readUInt32BE(0) === PNG_SIGNATURE
}

function readSize(bytes: Buffer): Electron.Size {
  if (isPNG(bytes)) return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
  const isJPEG = bytes.length >= 2 && bytes.readUInt16BE(0) === JPEG_SIGNATURE
  // A JPEG is a chain of segments, each with its length; a start-of-frame segment holds the size.
  for (let at = 2; isJPEG && at + 9 <= bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    if ([0xffc0, 0xffc1, 0xffc2].includes(bytes.readUInt16BE(at))) {
      return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) }
    }
  }
  return { width: 0, height: 0 }
}
