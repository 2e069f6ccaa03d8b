/*
 * Styles a chip whose text, ring and background all derive from one colour, either a palette role
 * or `customColor`. The styles are merged in order and later ones win: the small size replaces the
 * basic measures, and `flat` comes last because it has to remove the ring that the colours add.
 */
import { alpha, type CSSObject, type Palette, styled } from '@mui/material/styles'

/**
 * Apart from `default`, the values double as palette keys, so a new one needs a palette entry with
 * `main`, `light` and `dark`.
 */
export enum LabelColor {
  DEFAULT = 'default',
  PRIMARY = 'primary',
  SECONDARY = 'secondary',
  ERROR = 'error',
  WARNING = 'warning',
  SUCCESS = 'success',
  INFO = 'info',
}

interface LabelProps {
  /**
   * Lets the chip flow as text. An inline box ignores the `height` and `minWidth` set below.
   */
  inline?: boolean
  color?: LabelColor | `${LabelColor}`
  /** Replaces the colours of `color`. */
  customColor?: string
  /** Hover feedback only; the caller handles the click. */
  button?: boolean
  /** No ring. */
  flat?: boolean
  size?: 'small' | 'medium'
}

/**
 * Props that only steer the styles and must not reach the span as attributes. `sx` and `as` are
 * listed because a custom `shouldForwardProp` replaces MUI's own filter.
 */
const OWN_PROPS = new Set(['inline', 'color', 'customColor', 'button', 'flat', 'size', 'sx', 'as'])

/** The small upper-case chip that tags a title or a value. */
export const Label = styled('span', {
  shouldForwardProp: (name: string) => !OWN_PROPS.has(name),
})<LabelProps>(
  ({ theme, inline, color = LabelColor.DEFAULT, customColor, button, flat, size }) => ({
    display: inline ? 'inline' : 'inline-flex',
    alignItems: 'center',
    justifyContent: 'center',
    flex: 'none',
    height: 20,
    minWidth: 20,
    padding: theme.spacing(0.5, 1),
    borderRadius: 3,
    cursor: 'inherit',
    fontFamily: theme.typography.fontFamily,
    fontSize: theme.typography.pxToRem(12),
    fontWeight: theme.typography.fontWeightMedium,
    lineHeight: 1,
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    whiteSpace: 'nowrap',
    ...(size === 'small' && {
      height: 16,
      minWidth: 16,
      padding: theme.spacing(0.25, 0.75),
      fontSize: theme.typography.pxToRem(9.5),
      letterSpacing: 0.4,
    }),
    ...(button && { transition: 'opacity 100ms', '&:hover': { filter: 'brightness(0.85)' } }),
    ...(customColor ? tint(theme.palette, customColor) : getRoleColors(theme.palette, color)),
    ...(flat && { boxShadow: 'none' }),
  }),
)

function getRoleColors(palette: Palette, role: `${LabelColor}`): CSSObject {
  if (role === 'default') return tint(palette, palette.text.secondary)
  // Guards against a role from untyped data: the chip then gets no colours, where reading `main`
  // of a missing palette entry would throw.
  if (!Object.values<string>(LabelColor).includes(role)) return {}

  // Starts from the tint of `main` and then overrides parts of it. A warning in light mode gets
  // the dark shade as text and a background of 2% instead of 8%.
  const { main, light, dark } = palette[role]
  const isDark = palette.mode === 'dark'
  return {
    ...tint(palette, main),
    color: isDark ? light : dark,
    ...(role === 'secondary' && isDark && { boxShadow: ring(light) }),
    ...(role === 'warning' && !isDark && { backgroundColor: alpha(main, 0.02) }),
  }
}

/**
 * Text in the full colour, ring at 40%, background at 10% in dark mode and 8% in light. `alpha`
 * has to parse the colour, so a CSS name would throw.
 */
function tint(palette: Palette, color: string): CSSObject {
  return {
    color,
    boxShadow: ring(color),
    backgroundColor: alpha(color, palette.mode === 'dark' ? 0.1 : 0.08),
  }
}

/** Drawn inside the edge, so that it adds nothing to the size. */
function ring(color: string): string {
  return `inset 0 0 0 1px ${alpha(color, 0.4)}`
}
