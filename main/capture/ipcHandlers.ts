import { randomUUID } from 'node:crypto'
import { BrowserWindow } from 'electron'
import { CAPTURE_TARGET_CLASS } from '../../shared/capture.ts'
import {
  CAPTURE_ID_PARAMETER,
  ScreenshotChannel,
  type ShareCardSpec,
} from '../../shared/ipc/screenshot.ts'
import { joinRemovers, type Remover } from '../../shared/remover.ts'
import { type Caller, handlePost, handleRequest } from '../ipc/requests.ts'
import { mainWindowUrl } from '../mainWindowHolder.ts'
import { captureElement, copyPicture } from '../utilities/screenshots.ts'
import { defaultWebPreferences } from '../windows/windowDefaults.ts'

const TIMEOUT_MS = 10_000
const IMAGE_SCALE = 2
/** Wider than every card. A taller card is photographed beyond the window's edge. */
const WINDOW_SIZE = { width: 1200, height: 800 }

interface Capture {
  readonly spec: ShareCardSpec
  readonly hidden: BrowserWindow
  readonly ready: () => void
  readonly fail: (error: Error) => void
}

/** Renders share cards in hidden windows and puts their pictures on the clipboard. */
export function registerScreenshotIPCHandlers(): Remover {
  const captures = new Map<string, Capture>()

  /** A capture listens only to the window that it opened. */
  function findOwn({ sender }: Caller, captureId: string): Capture | undefined {
    const capture = captures.get(captureId)
    return capture && BrowserWindow.fromWebContents(sender) === capture.hidden ? capture : undefined
  }

  return joinRemovers(
    handleRequest(ScreenshotChannel.CAPTURE_CARD, (_caller, spec) => captureCard(spec, captures)),
    handleRequest(ScreenshotChannel.GET_SPEC, (_caller, id) => captures.get(id)?.spec),
    handlePost(ScreenshotChannel.READY, (caller, id) => findOwn(caller, id)?.ready()),
    handlePost(ScreenshotChannel.FAILED, (caller, id, message) =>
      findOwn(caller, id)?.fail(new Error(message)),
    ),
    () => {
      for (const { fail } of captures.values()) fail(new Error('Ravelton is closing'))
    },
  )
}

async function captureCard(spec: ShareCardSpec, captures: Map<string, Capture>): Promise<void> {
  const captureId = randomUUID()
  const address = new URL(`/capture?${CAPTURE_ID_PARAMETER}=${captureId}`, mainWindowUrl)
  address.hash = `/${spec.type}`

  const hidden = new BrowserWindow({
    ...WINDOW_SIZE,
    show: false,
    skipTaskbar: true,
    webPreferences: defaultWebPreferences,
  })
  const { promise: rendered, resolve: ready } = Promise.withResolvers<void>()
  const { promise: failed, reject: fail } = Promise.withResolvers<never>()
  const timedOut = () => fail(new Error(`Screenshot timed out rendering the ${spec.type} card`))
  const timer = setTimeout(timedOut, TIMEOUT_MS)
  hidden.webContents.once('render-process-gone', (_event, { reason }) =>
    fail(new Error(`The page of the ${spec.type} card ended (${reason})`)),
  )
  captures.set(captureId, { spec, hidden, ready, fail })

  try {
    hidden.loadURL(address.href).catch(fail)
    const photographed = rendered.then(() =>
      captureElement(hidden, `.${CAPTURE_TARGET_CLASS}`, 'png', IMAGE_SCALE),
    )
    await copyPicture(await Promise.race([photographed, failed]))
  } finally {
    captures.delete(captureId)
    clearTimeout(timer)
    if (!hidden.isDestroyed()) hidden.destroy()
  }
}
