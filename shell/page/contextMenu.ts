/*
 * Draws a menu in a modal dialog inside a shadow root, and settles a promise with the chosen
 * command id and modifier keys, or with null on dismissal. The open panels form a stack: the menu
 * itself at index 0, and each open submenu one further. Pointer and keyboard handlers both work
 * through `#highlight`, `#expand` and `#choose`, which change that stack. `finish` ends the menu,
 * whichever way it came about.
 */
import type { MenuChoice, MenuRow } from '../menu/rows.ts'
import styles from './contextMenu.css?inline'
import { pointer } from './input.ts'

const HOVER_DELAY_MS = 120
const MARGIN = 4

interface Panel {
  readonly element: HTMLElement
  readonly items: readonly Item[]
  active?: Item
}

/**
 * `depth` is the index in `#panels` of the panel that holds this item. Panels beyond it are
 * submenus opened from that panel.
 */
interface Item {
  readonly element: HTMLElement
  readonly row: MenuRow
  readonly depth: number
}

let openMenu: ContextMenu | undefined

/** Shows a menu over the page until a row is chosen or the menu is dismissed. */
export function showMenu(
  rows: readonly MenuRow[],
  at: Electron.Point | null,
): Promise<MenuChoice | null> {
  // The promise of a menu that is still open resolves to null before the new one appears.
  closeMenu()
  openMenu = new ContextMenu(rows, at ?? pointer)
  return openMenu.outcome.promise
}

/**
 * A finished menu stays in `openMenu`, so `finish` can run on it twice. The second time has no
 * effect, and the promise keeps its first outcome.
 */
export function closeMenu(): void {
  openMenu?.finish(null)
}

class ContextMenu {
  readonly outcome = Promise.withResolvers<MenuChoice | null>()
  readonly #host = document.createElement('shell-menu')
  readonly #root = this.#host.attachShadow({ mode: 'open' })
  // Modal, so that it lies above full-screen video and the page gets no input meanwhile.
  readonly #layer = document.createElement('dialog')
  readonly #listening = new AbortController()
  readonly #panels: Panel[] = []
  #hoverTimer?: number

  constructor(rows: readonly MenuRow[], { x, y }: Electron.Point) {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(styles)
    this.#root.adoptedStyleSheets = [sheet]
    this.#root.append(this.#layer)
    document.documentElement.append(this.#host)
    // `showModal` throws for a dialog that isn't in a document, so the host has to be attached
    // first.
    this.#layer.showModal()
    // An empty rectangle one pixel right of and below the given point. With the pointer at (100,
    // 50) the panel starts at (101, 51) if there is room, so no row lies under the pointer yet.
    this.#openPanel(rows, new DOMRect(x + 1, y + 1))

    const { signal } = this.#listening
    addEventListener('keydown', (event) => this.#onKey(event), { capture: true, signal })
    addEventListener('blur', () => this.finish(null), { signal })
    // A press on a panel has the panel or something in it as its target. The dialog itself is the
    // target only for a press beside the panels.
    this.#layer.addEventListener('pointerdown', ({ target }) => {
      if (target === this.#layer) this.finish(null)
    })
    // These events end at the host, after the rows and the dialog have handled them, so bubbling
    // listeners of the page don't react to clicks in the menu. Capturing listeners on the window
    // still run, which keeps `pointer` up to date.
    for (const type of ['pointerdown', 'mousedown', 'click', 'dblclick', 'wheel', 'contextmenu']) {
      this.#host.addEventListener(type, (event) => event.stopPropagation())
    }
    this.#host.addEventListener('contextmenu', (event) => event.preventDefault())
  }

  finish(choice: MenuChoice | null): void {
    // A timer left running would open a submenu in a menu that is already gone.
    clearTimeout(this.#hoverTimer)
    this.#listening.abort()
    this.#layer.close()
    this.#host.remove()
    this.outcome.resolve(choice)
  }

  /**
   * The new panel's depth is the number of panels open now, so a caller must close the deeper ones
   * first, as `#expand` does.
   */
  #openPanel(rows: readonly MenuRow[], anchor: DOMRect): Panel {
    const depth = this.#panels.length
    const items = rows.map((row) => ({ row, depth, element: drawRow(row) }))
    const element = document.createElement('div')
    element.role = 'menu'
    element.append(...items.map((item) => item.element))
    for (const item of items.filter(isChoosable)) {
      item.element.addEventListener('click', (event) => this.#choose(item, event))
      item.element.addEventListener('pointerenter', () => {
        // This clears the timer of the row entered before, so a row expands only if no other
        // choosable row is entered within the delay.
        this.#highlight(item)
        // The delay lets the pointer cross other rows on its way into an open submenu.
        this.#hoverTimer = window.setTimeout(() => {
          const submenu = this.#expand(item)
          // In a narrow window it can lie over the pointer, and the click that is meant to open it would choose from it.
          if (submenu && isUnderPointer(submenu.element)) this.#closePanelsFrom(item.depth + 1)
        }, HOVER_DELAY_MS)
      })
    }
    this.#layer.append(element)
    // `place` measures the panel, which has a size only once it is in the document.
    place(element, anchor)
    const panel = { element, items }
    this.#panels.push(panel)
    return panel
  }

