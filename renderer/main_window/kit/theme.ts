import { createTheme, type Theme } from '@mui/material/styles'
import type { MouseEvent } from 'react'

export const DISPLAY_FONT = "'Exo 2Variable', system-ui, sans-serif"

/** The style of page titles and hero headings. */
export const displayHeading = {
  fontFamily: DISPLAY_FONT,
  fontWeight: 800,
  fontVariantNumeric: 'tabular-nums lining-nums',
} as const

const BODY_FONTS = [
  '-apple-system',
  'BlinkMacSystemFont',
  '"Segoe UI"',
  'Roboto',
  'Helvetica',
  'Arial',
  'sans-serif',
  '"Apple Color Emoji"',
  '"Segoe UI Emoji"',
  '"Segoe UI Symbol"',
  'sans-serif',
]

/** A window so low that titles and buttons leave little room for what they belong to. */
export const LOW_WINDOW = '@media (height < 300px)'

type ThemeMode = 'dark' | 'light'

const themes = new Map<ThemeMode, Theme>()

/** A theme is made when it is first asked for, since most windows need only one and making it takes a while. */
export function getTheme(mode: ThemeMode): Theme {
  const theme = themes.get(mode) ?? createAppTheme(mode)
  themes.set(mode, theme)
  return theme
}

function createAppTheme(mode: ThemeMode): Theme {
  return createTheme({
    palette: {
      mode,
      secondary: { main: '#e10600' },
      // The kit's own orange is too pale for text on white, and for white text on it.
      ...(mode === 'light' && { warning: { main: '#b84c00' } }),
    },
    typography: {
      fontFamily: BODY_FONTS.join(', '),
      body1: { fontSize: 14, letterSpacing: '-0.05px' },
      body2: { fontSize: 12, letterSpacing: '-0.04px' },
      h1: { fontSize: 35, letterSpacing: '-0.24px', fontWeight: 500 },
      h2: { fontSize: 29, letterSpacing: '-0.24px', fontWeight: 500 },
      h3: { fontSize: 24, letterSpacing: '-0.06px', fontWeight: 500 },
      h4: { fontSize: 20, letterSpacing: '-0.06px', fontWeight: 500 },
      h5: { fontSize: 18, letterSpacing: '-0.05px', fontWeight: 600 },
      h6: { fontSize: 14, letterSpacing: '-0.05px', fontWeight: 500 },
    },
    components: {
      MuiDialog: {
        defaultProps: {
          slotProps: {
            // The kit's own 24 turns a dark dialog light grey.
            paper: { elevation: 4 },
            container: { onMouseDownCapture: keepOpenOnDoubleClick },
          },
        },
        styleOverrides: {
          // Title and buttons would leave no room for what lies between them.
          paper: ({ theme, ownerState }) => ({
            [LOW_WINDOW]: {
              margin: theme.spacing(1),
              ...(ownerState.fullWidth && { width: `calc(100% - ${theme.spacing(2)})` }),
              ...(ownerState.scroll !== 'body' && {
                maxHeight: `calc(100% - ${theme.spacing(2)})`,
                '& > .MuiDialogContent-root': { flexShrink: 0 },
              }),
            },
          }),
        },
      },
      MuiTooltip: {
        defaultProps: { arrow: true },
        styleOverrides: { tooltip: { fontSize: 14 } },
      },
      MuiCardContent: {
        styleOverrides: {
          root: ({ theme }) => ({ '&:last-child': { paddingBottom: theme.spacing(2) } }),
        },
      },
      // The kit's own sign of keyboard focus, a faint pulse, is lost on coloured surfaces.
      MuiButton: { defaultProps: { disableFocusRipple: true } },
      MuiIconButton: { defaultProps: { disableFocusRipple: true } },
      MuiButtonBase: {
        styleOverrides: {
          root: ({ theme }) => ({
            '&.Mui-focusVisible': {
              outline: `2px solid ${theme.palette.text.primary}`,
              outlineOffset: -2,
            },
          }),
        },
      },
    },
  })
}

/**
 * The second press of a double click on a button that opens a dialog lands beside the dialog. It would
 * close the dialog, take the focus from its first field and select a word of its text.
 */
function keepOpenOnDoubleClick(event: MouseEvent): void {
  if (event.detail < 2 || event.target !== event.currentTarget) return
  event.stopPropagation()
  event.preventDefault()
}
