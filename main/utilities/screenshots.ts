import {
  BrowserWindow,
  ClipboardItem,
  clipboard,
  type Debugger,
  type NativeImage,
  nativeImage,
} from 'electron'
import { errorMessage } from '../../shared/errors.ts'
import type { ScreenshotClip, ScreenshotFormat, ScreenshotSize } from '../../shared/ipc/utils.ts'
import { createTaskQueue } from '../../shared/taskQueue.ts'
import { isLocalAddress } from '../mainWindowHolder.ts'
import { showError } from '../windows/messageBox.ts'
import { getDebugger, sendCommand } from './pageDebugger.ts'

const PAGE_PICTURE_WIDTH = 1400
const JPEG_QUALITY = 90

// Our pages share one zoom, so of two captures at once, even in two windows, one would restore the other's.
const inTurn = createTaskQueue()

/** Copies a picture of the whole page, which stays scrolled to its top. Tells the user of a failure. */
export async function screenshotToClipboard(
  target: BrowserWindow,
  overrides: Partial<ScreenshotClip>,
): Promise<void> {
  try {
    const image = await withDebugger(target, async (attachment) => {
      const { width } = target.getContentBounds()
      await evaluate(attachment, 'document.scrollingElement.scrollTop = 0')
      const height = await evaluate(attachment, 'document.scrollingElement.scrollHeight')
      const clip = { x: 0, y: 0, width, height, scale: 1, ...overrides }
      return capture(attachment, { clip, format: 'png' })
    })
    await copyPicture(image.resize({ width: PAGE_PICTURE_WIDTH, quality: 'best' }))
  } catch (error) {
    console.error('[screenshot] could not capture the page:', error)
    showError('Failed to capture screenshot', errorMessage(error))
  }
}

/** Copies a picture of the first element that matches, and says whether it did. Never fails. */
export async function screenshotElementToClipboard(
  target: BrowserWindow,
  selector: string,
  size?: ScreenshotSize,
  format: ScreenshotFormat = 'jpeg',
): Promise<boolean> {
  try {
    const image = await captureElement(target, selector, format)
    await copyPicture(size ? image.resize(size) : image)
    return true
  } catch (error) {
    console.error('[screenshot] could not capture', selector, error)
    return false
  }
}

/** A picture of the first element that matches, with `scale` pixels for each of the page's. */
export function captureElement(
  target: BrowserWindow,
  selector: string,
  format: ScreenshotFormat,
  scale = 1,
): Promise<NativeImage> {
  return withDebugger(target, async (attachment) => {
    const nodeId = await findElement(attachment, selector)
    return withoutZoom(target, async () => {
      const clip = { ...(await measureElement(attachment, nodeId)), scale }
      return capture(attachment, { clip, format, quality: JPEG_QUALITY })
    })
  })
}

export async function copyPicture(image: NativeImage): Promise<void> {
  // On Chromium a resized picture has a data URL, but no `toPNG`.
  const picture = await (await fetch(image.toDataURL())).blob()
  await clipboard.write([new ClipboardItem({ 'image/png': picture })])
}

function withDebugger<Result>(
  target: BrowserWindow,
  work: (attachment: Debugger) => Promise<Result>,
): Promise<Result> {
  return inTurn(async () => {
    const attachment = getDebugger(target)
    try {
      return await work(attachment)
    } finally {
      attachment.detach()
    }
  })
}

/** Only without zoom are the page's coordinates those of the capture. */
async function withoutZoom<Result>(
  { webContents: page }: BrowserWindow,
  work: () => Promise<Result>,
): Promise<Result> {
  const zoomFactor = page.getZoomFactor()
  setZoomOfPages(1)
  try {
    return await work()
  } finally {
    setZoomOfPages(zoomFactor)
  }
}

/**
 * Our pages share one zoom. Each is told of it, since the captured window may have closed meanwhile,
 * and on Chromium a window learns only later what another has set.
 */
function setZoomOfPages(zoomFactor: number): void {
  for (const { webContents } of BrowserWindow.getAllWindows()) {
    if (isLocalAddress(webContents.getURL())) webContents.setZoomFactor(zoomFactor)
  }
}

async function findElement(attachment: Debugger, selector: string): Promise<number> {
  type Node = { nodeId: number }
  const { root } = await sendCommand<{ root: Node }>(attachment, 'DOM.getDocument')
  const query = { nodeId: root.nodeId, selector }
  const { nodeId } = await sendCommand<Node>(attachment, 'DOM.querySelector', query)
  if (!nodeId) throw new Error('No element matches the selector')
  return nodeId
}

async function measureElement(attachment: Debugger, nodeId: number): Promise<ScreenshotClip> {
  type BoxModel = { model: { border: number[] } }
  await sendCommand(attachment, 'DOM.scrollIntoViewIfNeeded', { nodeId })
  const { model } = await sendCommand<BoxModel>(attachment, 'DOM.getBoxModel', { nodeId })
  // Four corners, each as x and y, counted from the viewport.
  const xs = model.border.filter((_value, index) => index % 2 === 0)
  const ys = model.border.filter((_value, index) => index % 2 === 1)
  return {
    x: Math.min(...xs) + (await evaluate(attachment, 'window.scrollX')),
    y: Math.min(...ys) + (await evaluate(attachment, 'window.scrollY')),
    width: Math.max(...xs) - Math.min(...xs),
    height: Math.max(...ys) - Math.min(...ys),
    scale: 1,
  }
}

async function evaluate(attachment: Debugger, expression: string): Promise<number> {
  type Evaluation = { result: { value: number } }
  const { result } = await sendCommand<Evaluation>(attachment, 'Runtime.evaluate', { expression })
  return result.value
}

async function capture(
  attachment: Debugger,
  options: { clip: ScreenshotClip; format: ScreenshotFormat; quality?: number },
): Promise<NativeImage> {
  const { data } = await sendCommand<{ data: string }>(attachment, 'Page.captureScreenshot', {
    ...options,
    captureBeyondViewport: true,
    fromSurface: true,
    optimizeForSpeed: true,
  })
  const image = nativeImage.createFromBuffer(Buffer.from(data, 'base64'))
  if (image.isEmpty()) throw new Error('The captured picture is empty')
  return image
}
