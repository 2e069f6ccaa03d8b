import { useTheme } from '@mui/material/styles'
import { useMemo } from 'react'
import type {
  ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import { isReadableColor } from '../../main_window/kit/contrast.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

/** Which of a mark's colours each type of customisation replaces. */
export type KeysByCustomization<Key> = Readonly<
  Partial<Record<ColorCustomizationType, Key | readonly Key[]>>
>

/** `defaults` with the user's colours laid over them; of two for one key the later wins. */
export function customizeColors<Key extends string | number>(
  defaults: Readonly<Record<Key, string>>,
  keysByType: KeysByCustomization<Key>,
  customizations: readonly ColorCustomization[],
): Readonly<Record<Key, string>> {
  const replaced = customizations.flatMap(({ type, colorHex }) =>
    [keysByType[type] ?? []].flat().map((key) => [key, colorHex]),
  )
  return { ...defaults, ...Object.fromEntries(replaced) }
}

/** The configuration's customisations apply first, then `own`, with which settings preview a colour. */
export function useCustomColors<Key extends string | number>(
  defaults: Readonly<Record<Key, string>>,
  keysByType: KeysByCustomization<Key>,
  own?: readonly ColorCustomization[],
): Readonly<Record<Key, string>> {
  const { colorCustomizations } = useConfig().config
  return useMemo(
    () => customizeColors(defaults, keysByType, [...colorCustomizations, ...(own ?? [])]),
    [defaults, keysByType, colorCustomizations, own],
  )
}

/** The text colour for a background. The theme's own throws on a colour that it can't read. */
export function useContrastText(): (background: string) => string {
  const { palette } = useTheme()
  return (background) =>
    isReadableColor(background) ? palette.getContrastText(background) : palette.text.primary
}

/** `color` at an opacity from 0 to 1, in whatever notation the user or the feed wrote it. */
export function translucent(color: string, opacity: number): string {
  return `color-mix(in srgb, ${color} ${opacity * 100}%, transparent)`
}
