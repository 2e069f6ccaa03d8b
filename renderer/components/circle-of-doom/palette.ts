/*
 * Holds the colours of the Circle of Doom and lays the user's customisations over them. The base
 * palette is chosen by mode and then passed, with the customisations, to
 * `applyCircleOfDoomColorCustomizations`, which turns each of them into a partial palette and
 * merges these in order. `circleOfDoomCustomizationColor` goes the other way, from a type to the
 * one colour that represents it. The pit window's colour takes its own path through
 * `getPitWindowColor`.
 */
import type { PaletteMode } from '@mui/material/styles'
import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import { translucent } from '../timing/customColors.ts'

export interface CircleOfDoomPalette {
  readonly canvas: string
  readonly ring: string
  /** Corner ticks and the pit lane. */
  readonly furniture: string
  readonly sectorTick: string
  /** Sector names and corner numbers. */
  readonly caption: string
  readonly startFinish: string
  readonly dotRim: string
  readonly pickHalo: string
  /**
   * No customisation changes this, so a customised halo is still drawn at the opacity of the mode.
   */
  readonly pickHaloOpacity: number
  readonly headline: string
  readonly readout: string
  readonly readoutFaint: string
}

export const DEFAULT_PIT_WINDOW_COLOR = '#ffb300'

const DARK_PALETTE: CircleOfDoomPalette = {
  canvas: '#121212',
  ring: '#5c5f66',
  furniture: '#7d8189',
  sectorTick: '#b4b8c0',
  caption: '#b4b8c0',
  startFinish: '#ffffff',
  dotRim: '#121212',
  pickHalo: '#ffffff',
  pickHaloOpacity: 0.35,
  headline: '#ffffff',
  readout: '#d0d3d9',
  readoutFaint: '#92969e',
}

const LIGHT_PALETTE: CircleOfDoomPalette = {
  canvas: '#ffffff',
  ring: '#aeb2ba',
  furniture: '#868a92',
  sectorTick: '#555960',
  caption: '#555960',
  startFinish: '#15171a',
  dotRim: '#ffffff',
  pickHalo: '#15171a',
  pickHaloOpacity: 0.25,
  headline: '#15171a',
  readout: '#3c4046',
  readoutFaint: '#6b6f77',
}

export function circleOfDoomPaletteForMode(mode: PaletteMode): CircleOfDoomPalette {
  return mode === 'dark' ? DARK_PALETTE : LIGHT_PALETTE
}

/** Of two customisations of one type the later wins. The pit window's colour is not in the palette. */
export function applyCircleOfDoomColorCustomizations(
  palette: CircleOfDoomPalette,
  customizations: readonly ColorCustomization[],
): CircleOfDoomPalette {
  // The empty target keeps the shared palette constants from being changed. Without customisations
  // the result is a plain copy.
  return Object.assign({}, palette, ...customizations.map(replacedRoles))
}

/** The palette colour that a type of customisation replaces, or `undefined` if it replaces none. */
export function circleOfDoomCustomizationColor(
  type: ColorCustomizationType,
  palette: CircleOfDoomPalette,
): string | undefined {
  // Where a type replaces several colours, this picks one that `replacedRoles` sets to the plain
  // hex value, such as `caption` and not the translucent `furniture`. On a customised palette it
  // therefore gives back the user's own colour.
  switch (type) {
    case ColorCustomizationType.CIRCLE_OF_DOOM_RING:
      return palette.ring
    case ColorCustomizationType.CIRCLE_OF_DOOM_MARKERS:
      return palette.caption
    case ColorCustomizationType.CIRCLE_OF_DOOM_TEXT:
      return palette.headline
    case ColorCustomizationType.CIRCLE_OF_DOOM_SELECTED_DRIVER:
      return palette.pickHalo
    default:
      return undefined
  }
}

export function getPitWindowColor(customizations: readonly ColorCustomization[]): string {
  // Searching from the end lets the last one win, as in the palette.
  const own = customizations.findLast(
    ({ type }) => type === ColorCustomizationType.CIRCLE_OF_DOOM_PIT_WINDOW,
  )
  return own?.colorHex ?? DEFAULT_PIT_WINDOW_COLOR
}

/**
 * Types without a role here give an empty object, which changes nothing in the merge, so the list
 * may hold customisations of other types too.
 */
function replacedRoles({ type, colorHex }: ColorCustomization): Partial<CircleOfDoomPalette> {
  switch (type) {
    case ColorCustomizationType.CIRCLE_OF_DOOM_RING:
      return { ring: colorHex }
    case ColorCustomizationType.CIRCLE_OF_DOOM_MARKERS:
      return { furniture: translucent(colorHex, 0.7), sectorTick: colorHex, caption: colorHex }
    case ColorCustomizationType.CIRCLE_OF_DOOM_TEXT:
      return {
        headline: colorHex,
        readout: translucent(colorHex, 0.85),
        readoutFaint: translucent(colorHex, 0.6),
      }
    case ColorCustomizationType.CIRCLE_OF_DOOM_SELECTED_DRIVER:
      return { pickHalo: colorHex }
    default:
      return {}
  }
}
