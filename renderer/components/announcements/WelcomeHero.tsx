/*
 * Greets the user with links to the chat server, the documentation and the social accounts. No
 * config flag takes part: the card shows until it is dismissed, and that choice is kept as a
 * setting.
 */
import Box from '@mui/material/Box'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { AppLogo } from '../../main_window/kit/AppLogo.tsx'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { SocialIconLinks } from '../community/SocialIconLinks.tsx'
import { Hero, HeroHeading } from './Hero.tsx'
import { useDismissibleAnnouncement } from './useAnnouncement.ts'

export function WelcomeHero() {
  // The first name is put into the event, so closing the card sends
  // `homepage.homepage_hero.dismiss`; the second is the setting that becomes true.
  const { isDismissed, dismiss } = useDismissibleAnnouncement('homepage_hero', 'hideHomepageHero')
  if (isDismissed) return null

  // The margin is fixed here because this component takes no props, so a caller can't pass its
  // own. Below the `lg` breakpoint the logo is hidden, which leaves the whole row to the text.
  return (
    <Hero onDismiss={dismiss} sx={{ m: 2 }}>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 4 }}>
        <Box sx={{ display: { xs: 'none', lg: 'block' } }}>
          <AppLogo size={112} />
        </Box>
        <Stack spacing={1}>
          <HeroHeading>Welcome to Ravelton</HeroHeading>
          <Typography>
            You can stay up to date by joining our{' '}
            <ExternalLink href={shortLink('/discord')}>Discord server</ExternalLink>, and get live
            help, chat with other passionate motorsport enthusiasts, and receive real-time release
            notifications. You can learn more about how to use Ravelton and get the answers to most
            questions by{' '}
            <ExternalLink href={shortLink('/docs')}>reading the simple documentation</ExternalLink>.
          </Typography>
          <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap' }}>
            <Typography color="textSecondary" sx={{ mr: 1 }}>
              Stay up to date:
            </Typography>
            <SocialIconLinks
              accounts={['twitter', 'discord', 'youtube', 'tiktok', 'instagram', 'website']}
            />
          </Stack>
        </Stack>
      </Stack>
    </Hero>
  )
}
