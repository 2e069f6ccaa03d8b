import Box from '@mui/material/Box'
import type { PropsWithChildren, ReactNode } from 'react'
import { CAPTURE_TARGET_CLASS } from '../../shared/capture.ts'
import { BrandingBar } from '../main_window/kit/BrandingBar.tsx'

interface CapturePageFrameProps {
  /** Without it, the card is as wide as its content. */
  readonly width?: number
  readonly subtitle?: ReactNode
}

/** What is photographed: the card's content above the branding bar. */
export function CapturePageFrame({
  width,
  subtitle,
  children,
}: PropsWithChildren<CapturePageFrameProps>) {
  return (
    <Box
      className={CAPTURE_TARGET_CLASS}
      sx={{
        display: 'flow-root',
        width: width ?? 'max-content',
        bgcolor: 'background.default',
        pointerEvents: 'none',
      }}
    >
      {children}
      <BrandingBar subtitle={subtitle} />
    </Box>
  )
}