  /**
   * Does nothing for undefined, so callers can pass the result of a search that found no row.
   */
  #highlight(item: Item | undefined): void {
    const panel = item && this.#panels[item.depth]
    if (!panel) return
    clearTimeout(this.#hoverTimer)
    panel.active?.element.classList.remove('active')
    panel.active = item
    item.element.classList.add('active')
    item.element.scrollIntoView({ block: 'nearest' })
  }

  #closePanelsFrom(depth: number): void {
    for (const { element } of this.#panels.splice(depth)) element.remove()
  }

  #expand({ row, depth, element }: Item): Panel | undefined {
    clearTimeout(this.#hoverTimer)
    this.#closePanelsFrom(depth + 1)
    // The rectangle is the parent row's, so the submenu opens beside that row and level with its
    // top.
    return row.submenu && this.#openPanel(row.submenu, element.getBoundingClientRect())
  }

  #choose(item: Item, event: MouseEvent | KeyboardEvent): void {
    this.#highlight(item)
    if (item.row.submenu) {
      const panel = this.#expand(item)
      // From the keyboard the submenu's first choosable row becomes active, so that the next arrow
      // or Enter works in it. A click leaves no row active.
      if (event instanceof KeyboardEvent) this.#highlight(panel?.items.find(isChoosable))
      return
    }
    const { altKey, ctrlKey, metaKey, shiftKey } = event
    this.finish({ commandId: item.row.commandId, keys: { altKey, ctrlKey, metaKey, shiftKey } })
  }

  #onKey(event: KeyboardEvent): void {
    event.preventDefault()
    event.stopImmediatePropagation()
    // Keys act on the deepest open panel, even if the pointer opened it and none of its rows is
    // active yet.
    const depth = this.#panels.length - 1
    const { active, items = [] } = this.#panels[depth] ?? {}
    const choosable = items.filter(isChoosable)
    const index = active ? choosable.indexOf(active) : -1

    switch (event.key) {
      case 'ArrowDown':
        // With three rows, no active row (-1) leads to 0, and 2 wraps to 0. With no choosable row
        // the index is NaN, which finds nothing.
        this.#highlight(choosable[(index + 1) % choosable.length])
        break
      case 'ArrowUp':
        // Both -1 and 0 lead to `at(-1)`, the last row, while 2 leads to 1.
        this.#highlight(choosable.at(Math.max(index, 0) - 1))
        break
      case 'Home':
        this.#highlight(choosable[0])
        break
      case 'End':
        this.#highlight(choosable.at(-1))
        break
      case 'ArrowRight':
        if (active?.row.submenu) this.#choose(active, event)
        break
      case 'ArrowLeft':
        // At least 1, so that the arrow never closes the first panel.
        this.#closePanelsFrom(Math.max(depth, 1))
        break
      case 'Escape':
        if (depth === 0) this.finish(null)
        else this.#closePanelsFrom(depth)
        break
      case 'Enter':
      case ' ':
        if (active) this.#choose(active, event)
        break
      default: {
        // Disabled rows don't take part, and of two rows with the same access key the upper one is
        // chosen.
        const named = choosable.find(({ row }) => row.accessKey === event.key.toLowerCase())
        if (named) this.#choose(named, event)
      }
    }
  }
}

function isChoosable({ row }: Item): boolean {
  return row.enabled && row.type !== 'separator'
}

function drawRow(row: MenuRow): HTMLElement {
  const element = document.createElement('div')
  if (row.type === 'separator') return Object.assign(element, { role: 'separator' })

  const isCheckable = row.type === 'checkbox' || row.type === 'radio'
  element.role = isCheckable ? `menuitem${row.type}` : 'menuitem'
  element.ariaLabel = row.label
  if (isCheckable) element.ariaChecked = String(row.checked)
  if (!row.enabled) element.ariaDisabled = 'true'
  if (row.submenu) element.ariaHasPopup = 'menu'
  if (row.iconUrl) element.append(Object.assign(new Image(), { src: row.iconUrl, alt: '' }))
  // Appended as a string, the label becomes a text node, so markup in it is shown and not parsed.
  element.append(row.label)
  return element
}

function isUnderPointer(panel: HTMLElement): boolean {
  const { left, right, top, bottom } = panel.getBoundingClientRect()
  return pointer.x >= left && pointer.x < right && pointer.y >= top && pointer.y < bottom
}

/** Right of the anchor where there is room, else left of it, else at the window's right edge. */
function place(panel: HTMLElement, anchor: DOMRect): void {
  // In a window 800 wide, a panel of 200 can start at 596 at most. Beside a row from 500 to 640 it
  // goes to 300; beside one from 150 to 620 the left side would be -50, so it goes to 596.
  const { width, height } = panel.getBoundingClientRect()
  const rightmost = innerWidth - width - MARGIN
  const leftOfAnchor = anchor.left - width
  const left =
    anchor.right <= rightmost ? anchor.right : leftOfAnchor < MARGIN ? rightmost : leftOfAnchor
  const top = Math.min(anchor.top, innerHeight - height - MARGIN)
  // Applied last, so a panel larger than the window keeps its left and top in view and overflows
  // at the other end.
  panel.style.left = `${Math.max(left, MARGIN)}px`
  panel.style.top = `${Math.max(top, MARGIN)}px`
}
