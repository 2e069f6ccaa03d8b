/*
 * Draws the app's mark in white on a rounded gradient tile. Everything scales with `size`: at 40,
 * the mark is 28px wide and the corners have a radius of 9.2px.
 */
import Box from '@mui/material/Box'
import { NavbarLogo } from '../../../shared/config/enumerations.ts'
import { AppMark } from './AppMark.tsx'
import { useConfig } from './useConfig.tsx'

/**
 * The `Record` type makes a new logo variant fail the type check until it has a gradient here.
 */
const BACKGROUNDS: Record<NavbarLogo, string> = {
  [NavbarLogo.DEFAULT]: 'linear-gradient(135deg, #ff5a36, #d4004c)',
  [NavbarLogo.PRIDE]:
    'linear-gradient(135deg, #e40303, #ff8c00, #e6c200, #008026, #004dff, #750787)',
  [NavbarLogo.PURPLE]: 'linear-gradient(135deg, #c13cff, #5b1fd1)',
  [NavbarLogo.BLACK]: 'linear-gradient(135deg, #34343a, #000)',
  [NavbarLogo.MIAMI]: 'linear-gradient(135deg, #12c7d6, #ff4fa3)',
}

/** The mark on its tile, in the variant that the user has chosen. */
export function AppLogo({ size }: { size: number }) {
  // A stored value without a gradient falls back to the default tile.
  const { logoVariant } = useConfig().config
  return (
    <Box
      sx={{
        display: 'grid',
        placeItems: 'center',
        flex: 'none',
        width: size,
        height: size,
        borderRadius: '23%',
        color: '#fff',
        background: BACKGROUNDS[logoVariant] ?? BACKGROUNDS[NavbarLogo.DEFAULT],
      }}
    >
      <AppMark width="70%" />
    </Box>
  )
}
