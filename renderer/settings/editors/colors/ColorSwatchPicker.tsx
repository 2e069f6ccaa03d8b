/*
 * Lets the user choose a colour through a button that opens a popover with a graphical picker and
 * a hex field. The parent owns the colour: both inputs report through `onChange`, and the button
 * and picker show whatever `color` comes back. The hex field alone has a draft, because half-typed
 * text isn't a colour yet.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import OutlinedInput from '@mui/material/OutlinedInput'
import Popover from '@mui/material/Popover'
import { styled } from '@mui/material/styles'
import { useState } from 'react'
import { HexColorPicker } from 'react-colorful'
import { useDraft } from '../../../main_window/kit/useDraft.ts'

interface ColorSwatchPickerProps {
  color: string
  onChange: (color: string) => void
}

/**
 * Exported so that a dialog can give the picker's column the same width as the panel.
 */
export const PICKER_WIDTH_PX = 232
/**
 * Accepts three or six hex digits in either case, with or without "#", and captures the digits
 * alone. "abc" and "#A1B2C3" match; "#abcd" doesn't.
 */
const HEX_COLOR = /^#?((?:[\da-f]{3}){1,2})$/i

const PickerPanel = styled('div')(({ theme: { shape, spacing } }) => ({
  display: 'grid',
  gap: spacing(2),
  width: PICKER_WIDTH_PX,
  padding: spacing(2),
  '& .react-colorful': { gap: spacing(2), width: 'auto', height: 160 },
  '& .react-colorful__saturation': { borderRadius: shape.borderRadius, borderBottom: 'none' },
  '& .react-colorful__hue': { height: 14, borderRadius: shape.borderRadius },
  '& .react-colorful__pointer': { width: 16, height: 16 },
}))

export function ColorSwatchPicker({ color, onChange }: ColorSwatchPickerProps) {
  // The clicked button is both the popover's anchor and its open flag; null means closed.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [text, setText] = useDraft(color)

  // The field keeps whatever was typed, but the parent hears of complete colours only. The text
  // "e10" reports "#e10", "e106" reports nothing, and "e10600" reports "#e10600". A short colour
  // is passed on with three digits, not expanded.
  function editText(edited: string): void {
    setText(edited)
    const digits = HEX_COLOR.exec(edited)?.[1]
    if (digits) onChange(`#${digits}`)
  }

  // The changing colour goes through `style` and not `sx`, because `sx` would generate a new CSS
  // class for each colour passed during a drag.
  return (
    <>
      <Button
        color="inherit"
        aria-haspopup="dialog"
        style={{ borderColor: color }}
        sx={{
          gap: 1,
          px: 1.5,
          py: 0.25,
          border: 3,
          fontSize: 16,
          fontWeight: 600,
          textTransform: 'none',
          '&.Mui-focusVisible': { outlineOffset: 2 },
        }}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {/* The hairline keeps a colour visible that equals the background. */}
        <Box
          component="span"
          style={{ backgroundColor: color }}
          sx={{ width: 12, height: 12, borderRadius: '50%', boxShadow: '0 0 0 1px #8888' }}
        />
        {color}
      </Button>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        slotProps={{ paper: { sx: { border: 1, borderColor: 'divider' } } }}
        onClose={() => setAnchor(null)}
      >
        <PickerPanel role="dialog" aria-label="Color picker">
          <HexColorPicker color={color} onChange={onChange} />
          <OutlinedInput
            size="small"
            fullWidth
            value={text}
            onChange={(event) => editText(event.target.value)}
            slotProps={{ input: { 'aria-label': 'Hex color', spellCheck: false } }}
          />
        </PickerPanel>
      </Popover>
    </>
  )
}
