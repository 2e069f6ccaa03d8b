/*
 * Draws a plate with the driver's title and headshot over the top left corner of a player. The
 * stream's colour, if it is usable, determines both the plate and the text on it. The box is
 * positioned absolutely, so it needs a positioned ancestor, and `style` lets the caller adjust it
 * from outside.
 */
import Box from '@mui/material/Box'
import { alpha, useTheme } from '@mui/material/styles'
import type { CSSProperties } from 'react'
import type { F1TVAdditionalStream } from '../../shared/f1tv/contentModel.ts'
import { DriverHeadshot } from '../components/drivers/DriverHeadshot.tsx'
import { ensureContrastOverPicture, isReadableColor } from '../main_window/kit/contrast.ts'
import { displayHeading } from '../main_window/kit/theme.ts'

interface DriverHeaderProps {
  stream: F1TVAdditionalStream
  season: string
  style?: CSSProperties
}

/** Says whose car an on-board camera sits on. */
export function DriverHeader({ stream: { title, hex }, season, style }: DriverHeaderProps) {
  const { palette } = useTheme()
  // A missing or unreadable colour becomes undefined, and `plate` and the text colour with it. The
  // title then has no plate and inherits its colour.
  const color = hex && isReadableColor(hex) ? hex : undefined
  // The plate takes the shade that contrasts with the colour, not the colour itself: a dark blue
  // gets a white plate at 70% opacity, with the title in blue on it.
  const plate = color && alpha(palette.getContrastText(color), 0.7)

  return (
    <Box
      style={style}
      sx={{
        position: 'absolute',
        top: 0,
        left: 0,
        zIndex: 1,
        display: 'flex',
        alignItems: 'center',
        gap: 0.5,
        height: 50,
        pl: 1.5,
        pr: 0.5,
        overflow: 'hidden',
        userSelect: 'none',
        borderBottomRightRadius: 12,
        bgcolor: plate,
      }}
    >
      <Box
        component="span"
        sx={{
          ...displayHeading,
          fontSize: 20,
          color: plate && ensureContrastOverPicture(color, plate),
        }}
      >
        {title}
      </Box>
      <DriverHeadshot tla={title} season={season} alt="" />
    </Box>
  )
}
