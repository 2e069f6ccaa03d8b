/*
 * Shows message boxes and error boxes as pages in small native windows. `showMessageBox` fills in
 * the options, and `ask` opens the window, loads the page, fits the height to it and waits for the
 * index of a button. Error boxes take the same path, but each is also held in `unread` until it is
 * answered, fails or is abandoned, which is what `errorBoxes` reports on.
 */
import { app } from '../app/app.ts'
import { pageScript } from '../contents/pageScript.ts'
import { BaseWindow } from '../windows/BaseWindow.ts'
import { NativeWindow } from '../windows/NativeWindow.ts'
import { answerScript, type DialogContent, dialogDocument } from './dialogDocument.ts'
import { centred, readDisplays, screen } from './screen.ts'

type Options = Electron.MessageBoxOptions

const WIDTH = 520
const MAX_SHARE_OF_SCREEN = 0.9

const unread = new Set<PromiseWithResolvers<void>>()

/** Electron's error box blocks the process. Ours can't, so quitting waits for them instead. */
export const errorBoxes = {
  isAnyOpen: () => unread.size > 0,
  whenRead: () => Promise.all(unread.values().map(({ promise }) => promise)),
  // Settles the waiting promises but closes no window. When such a box is answered later, its
  // second `markRead` changes nothing.
  abandon: () => unread.forEach(markRead),
}

export const dialog = {
  async showMessageBox(
    first: BaseWindow | Options | null | undefined,
    second?: Options,
  ): Promise<Electron.MessageBoxReturnValue> {
    const parent = first instanceof BaseWindow ? first : undefined
    const answer = ask(readOptions(second ?? (first as Options)), parent)
    parent?.ignoreInputUntil(answer)
    return { response: await answer, checkboxChecked: false }
  },

  showErrorBox(title: string, content: string): void {
    process.stderr.write(`${title}\n${content}\n`)
    // Before the application is ready, the text on stderr is all that the user gets.
    if (!app.isReady()) return
    const box = Promise.withResolvers<void>()
    unread.add(box)
    dialog
      .showMessageBox({ type: 'error', title, message: title, detail: content })
      .catch((error) => console.warn('[shell] could not show an error box:', error))
      .finally(() => markRead(box))
  },
}

function markRead(box: PromiseWithResolvers<void>): void {
  unread.delete(box)
  box.resolve()
}

function readOptions(options: Options): DialogContent {
  const { type = 'none', title = app.name, message, detail = '', defaultId = 0 } = options
  const buttons = options.buttons?.length ? options.buttons : ['OK']
  const cancelling = buttons.findIndex((label) => /^(cancel|no)$/i.test(label))
  // Without a `cancelId`, the first button labelled Cancel or No counts: ['Save', 'No'] gives 1.
  // For ['OK'] the search gives -1, which is raised to 0.
  const cancelId = options.cancelId ?? Math.max(cancelling, 0)
  return { type, title, message, detail, buttons, defaultId, cancelId }
}

/** A small window of its own, which is no `BrowserWindow` and so doesn't keep the application alive. */
async function ask(content: DialogContent, parent: BaseWindow | undefined): Promise<number> {
  await readDisplays()
  const { workArea } = screen.getPrimaryDisplay()
  const around = parent?.getBounds() ?? workArea
  const bounds = centred({ width: WIDTH, height: 180 }, around)
  const native = await NativeWindow.open({ name: 'dialog', bounds, isFocused: true })
  const { session: page, info } = native.target
  const close = () => native.close()
  // A box doesn't outlive its parent.
  parent?.once('closed', close)
  try {
    await page.send('Page.setDocumentContent', {
      frameId: info.targetId,
      html: dialogDocument(content),
    })
    page.post('Runtime.evaluate', { expression: pageScript() })
    const missing = await page.evaluate<number>(
      `(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)(document.querySelector('main'))
        + document.body.offsetHeight - innerHeight`,
    )
    const maxHeight = Math.floor(workArea.height * MAX_SHARE_OF_SCREEN)
    // Text hidden in `main` makes the window grow, and space left under the form makes it shrink.
    // With 150 hidden in a full page the height is 180 + 150 = 330; a form only 140 high in a page
    // of 180 gives 180 - 40 = 140. Past `maxHeight` the text scrolls.
    const height = Math.min(bounds.height + Math.ceil(missing), maxHeight)
    await native.setBounds(centred({ width: WIDTH, height }, around))
    await native.x?.setState('ABOVE', true)
    await parent?.attachMessageBox(native)
    return await page.evaluate<number>(answerScript(content))
  } catch (error) {
    // Closing the window is cancelling.
    if (page.isDetached || /closed|destroyed/.test(String(error))) return content.cancelId
    throw error
  } finally {
    // Without this, a parent that stays open would gather one listener for each box.
    parent?.off('closed', close)
    close()
  }
}
