/*
 * Draws tyre icons as SVG, with a letter between two half rings in the compound's colour.
 * `TyreIcon` looks up the name, letter and colour and puts a dark disc behind them. `TyreFace`
 * draws just the letter and the ring, so the IndyCar icon can use it within its own `svg`.
 */
import { memo, type SVGProps } from 'react'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'
import {
  TyreCompound,
  tyreCompoundLetters,
  tyreCompoundNames,
  useTyreCompoundColor,
} from './tyreCompounds.ts'

/**
 * The remaining SVG props are spread last onto the `svg`, so a caller can set the size or replace
 * the label.
 */
export interface TyreIconProps<Compound> extends SVGProps<SVGSVGElement> {
  readonly compound?: Compound
  /** A set that has run before is struck through. */
  readonly used?: boolean
  readonly colorOverride?: string
}

/**
 * Two closed shapes with a gap of about 6 units between them at top and bottom. The outer radius
 * of 17.3 and the inner one of 13.2 make a band about 4 units thick.
 */
const HALF_RINGS =
  'M16.2 2.93a17.3 17.3 0 0 0 0 34.14V32.9a13.2 13.2 0 0 1 0-25.8Z' +
  'M22.3 3.02a17.3 17.3 0 0 1 0 33.96v-4.2a13.2 13.2 0 0 0 0-25.56Z'
/**
 * Two short bars across the ring, at the upper right and the lower left, which leave the letter
 * free.
 */
const STRIKE_BARS = 'M28 6.8 34 .8l4.3 4.2-6.1 6.1ZM5.9 28.9.3 34.5l4.3 4.3 5.6-5.6Z'

export const TyreIcon = memo(function TyreIcon({
  compound = TyreCompound.PENDING,
  used = false,
  colorOverride,
  ...picture
}: TyreIconProps<string>) {
  const colorOf = useTyreCompoundColor()
  // A compound without a name is announced by its own value.
  const name = tyreCompoundNames[compound] ?? compound
  // The disc reaches from 1 to 39, one unit below the view box, which `TyreBadge` allows for with
  // its visible overflow.
  return (
    <svg viewBox="0 0 38 38" role="img" aria-label={used ? `used ${name}` : name} {...picture}>
      <circle cx={19} cy={20} r={19} fill="#000" fillOpacity={0.7} />
      <TyreFace
        letter={tyreCompoundLetters[compound]}
        letterColor="#fff"
        ringColor={colorOverride ?? colorOf(compound)}
        used={used}
      />
    </svg>
  )
})

interface TyreFaceProps {
  readonly letter?: string
  readonly letterColor: string
  readonly ringColor?: string
  readonly used: boolean
}

/** Letter and ring, for a canvas of 38 by 38. */
export function TyreFace({ letter, letterColor, ringColor, used }: TyreFaceProps) {
  // The offset is in units of the font size: one letter stands at 38 - 0.6 × 19 = 26.6, longer
  // text at 38 - 0.7 × 17 = 26.1. Without a letter the ring is drawn alone.
  const isSingle = letter?.length === 1
  return (
    <>
      {letter && (
        <text
          x={19}
          y={38}
          dy={isSingle ? '-0.6em' : '-0.7em'}
          fill={letterColor}
          fontFamily={DISPLAY_FONT}
          fontSize={isSingle ? 19 : 17}
          fontWeight={800}
          textAnchor="middle"
        >
          {letter}
        </text>
      )}
      <path d={HALF_RINGS} fill={ringColor} />
      {used && <path d={STRIKE_BARS} fill={ringColor} />}
    </>
  )
}
