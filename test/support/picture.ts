import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { findFeed } from '../../weekend/video/feeds.ts'
import { FRAMES_PER_SECOND, LOOP_SECONDS } from '../../weekend/video/loop.ts'
import {
  CANVAS,
  FRAME_BAR,
  FRAME_CELL_WIDTH,
  SECOND_SQUARES,
} from '../../weekend/video/media/clockLayout.ts'
import { getOffsetSeconds, type ManifestVersion } from '../../weekend/video/offsets.ts'

export interface PictureReading {
  /** The seconds of the session's clock in the picture, from 0 to below 60, exact to the frame. */
  readonly seconds: number
  /** The video element's position and the wall clock at that moment. */
  readonly currentTime: number
  readonly readAtTs: number
}

const PATIENCE_MS = 90_000

const SQUARE_POINTS = SECOND_SQUARES.map(({ x, y, width, height }) => ({
  x: x + width / 2,
  y: y + height / 2,
}))
const CELL_POINTS = Array.from({ length: FRAMES_PER_SECOND }, (_, cell) => ({
  x: FRAME_BAR.x + (cell + 0.5) * FRAME_CELL_WIDTH,
  y: FRAME_BAR.y + FRAME_BAR.height / 2,
}))

/**
 * Reads the clock in a feed of the weekend; waits until the page's video has a frame to show.
 *
 * Scripts get only black from an encrypted video, so that one is photographed: it must fill its
 * element with nothing over its clock, and the reading is a little older than its `readAtTs`.
 */
export async function readPicture(page: Page, selector = 'video'): Promise<PictureReading> {
  const video = page.locator(selector).first()
  const giveUpTs = Date.now() + PATIENCE_MS
  while (Date.now() < giveUpTs) {
    const isEncrypted = await video.evaluate((element: HTMLVideoElement) => !!element.mediaKeys)
    const photograph = isEncrypted ? (await video.screenshot()).toString('base64') : undefined
    const points = [...SQUARE_POINTS, ...CELL_POINTS]
    const sample = await video.evaluate(sampleLights, { photograph, points, ...CANVAS })
    if (sample) {
      const { lights, ...moment } = sample
      const second = lights.slice(0, SQUARE_POINTS.length).reduce((sum, bit) => 2 * sum + +bit, 0)
      const frame = lights.slice(SQUARE_POINTS.length).filter(Boolean).length
      return { seconds: second + frame / FRAMES_PER_SECOND, ...moment }
    }
    await setTimeout(50)
  }
  throw new Error('The video shows no picture.')
}

/** How far the clock `seconds` is ahead of `otherSeconds`, from -30 to 30: pictures show no minutes. */
export function getSecondsAhead(seconds: number, otherSeconds: number): number {
  const difference = seconds - otherSeconds
  return difference - Math.round(difference / LOOP_SECONDS) * LOOP_SECONDS
}

/** How many seconds a channel's picture is ahead of the main feed's at the same position. */
export function getTrueOffset(channelId: number, version: ManifestVersion): number {
  const feed = findFeed(channelId)
  if (!feed) throw new Error(`No feed has the channel id ${channelId}.`)
  return getOffsetSeconds(feed, version)
}

interface SampleOrder {
  /** A PNG in base64, read in the video's place. */
  readonly photograph?: string
  readonly points: readonly { readonly x: number; readonly y: number }[]
  readonly width: number
  readonly height: number
}

/** Runs in the page. */
async function sampleLights(video: HTMLVideoElement, order: SampleOrder) {
  const { photograph, points, width, height } = order
  if (video.seeking || video.readyState < video.HAVE_CURRENT_DATA) return undefined
  const source = photograph
    ? await createImageBitmap(new Blob([Uint8Array.fromBase64(photograph)]))
    : video
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error('The page has no canvas to read the picture with.')

  const moment = { currentTime: video.currentTime, readAtTs: Date.now() }
  context.drawImage(source, 0, 0, width, height)
  const pixels = points.map(({ x, y }) => context.getImageData(x, y, 1, 1).data)
  // Even the dark squares are blue: black means that no frame has been painted yet.
  if (pixels.every(([, , blue = 0]) => blue < 20)) return undefined
  return { ...moment, lights: pixels.map(([, green = 0]) => green > 140) }
}
