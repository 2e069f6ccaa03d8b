/*
 * Renders the strip with the app's mark and slogan, plus an optional subtitle. Both variants share
 * the layout of `Bar` and differ in colours and in when they show.
 */
import Box from '@mui/material/Box'
import Divider from '@mui/material/Divider'
import { alpha, styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { CAPTURE_TARGET_CLASS } from '../../../shared/capture.ts'
import { AppMark } from './AppMark.tsx'
import { DISPLAY_FONT } from './theme.ts'

interface BrandingBarProps {
  subtitle?: ReactNode
  /** A footer shows only in pictures of the panel that holds it; an overlay always shows. */
  variant?: 'footer' | 'overlay'
}

/**
 * Sets no `display`: the alignment and the gap take effect only where a variant turns the bar into
 * a flex box.
 */
const Bar = styled('div')(({ theme }) => ({
  alignItems: 'center',
  gap: theme.spacing(2),
  padding: theme.spacing(1, 2),
  fontFamily: DISPLAY_FONT,
}))

/**
 * Stays in the page but takes no space until an ancestor has the capture class. That nested
 * selector has two classes, so it outranks the plain `display: 'none'`.
 */
const Footer = styled(Bar)(({ theme: { palette } }) => ({
  display: 'none',
  [`.${CAPTURE_TARGET_CLASS} &`]: { display: 'flex' },
  width: '100%',
  color: alpha(palette.text.primary, 0.7),
  backgroundColor: alpha(palette.text.primary, 0.05),
  borderTop: `1px solid ${palette.divider}`,
  '& small': { color: alpha(palette.text.primary, 0.5) },
}))

/**
 * Fixed black and white instead of palette colours, so it looks the same in either theme. The last
 * rule reaches the divider by its role, which MUI sets on a vertical one.
 */
const Overlay = styled(Bar)(({ theme }) => ({
  display: 'flex',
  alignSelf: 'flex-start',
  color: alpha('#fff', 0.92),
  backgroundColor: alpha('#000', 0.28),
  backdropFilter: 'blur(14px) saturate(140%)',
  border: `1px solid ${alpha('#fff', 0.16)}`,
  borderRadius: theme.shape.borderRadius,
  '& small': { color: alpha('#fff', 0.6) },
  '& [role=separator]': { borderColor: alpha('#fff', 0.16) },
}))

export function BrandingBar({ subtitle, variant = 'footer' }: BrandingBarProps) {
  const Root = variant === 'footer' ? Footer : Overlay
  return (
    <Root>
      <AppMark width={48} />
      <Divider orientation="vertical" flexItem />
      <Box sx={{ display: 'grid', fontSize: 20, '& small': { fontSize: 14 } }}>
        <span>
          All the action, right in <strong>Ravelton</strong>
        </span>
        {subtitle && <small>{subtitle}</small>}
      </Box>
    </Root>
  )
}
