/*
 * Decodes the clipboard's PNG inside the page and returns only its size and whether it's all red.
 */
import type { Page } from 'playwright-core'

/** Returns `undefined` while the clipboard holds no picture. */
export function readClipboardPicture(page: Page) {
  return page.evaluate(async () => {
    const [item] = await navigator.clipboard.read()
    if (!item?.types.includes('image/png')) return undefined
    const picture = await createImageBitmap(await item.getType('image/png'))
    const { width, height } = picture
    const context = new OffscreenCanvas(width, height).getContext('2d')
    context?.drawImage(picture, 0, 0)
    const pixels = new Uint32Array(context?.getImageData(0, 0, width, height).data.buffer ?? [])
    // On a little-endian machine the RGBA bytes ff 00 00 ff, opaque red, read as 0xff0000ff.
    return { width, height, isAllRed: pixels.every((pixel) => pixel === 0xff00_00ff) }
  })
}
