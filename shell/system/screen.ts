import { EventEmitter } from 'node:events'
import { chromium } from '../browser/chromium.ts'
import { emitEvent } from '../events.ts'
import { ask, connectToX, type XServer } from '../windows/xServer.ts'

/** The window manager draws it above the bounds that we ask for; this leaves room for the usual ones. */
const TITLE_BAR_HEIGHT = 40

type Display = Pick<
  Electron.Display,
  | 'bounds'
  | 'colorDepth'
  | 'displayFrequency'
  | 'id'
  | 'internal'
  | 'label'
  | 'rotation'
  | 'scaleFactor'
  | 'size'
  | 'touchSupport'
  | 'workArea'
  | 'workAreaSize'
>

interface Area {
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

/** A display as the extension interface describes it. */
interface DisplayReport {
  readonly id: string
  readonly name: string
  readonly bounds: Area
  readonly workArea: Area
  readonly isPrimary?: boolean
  readonly isInternal?: boolean
  readonly rotation?: number
  readonly dpiX?: number
}

const STANDARD_DPI = 96
const STANDARD_RATE_HZ = 60
const POINTER_POLL_MS = 100
const ASSUMED_AREA = { left: 0, top: 0, width: 1920, height: 1080 }

// Stands in until Chromium has told of the real ones, which is before the first window opens.
const assumed = toDisplay({ id: '0', name: '', bounds: ASSUMED_AREA, workArea: ASSUMED_AREA }, 0)
let displays = [assumed]
let firstReading: Promise<void> | undefined
let xServer: XServer | undefined
let pointer = { x: 0, y: 0 }

class Screen extends EventEmitter implements Pick<Electron.Screen, 'getCursorScreenPoint'> {
  getAllDisplays = () => [...displays]
  getPrimaryDisplay = () => displays[0] ?? assumed
  getDisplayNearestPoint = (point: Electron.Point) =>
    this.getDisplayMatching({ ...point, width: 1, height: 1 })

  getDisplayMatching(area: Electron.Rectangle): Display {
    const byFit = displays.toSorted((one, other) => fit(other.bounds, area) - fit(one.bounds, area))
    return byFit[0] ?? assumed
  }

  /** X answers too late for this call, so its answer serves the next one. */
  getCursorScreenPoint(): Electron.Point {
    queryPointer()
    return { ...pointer }
  }
}

export const screen = new Screen()

/** Settles once `screen` knows the displays; from then on it follows them. */
export function readDisplays(): Promise<void> {
  firstReading ??= Promise.all([chromium, connectToX()]).then(async ([{ helper }, server]) => {
    xServer = server
    if (server) setInterval(queryPointer, POINTER_POLL_MS)

    async function read(): Promise<void> {
      const [reports, rateHz, widthPx] = await Promise.all([
        helper.call<DisplayReport[]>('system.display.getInfo'),
        readRefreshRateHz().catch(() => 0),
        xServer?.readScreenWidthPx(),
      ])
      const scaleFactor = widthPx && findScaleFactor(widthPx, reports)
      displays = reports
        .sort((one, other) => Number(other.isPrimary) - Number(one.isPrimary))
        .map((report) => toDisplay(report, rateHz, scaleFactor))
    }
    helper.on('displays', async () => {
      await read()
      emitEvent(screen, 'display-metrics-changed', {}, screen.getPrimaryDisplay(), ['bounds'])
    })
    await read()
  })
  return firstReading
}

/** A page has seen the pointer there. */
export function notePointer({ x, y }: Electron.Point): void {
  pointer = { x: Math.round(x), y: Math.round(y) }
}

export function centred({ width, height }: Electron.Size, around: Electron.Rectangle) {
  const x = around.x + Math.round((around.width - width) / 2)
  const y = around.y + Math.max(Math.round((around.height - height) / 2), 0)
  return { x, y, width, height }
}

/** In the middle of the primary display; on a real screen, no larger than leaves its title bar in reach. */
export function centredOnScreen({ width, height }: Electron.Size) {
  const area = screen.getPrimaryDisplay().workArea
  if (!xServer) return centred({ width, height }, area)
  const room = { ...area, y: area.y + TITLE_BAR_HEIGHT, height: area.height - TITLE_BAR_HEIGHT }
  return centred(
    { width: Math.min(width, room.width), height: Math.min(height, room.height) },
    room,
  )
}

function queryPointer(): void {
  const { scaleFactor } = screen.getPrimaryDisplay()
  xServer?.client.QueryPointer(xServer.root, (error, at) => {
    if (!error) notePointer({ x: at.rootX / scaleFactor, y: at.rootY / scaleFactor })
  })
}

async function readRefreshRateHz(): Promise<number> {
  if (!xServer) return 0
  const { client, root } = xServer
  const { rate } = await ask<{ rate: number }>((done) =>
    client.require('randr', (error, randr) =>
      error ? done(error, { rate: 0 }) : randr.GetScreenInfo(root, done),
    ),
  )
  return rate
}

/**
 * Chromium on Linux doesn't tell the scale of a display. It scales all of them alike, and the X screen spans them,
 * so their common widths in pixels and in Chromium's units give the scale.
 */
export function findScaleFactor(
  screenWidthPx: number,
  displays: readonly Pick<DisplayReport, 'bounds'>[],
): number {
  const left = Math.min(...displays.map(({ bounds }) => bounds.left))
  const right = Math.max(...displays.map(({ bounds }) => bounds.left + bounds.width))
  // Chromium rounds its widths to whole units, which shows in the third decimal.
  return Math.round((screenWidthPx / (right - left)) * 100) / 100
}

/** The area that two rectangles share, or minus their distance when they share none. */
function fit(one: Electron.Rectangle, other: Electron.Rectangle): number {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x)
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y)
  if (width > 0 && height > 0) return width * height
  return -Math.hypot(Math.min(width, 0), Math.min(height, 0))
}

function toDisplay(
  report: DisplayReport,
  rateHz: number,
  scaleFactor = (report.dpiX || STANDARD_DPI) / STANDARD_DPI,
): Display {
  const toRectangle = ({ left, top, width, height }: Area) => ({ x: left, y: top, width, height })
  const toSize = ({ width, height }: Area) => ({ width, height })
  return {
    id: Number(report.id),
    label: report.name,
    bounds: toRectangle(report.bounds),
    size: toSize(report.bounds),
    workArea: toRectangle(report.workArea),
    workAreaSize: toSize(report.workArea),
    scaleFactor,
    rotation: report.rotation ?? 0,
    internal: report.isInternal ?? false,
    displayFrequency: rateHz || STANDARD_RATE_HZ,
    colorDepth: 24,
    touchSupport: 'unknown',
  }
}
