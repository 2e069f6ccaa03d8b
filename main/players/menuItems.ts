import type { MenuItemConstructorOptions } from 'electron'

export const SEPARATOR: MenuItemConstructorOptions = { type: 'separator' }

/** For a name from outside: a menu would take its "&" for the mark of an access key. */
export function literalLabel(name: string): string {
  return name.replaceAll('&', '&&')
}
