import {
  darken,
  decomposeColor,
  emphasize,
  getContrastRatio,
  hslToRgb,
  lighten,
  useTheme,
} from '@mui/material/styles'
import { useCallback } from 'react'

export const NON_TEXT_CONTRAST_RATIO = 3
export const TEXT_CONTRAST_RATIO = 4.5

const MEMO_CAPACITY = 512
const SEARCH_STEPS = 12

type Triple = readonly [number, number, number]

// Timing screens ask for the same few colours at every render.
const readableColors = new Map<string, string>()

/**
 * `color` darkened or lightened just enough to reach `minRatio` against `background`; the very
 * same text when it is there already, or when that can't be measured or reached.
 */
export function ensureContrast(
  color: string,
  background: string,
  minRatio = NON_TEXT_CONTRAST_RATIO,
): string {
  const key = `${color}|${background}|${minRatio}`
  const known = readableColors.get(key)
  if (known !== undefined) return known

  const readable = findReadableColor(color, background, minRatio)
  if (readableColors.size >= MEMO_CAPACITY) readableColors.clear()
  readableColors.set(key, readable)
  return readable
}

/** Text in `color` that can be read on a translucent `plate` in white or black, whatever picture lies behind it. */
export function ensureContrastOverPicture(color: string, plate: string): string {
  if (!isReadableColor(plate)) return color
  const [, , , alpha = 1] = decomposeColor(plate).values
  // Black behind a white plate, or white behind a black one, takes the most contrast.
  return ensureContrast(color, emphasize(plate, 1 - alpha), TEXT_CONTRAST_RATIO)
}

/** `ensureContrast` for one background, by default the theme's paper; stable between renders. */
export function useReadableColor(background?: string, minRatio = NON_TEXT_CONTRAST_RATIO) {
  const { palette } = useTheme()
  const behind = background ?? palette.background.paper
  return useCallback((color: string) => ensureContrast(color, behind, minRatio), [behind, minRatio])
}

/** How different two colours look: 0 for the same, 1 for black and white. Returns `undefined` when one can't be parsed. */
export function colorDistance(a: string, b: string): number | undefined {
  const [rgbA, rgbB] = [readRGB(a), readRGB(b)]
  if (!rgbA || !rgbB) return undefined
  const [labA, labB] = [toOKLab(rgbA), toOKLab(rgbB)]
  return Math.hypot(labA[0] - labB[0], labA[1] - labB[1], labA[2] - labB[2])
}

/** Whether the kit's colour arithmetic takes this text; it throws on others. */
export function isReadableColor(color: string): boolean {
  return readRGB(color) !== undefined
}

function findReadableColor(color: string, background: string, minRatio: number): string {
  const contrast = measureContrast(color, background)
  if (contrast === 0 || contrast >= minRatio) return color

  // When the better of black and white doesn't reach the ratio, the other can't either.
  const isLight = measureContrast(background, '#000') >= measureContrast(background, '#fff')
  const adjust = isLight ? darken : lighten
  const passes = (amount: number) => measureContrast(adjust(color, amount), background) >= minRatio
  if (!passes(1)) return color

  let [failing, passing] = [0, 1]
  for (let step = 0; step < SEARCH_STEPS; step++) {
    const middle = (failing + passing) / 2
    if (passes(middle)) passing = middle
    else failing = middle
  }
  return adjust(color, passing)
}

/** 0 when it can't be measured. */
function measureContrast(a: string, b: string): number {
  try {
    return getContrastRatio(a, b) || 0
  } catch {
    return 0
  }
}

function readRGB(color: string): Triple | undefined {
  try {
    const isHSL = decomposeColor(color).type.startsWith('hsl')
    const { type, values } = decomposeColor(isHSL ? hslToRgb(color) : color)
    const rgb = [values[0], values[1], values[2]] as const
    return type.startsWith('rgb') && rgb.every(Number.isFinite) ? rgb : undefined
  } catch {
    return undefined
  }
}

function toOKLab([red, green, blue]: Triple): Triple {
  const [r, g, b] = [linearize(red), linearize(green), linearize(blue)]
  const l = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b)
  const m = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b)
  const s = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b)
  return [
    0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
    1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
    0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s,
  ]
}

function linearize(channel: number): number {
  const share = channel / 255
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
}
