/** A menu item as the page draws it. */
export interface MenuRow {
  readonly commandId: number
  readonly type: NonNullable<Electron.MenuItemConstructorOptions['type']>
  readonly label: string
  /** In lower case. */
  readonly accessKey?: string
  readonly enabled: boolean
  readonly checked: boolean
  readonly iconUrl?: string
  readonly submenu?: readonly MenuRow[]
}

export interface MenuChoice {
  readonly commandId: number
  readonly keys: Electron.KeyboardEvent
}
