/*
 * Draws an IndyCar tyre as a letter inside a coloured ring. `parseIndycarTyre` turns the feed's
 * letter into one of the known tyres, the icon chooses the ring's colour for it, and `TyreFace`
 * does the drawing.
 */
import { useTheme } from '@mui/material/styles'
import { memo } from 'react'
import { ColorCustomizationType } from '../../../shared/config/colorCustomizations.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { TyreFace, type TyreIconProps } from './TyreIcon.tsx'

/** The values are the feed's. */
export enum IndycarTyre {
  PRIMARY = 'P',
  ALTERNATE = 'A',
  WET = 'W',
  UNKNOWN = 'U',
}

/**
 * The icon reads this backwards, looking for the customisation whose type leads to its compound.
 * Types that have nothing to do with these tyres yield undefined and so match none.
 */
export const indycarTyreByColorCustomization: Readonly<
  Partial<Record<ColorCustomizationType, IndycarTyre>>
> = {
  [ColorCustomizationType.INDY_WET_TIRE]: IndycarTyre.WET,
  [ColorCustomizationType.INDY_PRIMARY_TIRE]: IndycarTyre.PRIMARY,
  [ColorCustomizationType.INDY_ALTERNATE_TIRE]: IndycarTyre.ALTERNATE,
  [ColorCustomizationType.INDY_UNKNOWN_TIRE]: IndycarTyre.UNKNOWN,
}

const DEFAULT_COLORS: Readonly<Record<IndycarTyre, string>> = {
  [IndycarTyre.PRIMARY]: '#666',
  [IndycarTyre.ALTERNATE]: '#DA291C',
  [IndycarTyre.WET]: 'rgba(255, 255, 255, 0.8)',
  [IndycarTyre.UNKNOWN]: 'rgba(255, 255, 255, 0.3)',
}

/**
 * "WX" is a second spelling of wet. The match is exact, so a missing letter, or a lower-case "p",
 * gives UNKNOWN.
 */
export function parseIndycarTyre(letter: string | undefined): IndycarTyre {
  if (letter === 'WX') return IndycarTyre.WET
  return Object.values(IndycarTyre).find((tyre) => tyre === letter) ?? IndycarTyre.UNKNOWN
}

export const IndycarTyreIcon = memo(function IndycarTyreIcon({
  compound = IndycarTyre.UNKNOWN,
  used = false,
  colorOverride,
  ...picture
}: TyreIconProps<IndycarTyre>) {
  const { palette } = useTheme()
  const custom = useConfig().config.colorCustomizations.find(
    ({ type }) => indycarTyreByColorCustomization[type] === compound,
  )
  // Also the label for screen readers. The ring below takes the override first, then the user's
  // colour, then the default.
  const letter = compound === IndycarTyre.UNKNOWN ? '?' : compound
  return (
    <svg viewBox="0 0 38 38" role="img" aria-label={letter} {...picture}>
      <TyreFace
        letter={letter}
        letterColor={palette.text.primary}
        ringColor={colorOverride ?? custom?.colorHex ?? DEFAULT_COLORS[compound]}
        used={used}
      />
    </svg>
  )
})
