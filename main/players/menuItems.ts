import type { MenuItemConstructorOptions } from 'electron'

export const SEPARATOR: MenuItemConstructorOptions = { type: 'separator' }

/** Escapes a name that isn't ours: a menu reads "&" as the mark of an access key. */
export function literalLabel(name: string): string {
  return name.replaceAll('&', '&&')
}
