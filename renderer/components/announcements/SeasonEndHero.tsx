/*
 * Thanks the user at the end of a season, with a survey link and two ways to support the project.
 * A config flag switches the card on, and the user's own dismissal hides it.
 */
import OpenInNew from '@mui/icons-material/OpenInNew'
import Button from '@mui/material/Button'
import type { CardProps } from '@mui/material/Card'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { ExternalLink, opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { MEMBERSHIP_SERVICE, TIP_SERVICE } from '../community/donationServices.ts'
import { FoldedHands, GreenHeart } from '../community/thankYouEmoji.tsx'
import { Hero, HeroHeading } from './Hero.tsx'
import { useDismissibleAnnouncement } from './useAnnouncement.ts'

export function SeasonEndHero(props: CardProps) {
  const { config } = useConfig()
  // The setting is named after one season. A later season's card that reused it would stay hidden
  // for everyone who closed this one, so it needs a key of its own.
  const { isDismissed, dismiss } = useDismissibleAnnouncement(
    'season_end_hero',
    'dismissed2025SeasonEndBanner',
  )
  // Stands below both hooks, which React needs on each render, so the impression is counted even
  // while the card is hidden.
  if (!config.showSeasonEndBanner || isDismissed) return null

  // No theme is forced here, so the text follows the app's theme. The smaller headings pass h5,
  // which replaces the default variant but keeps the heading style.
  return (
    <Hero onDismiss={dismiss} {...props}>
      <Stack spacing={2} sx={{ alignItems: 'flex-start' }}>
        <HeroHeading>That's it, the 2025 season is over! Thank you!</HeroHeading>
        <Typography>
          Thank you for watching the season with Ravelton. The cars rest now, but we don't:
          development continues through the off-season.
        </Typography>
        <HeroHeading variant="h5">End-of-season survey</HeroHeading>
        <Typography>
          Tell us in a short survey what worked for you and what didn't, and share your prediction
          for the 2026 season.
        </Typography>
        <Button
          href={shortLink('/survey')}
          {...opensOutside}
          variant="contained"
          endIcon={<OpenInNew />}
        >
          Complete survey & share your prediction
        </Button>
        <HeroHeading variant="h5">
          If you want to support this project <GreenHeart />
          <FoldedHands />
        </HeroHeading>
        <Typography>
          Ravelton is free, and it takes much of its developer's time. You can help through the{' '}
          <ExternalLink href={TIP_SERVICE.href}>{TIP_SERVICE.name}</ExternalLink> or with a{' '}
          <ExternalLink href={MEMBERSHIP_SERVICE.href}>{MEMBERSHIP_SERVICE.name}</ExternalLink>.
        </Typography>
        <HeroHeading variant="h5">See you all next year!</HeroHeading>
      </Stack>
    </Hero>
  )
}
