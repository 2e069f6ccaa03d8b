/*
 * Builds menus from items or templates, holds the application menu and shows a menu as a popup in
 * a window. `popup` turns the visible items into plain rows, lets the window's page draw them, and
 * gets back a command id with the modifier keys. Rows carry no functions, so that id is the only
 * link from the user's choice to the item that `activate` is called on.
 */
import { EventEmitter } from 'node:events'
import { emitEvent } from '../events.ts'
import { sayOnce } from '../limits.ts'
import { BrowserWindow } from '../windows/BrowserWindow.ts'
import { MenuItem, type MenuItemOptions } from './MenuItem.ts'
import type { MenuChoice, MenuRow } from './rows.ts'

type PopupOptions = Omit<Electron.PopupOptions, 'window'> & { readonly window?: BrowserWindow }

let applicationMenu: Menu | null = null

/** Context menus are drawn inside the window's page, by shell/page/contextMenu.ts. */
export class Menu extends EventEmitter {
  readonly items: MenuItem[] = []
  #shownIn?: BrowserWindow

  static buildFromTemplate(template: readonly (MenuItem | MenuItemOptions)[]): Menu {
    const menu = new Menu()
    for (const item of template) menu.append(item instanceof MenuItem ? item : new MenuItem(item))
    return menu
  }

  static setApplicationMenu(menu: Menu | null): void {
    applicationMenu = menu
    if (menu) sayOnce("Windows have no menu bar; Chromium's own keys reload and zoom a page.")
  }

  static getApplicationMenu(): Menu | null {
    return applicationMenu
  }

  append(item: MenuItem): void {
    this.items.push(item)
  }

  popup({ window, x, y, callback }: PopupOptions = {}): void {
    const owner = window ?? BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0]
    if (!owner) throw new Error('Cannot open Menu without a BrowserWindow present')
    this.#shownIn = owner
    emitEvent(this, 'menu-will-show')
    // Both coordinates are needed. With one missing the page gets null and opens the menu where
    // its pointer last was.
    const at = x === undefined || y === undefined ? null : { x, y }
    void owner.webContents
      .callPageScript<MenuChoice | null>('showMenu', this.toRows(), at)
      // A page that closes or reloads takes its menu along.
      .catch(() => null)
      .then((choice) => {
        // A choice, a dismissal and a failed call all come through here, the last two as null, so
        // the event and `callback` follow in each case.
        emitEvent(this, 'menu-will-close')
        // Looked up in the items' present state: one that was disabled while the menu stood open
        // isn't found, and nothing is activated.
        const chosen = enabledItems(this).find(({ commandId }) => commandId === choice?.commandId)
        if (choice) chosen?.activate(owner, choice.keys)
        callback?.()
      })
  }

  closePopup(): void {
    this.#shownIn?.webContents.callPageScript('closeMenu').catch(() => {})
  }

  /** For the shell. As in Electron, a separator shows only between two items. */
  toRows(): MenuRow[] {
    const rows = this.items.filter(({ visible }) => visible).map((item) => item.toRow())
    const isItem = (row?: MenuRow) => row !== undefined && row.type !== 'separator'
    // For separator, A, separator, separator, B, separator the result is A, separator, B: the
    // first has no item before it, the third follows a separator, and the last has no item after
    // it.
    return rows.filter(
      (row, index) => isItem(row) || (isItem(rows[index - 1]) && rows.slice(index).some(isItem)),
    )
  }
}

/**
 * A submenu's items take the place of their parent, so a disabled parent hides its whole branch
 * from the search.
 */
function enabledItems({ items }: Menu): MenuItem[] {
  return items
    .filter(({ enabled }) => enabled)
    .flatMap((item) => (item.submenu ? enabledItems(item.submenu) : [item]))
}
