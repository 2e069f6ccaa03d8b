/*
 * Models one entry of a menu: its state, what it does when chosen, and the plain row that the page
 * draws for it. The constructor settles label, type and submenu from the options and the role.
 * `toRow` takes a snapshot for the page, and `activate` runs once the choice comes back. This
 * module and `Menu.ts` import each other, which works because neither uses the other's class while
 * it is being loaded.
 */
import { app } from '../app/app.ts'
import { type NativeImage, nativeImage } from '../system/nativeImage.ts'
import type { BrowserWindow } from '../windows/BrowserWindow.ts'
import { Menu } from './Menu.ts'
import type { MenuRow } from './rows.ts'

export interface MenuItemOptions
  extends Omit<Electron.MenuItemConstructorOptions, 'click' | 'icon' | 'submenu'> {
  readonly click?: (item: MenuItem, owner: BrowserWindow, keys: Electron.KeyboardEvent) => void
  readonly icon?: NativeImage | string
  readonly submenu?: Menu | readonly (MenuItem | MenuItemOptions)[]
}

/**
 * Keys are in lower case, as the constructor lowers an item's role before the lookup. A role that
 * isn't listed gives neither label nor action, and the item then relies on its own `label` and
 * `click`.
 */
const ROLES: Record<string, { label: string; act(owner: BrowserWindow): void }> = {
  close: { label: 'Close', act: (owner) => owner.close() },
  minimize: { label: 'Minimize', act: (owner) => owner.minimize() },
  quit: { label: 'Quit', act: () => app.quit() },
  reload: { label: 'Reload', act: (owner) => owner.webContents.reload() },
  forcereload: { label: 'Force Reload', act: (owner) => owner.webContents.reloadIgnoringCache() },
  togglefullscreen: {
    label: 'Toggle Full Screen',
    act: (owner) => owner.setFullScreen(!owner.isFullScreen()),
  },
}

/**
 * One counter for all menus, so an id stays unique across nested submenus and `popup` can search
 * them as one flat list.
 */
let lastCommandId = 0

export class MenuItem implements Pick<Electron.MenuItem, 'checked' | 'enabled' | 'label' | 'type'> {
  readonly commandId = ++lastCommandId
  readonly type: MenuRow['type']
  readonly id?: string
  readonly role?: string
  readonly submenu?: Menu
  readonly #options: MenuItemOptions
  label: string
  enabled: boolean
  visible: boolean
  checked: boolean

  constructor(options: MenuItemOptions) {
    const { submenu } = options
    this.#options = options
    this.id = options.id
    this.role = options.role?.toLowerCase()
    // A finished `Menu` is kept as the same object. A template goes through `buildFromTemplate`,
    // which calls this constructor again for every nested entry.
    this.submenu = submenu instanceof Menu ? submenu : submenu && Menu.buildFromTemplate(submenu)
    // Having a submenu outweighs any `type` in the options.
    this.type = submenu ? 'submenu' : (options.type ?? 'normal')
    this.label = options.label ?? ROLES[this.role ?? '']?.label ?? ''
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.checked = options.checked ?? false
  }

  /** For the shell: the user has chosen this item. */
  activate(owner: BrowserWindow, keys: Electron.KeyboardEvent): void {
    // The state changes before the action, so a `click` handler sees the new `checked`.
    if (this.type === 'checkbox') this.checked = !this.checked
    if (this.type === 'radio') this.checked = true
    // A listed role wins: the item's own `click` isn't called then.
    const role = ROLES[this.role ?? '']
    if (role) role.act(owner)
    else this.#options.click?.(this, owner, keys)
  }

  /** For the shell. */
  toRow(): MenuRow {
    const { commandId, type, enabled, checked } = this
    const { icon } = this.#options
    const image = typeof icon === 'string' ? nativeImage.createFromPath(icon) : icon
    // The label "Save && &Quit" is drawn as "Save & Quit". For the access key each "&&" is removed
    // first, so that the match finds "&Q" and gives "q".
    return {
      commandId,
      type,
      enabled,
      checked,
      // "&" marks the access key, "&&" is an ampersand.
      label: this.label.replace(/&(.)/g, '$1'),
      accessKey: /&(.)/.exec(this.label.replaceAll('&&', ''))?.[1]?.toLowerCase(),
      iconUrl: image && !image.isEmpty() ? image.sourceUrl : undefined,
      submenu: this.submenu?.toRows(),
    }
  }
}
