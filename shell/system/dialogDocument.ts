/**
 * Builds the page of a message box and the script that waits for its answer. Both are made from
 * the same `DialogContent`: `dialogDocument` writes each button's index as its value, and
 * `answerScript` turns the pressed button's value back into a number, or gives `cancelId` on
 * Escape. An answer is therefore an index into `buttons`, and the script has to run in a page that
 * already holds the document.
 */
export interface DialogContent {
  readonly type: NonNullable<Electron.MessageBoxOptions['type']>
  readonly title: string
  readonly message: string
  readonly detail: string
  readonly buttons: readonly string[]
  readonly defaultId: number
  readonly cancelId: number
}

const SIGNS = { none: '', info: 'i', question: '?', warning: '!', error: '!' }

/**
 * The form is at most as high as the window, and its first row may shrink to nothing, so long text
 * scrolls inside `main` while the buttons stay in view. The overflow of `main` is also what the
 * window's height is worked out from, so the scrolling must stay on that element.
 */
const STYLE = `
  :root { color-scheme: dark; background: #1e1e1e; color: #ececec; font: 14px/1.45 system-ui, sans-serif }
  body { margin: 0 }
  form { display: grid; grid: minmax(0, 1fr) auto / auto minmax(0, 1fr); gap: 20px 16px;
    box-sizing: border-box; max-height: 100vh; padding: 24px 24px 20px }
  .sign { width: 36px; height: 36px; border-radius: 50%; background: #3d7eff; color: #fff;
    font: 700 22px/36px system-ui, sans-serif; text-align: center }
  .sign.warning { background: #c98200 }
  .sign.error { background: #d93636 }
  .sign.none { width: 0 }
  main { overflow: auto; white-space: pre-wrap; overflow-wrap: anywhere }
  h1 { margin: 7px 0 0; font-size: 15px }
  p { margin: 10px 0 0; color: #c4c4c4 }
  p:empty { display: none }
  footer { grid-column: 1 / -1; display: flex; flex-wrap: wrap; justify-content: end; gap: 8px }
  button { min-width: 84px; padding: 7px 16px; border: 0; border-radius: 6px; background: #3a3a3a;
    color: inherit; font: inherit }
  button[autofocus] { background: #2f66d8 }
  button:hover { filter: brightness(1.15) }
  button:focus-visible { outline: 2px solid #9dbcff; outline-offset: 2px }`

export function dialogDocument(content: DialogContent): string {
  const { type, title, message, detail, buttons, defaultId } = content
  const drawButton = (label: string, index: number) =>
    `<button value="${index}"${index === defaultId ? ' autofocus' : ''}>${escapeHtml(label)}</button>`
  // This method keeps the page when a button is pressed before `answerScript` listens.
  return `<!doctype html><title>${escapeHtml(title)}</title><style>${STYLE}</style>
    <form method="dialog" role="alertdialog" data-type="${escapeHtml(type)}">
      <div class="sign ${escapeHtml(type)}" aria-hidden="true">${SIGNS[type]}</div>
      <main><h1>${escapeHtml(message)}</h1><p>${escapeHtml(detail)}</p></main>
      <footer>${buttons.map(drawButton).join('')}</footer>
    </form>`
}

/** An expression for the dialog's page that gives the index of the button which the user chose. */
export function answerScript({ cancelId }: DialogContent): string {
  // The first choice settles the promise, and later events change nothing. A `defaultId` outside
  // `buttons` leaves no element with autofocus, hence the `?.`. The ready mark comes last, when
  // the listeners are in place.
  return `new Promise((resolve) => {
    addEventListener('contextmenu', (event) => event.preventDefault())
    addEventListener('keydown', ({ key }) => key === 'Escape' && resolve(${cancelId}))
    addEventListener('submit', ({ submitter }) => resolve(Number(submitter.value)))
    document.querySelector('[autofocus]')?.focus()
    document.body.dataset.ready = ''
  })`
}

/**
 * Writes numeric references, so "<" becomes "&#60;". Single quotes stay as they are, so attributes
 * filled with its result must use double quotes.
 */
function escapeHtml(text: string): string {
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`)
}
