/*
 * Draws a dismissible card with a gradient frame, and the heading used inside it. The frame is the
 * padding of an outer card, whose background shows around an inner card with the content.
 */
import Close from '@mui/icons-material/Close'
import Card, { type CardProps } from '@mui/material/Card'
import IconButton from '@mui/material/IconButton'
import { styled } from '@mui/material/styles'
import Typography, { type TypographyProps } from '@mui/material/Typography'
import { displayHeading } from '../../main_window/kit/theme.ts'

interface HeroProps extends CardProps {
  onDismiss: () => void
  borderWidth?: number
  background?: string
}

const Border = styled(Card)({
  flex: 'none',
  borderRadius: 12,
  background: `conic-gradient(from 180deg at 50% 50%,
    #e92a67 0deg, #a853ba 112.5deg, #2a8af6 228.75deg, #2a8af600 300deg, #e92a67 360deg)`,
})

/** The card that all announcements share. */
export function Hero({ onDismiss, borderWidth = 4, background, children, ...props }: HeroProps) {
  // The inner radius is 12 less the border, so both curves stay parallel: a border of 4 gives 8px.
  return (
    <Border style={{ padding: borderWidth }} {...props}>
      <Card sx={{ position: 'relative', p: 4, borderRadius: `${12 - borderWidth}px`, background }}>
        <IconButton
          size="small"
          aria-label="Dismiss"
          onClick={onDismiss}
          sx={{ position: 'absolute', top: 12, right: 12, zIndex: 1 }}
        >
          <Close fontSize="small" />
        </IconButton>
        {children}
      </Card>
    </Border>
  )
}

/**
 * The caller's props come last and can replace the h4 variant, but an `sx` would replace the
 * heading style entirely.
 */
export function HeroHeading(props: TypographyProps) {
  return <Typography variant="h4" sx={displayHeading} {...props} />
}
