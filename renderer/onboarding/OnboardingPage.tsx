/*
 * Lays out an onboarding page as one column of icon, heading, subheading and the page's own
 * content, with the disclaimer after it. The pages pass in their texts and content, and `isWide`
 * picks between two arrangements.
 */
import Container from '@mui/material/Container'
import Stack from '@mui/material/Stack'
import type SvgIcon from '@mui/material/SvgIcon'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { Disclaimer } from '../components/community/Disclaimer.tsx'
import { displayHeading } from '../main_window/kit/theme.ts'

interface OnboardingPageProps {
  /**
   * The component itself, not an element, because the page sets its size and colour.
   */
  Icon: typeof SvgIcon
  heading: string
  subheading: string
  /** A wide page grows with its content; a narrow one asks one question in the window's middle. */
  isWide?: boolean
  children: ReactNode
}

export function OnboardingPage({
  Icon,
  heading,
  subheading,
  isWide,
  children,
}: OnboardingPageProps) {
  // A wide page starts at the top with more padding, and a narrow one is centred in a column at
  // least as high as the window. In windows up to 700px high both use the small padding.
  return (
    <>
      <Container maxWidth={isWide ? 'md' : 'sm'}>
        <Stack
          component="main"
          sx={{
            minHeight: '100vh',
            py: isWide ? 8 : 2,
            '@media (max-height: 700px)': { py: 2 },
            alignItems: 'center',
            justifyContent: isWide ? 'flex-start' : 'center',
          }}
        >
          <Icon color={isWide ? 'secondary' : 'primary'} sx={{ fontSize: 48 }} />
          <Typography variant="h1" align="center" sx={{ ...displayHeading, my: 1.5 }}>
            {heading}
          </Typography>
          <Typography align="center" sx={{ mb: 2, fontSize: 16, fontWeight: 600 }}>
            {subheading}
          </Typography>
          {children}
        </Stack>
      </Container>
      <Disclaimer />
    </>
  )
}
