/*
 * Announces a feature on a card with text, a documentation link and a picture. It shows while a
 * config flag is on and the user hasn't dismissed it. Dismissing writes a setting through the
 * shared hook, and the updated config then hides the card.
 */
import OpenInNew from '@mui/icons-material/OpenInNew'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import type { CardProps } from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { ColorTheme } from '../../../shared/config/enumerations.ts'
import { AppThemeProvider } from '../../main_window/kit/AppThemeProvider.tsx'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { Hero, HeroHeading } from './Hero.tsx'
import raceTracePicture from './raceTrace.svg'
import { useDismissibleAnnouncement } from './useAnnouncement.ts'

/**
 * Two glows rise from the bottom corners and fade out halfway. The plain colour must stay last, as
 * CSS accepts one only in the final background layer.
 */
const BACKGROUND = `
  radial-gradient(circle at bottom left, rgba(228, 4, 44, 0.3), transparent 50%),
  radial-gradient(circle at bottom right, rgba(110, 92, 225, 0.3), transparent 50%),
  #1D1F38`

export function RaceTraceAnnouncementHero(props: CardProps) {
  const { config } = useConfig()
  // The first string names the analytics events, the second the setting that stores the dismissal.
  // Renaming the setting would bring the card back for users who have closed it.
  const { isDismissed, dismiss } = useDismissibleAnnouncement(
    'race_trace_announcement_hero',
    'dismissedRaceTraceAnnouncementHero',
  )
  if (!config.showRaceTraceAnnouncementHero || isDismissed) return null

  // The background is dark in whatever theme the app uses, so the dark theme is forced to keep
  // theme colours such as `textSecondary` readable on it. Props from the caller end up on the
  // outer card, so an `sx` given here styles the frame.
  return (
    <AppThemeProvider forceTheme={ColorTheme.DARK}>
      <Hero onDismiss={dismiss} borderWidth={2} background={BACKGROUND} {...props}>
        <Box sx={{ display: 'grid', gridTemplateColumns: { md: '1fr 1fr' }, gap: 3 }}>
          <Stack spacing={1.5} sx={{ alignItems: 'flex-start' }}>
            <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
              <HeroHeading>Vara Zadev</HeroHeading>
              <Label color="success">Public beta</Label>
            </Stack>
            <Typography color="textSecondary">
              Ravelton's newest feature, Vara Zadev, is now available for everyone to try.
            </Typography>
            <HeroHeading>Trace the entire race</HeroHeading>
            <Typography color="textSecondary">
              Visually track the progress of your favorite drivers and see gaps, pace and overtakes
              throughout the field.
            </Typography>
            <Button
              href={websiteLink('/docs/usage/race-trace')}
              {...opensOutside}
              variant="contained"
              endIcon={<OpenInNew />}
            >
              Learn more
            </Button>
          </Stack>
          <Box
            component="img"
            src={raceTracePicture}
            alt="The gaps between six cars, lap by lap"
            sx={{ width: '100%', alignSelf: 'end' }}
          />
        </Box>
      </Hero>
    </AppThemeProvider>
  )
}
