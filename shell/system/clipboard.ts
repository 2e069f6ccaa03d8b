import { chromium } from '../browser/chromium.ts'
import type { NativeImage } from './nativeImage.ts'

let writes = Promise.resolve()

/** Chromium owns what is written, so it lands a moment after the call, and is gone when Chromium ends. */
export const clipboard = {
  writeText(text: string): void {
    write(`navigator.clipboard.writeText(${JSON.stringify(text)})`)
  },
  writeImage(image: NativeImage): void {
    if (image.isEmpty()) return
    const { width, height } = image.getSize()
    const redrawAsPNG = `
      const options = { resizeWidth: ${width}, resizeHeight: ${height}, resizeQuality: 'high' }
      const canvas = Object.assign(document.createElement('canvas'), ${JSON.stringify({ width, height })})
      canvas.getContext('2d').drawImage(await createImageBitmap(png, options), 0, 0)
      png = await (await fetch(canvas.toDataURL())).blob()`
    write(`(async () => {
      let png = await (await fetch('${image.sourceUrl}')).blob()
      ${image.isPlainPNG ? '' : redrawAsPNG}
      await navigator.clipboard.write([new ClipboardItem({ 'image/png': png })])
    })()`)
  },
}

function write(script: string): void {
  writes = writes
    .then(async () => {
      const { browser, helper } = await chromium
      await browser.withHiddenPage({ url: 'about:blank' }, async (page) => {
        await page.send('Page.navigate', { url: helper.pageUrl })
        // Only a page that believes it has the focus may write.
        await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
        await page.evaluate(script)
      })
    })
    .catch((error) => console.warn('[shell] could not write to the clipboard:', error))
}
