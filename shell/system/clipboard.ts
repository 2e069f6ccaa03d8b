import { MIMEType } from 'node:util'
import { chromium } from '../browser/chromium.ts'
import { notImplemented } from '../limits.ts'

let writes: Promise<unknown> = Promise.resolve()

/** Takes what Electron's takes. Only a PNG can be written. */
export class ClipboardItem {
  /** For the shell. */
  readonly payloads: Readonly<Record<string, Blob>>

  constructor(payloads: Readonly<Record<string, Blob>>) {
    this.payloads = payloads
  }
}

/** Chromium owns what is written, so it is gone when Chromium ends. */
export const clipboard = {
  writeText(text: string): Promise<void> {
    return write(() => `navigator.clipboard.writeText(${JSON.stringify(text)})`)
  },
  async write([item]: readonly ClipboardItem[]): Promise<void> {
    const picture = item?.payloads['image/png']
    if (!picture) throw notImplemented('Clipboard.write without a PNG')
    await write(() => pictureScript(picture))
  },
}

/** Writes land in the order of their calls. */
function write(makeScript: () => string | Promise<string>): Promise<void> {
  const written = writes.then(async () => {
    const script = await makeScript()
    const { browser, helper } = await chromium
    await browser.withHiddenPage({ url: 'about:blank' }, async (page) => {
      await page.send('Page.navigate', { url: helper.pageUrl })
      // Only a page that believes it has the focus may write.
      await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
      await page.evaluate(script)
    })
  })
  writes = written.catch(() => {})
  return written
}

/** A picture from `NativeImage.toDataURL` can be a JPEG, or name the size that it is to be drawn at. */
async function pictureScript(picture: Blob): Promise<string> {
  const { essence, params } = new MIMEType(picture.type)
  const bytes = Buffer.from(await picture.arrayBuffer()).toString('base64')
  const size = {
    resizeWidth: Number(params.get('width')),
    resizeHeight: Number(params.get('height')),
  }
  const options = params.has('width') ? { ...size, resizeQuality: 'high' } : {}
  const redrawAsPNG = `
    const bitmap = await createImageBitmap(png, ${JSON.stringify(options)})
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
    canvas.getContext('2d').drawImage(bitmap, 0, 0)
    png = await canvas.convertToBlob()`
  return `(async () => {
    let png = await (await fetch('data:${essence};base64,${bytes}')).blob()
    ${picture.type === 'image/png' ? '' : redrawAsPNG}
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])
  })()`
}
