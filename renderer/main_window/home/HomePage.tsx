/*
 * Puts together the landing page, from update and alert banners through the service cards to
 * invitations, release notes and community links. It fetches nothing itself: its parts get their
 * own data, so a slow or failed one doesn't hold up the rest. The one decision taken here is
 * whether the welcome banner is shown.
 */
import Box from '@mui/material/Box'
import Card from '@mui/material/Card'
import CardHeader from '@mui/material/CardHeader'
import Divider from '@mui/material/Divider'
import Typography from '@mui/material/Typography'
import { HomepageAlert } from '../../components/announcements/HomepageAlert.tsx'
import { RaceTraceAnnouncementHero } from '../../components/announcements/RaceTraceAnnouncementHero.tsx'
import { SeasonEndHero } from '../../components/announcements/SeasonEndHero.tsx'
import { WelcomeHero } from '../../components/announcements/WelcomeHero.tsx'
import { CommunityLinks } from '../../components/community/CommunityLinks.tsx'
import { UpdateBanner } from '../../components/updates/UpdateBanner.tsx'
import { PageLayout } from '../frame/PageLayout.tsx'
import { displayHeading } from '../kit/theme.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { useDocumentTitle } from '../kit/useDocumentTitle.ts'
import { DiscordCommunityCard, DonationCard } from './invitationCards.tsx'
import { ReleaseList } from './ReleaseList.tsx'
import { ServiceCards } from './ServiceCards.tsx'

/**
 * Only the welcome banner depends on a setting here. The other announcements are mounted
 * regardless and decide for themselves whether to show anything; the tests expect an impression
 * from the race trace one even while it is switched off, so a condition around it here would lose
 * that count. The invitations share a row from the lg breakpoint up and are stacked below it. The
 * release notes scroll in a box of their own, so that a long history doesn't push the community
 * links out of reach.
 */
export function HomePage() {
  const { config } = useConfig()
  useDocumentTitle('Home — Ravelton')

  return (
    <PageLayout title="Home" hideTitle>
      <UpdateBanner />
      <HomepageAlert />
      {!config.hideHomepageHero && <WelcomeHero />}

      <Box sx={{ p: 2 }}>
        <Typography variant="h4" sx={displayHeading}>
          What to watch?
        </Typography>
        <Divider sx={{ mt: 1, mb: 2 }} />
        <ServiceCards />
        <SeasonEndHero sx={{ my: 2 }} />
        <RaceTraceAnnouncementHero sx={{ my: 2 }} />

        <Box sx={{ display: 'grid', gridTemplateColumns: { lg: '1fr 1fr' }, gap: 2, my: 2 }}>
          <DiscordCommunityCard />
          <DonationCard />
        </Box>

        <Card sx={{ borderRadius: 3 }}>
          <CardHeader
            title="What's new"
            subheader="Learn more about the latest features and updates in Ravelton"
            slotProps={{ title: { variant: 'h4', sx: displayHeading } }}
          />
          <Divider />
          <Box sx={{ maxHeight: 600, overflowY: 'auto' }}>
            <ReleaseList />
          </Box>
        </Card>
        <CommunityLinks />
      </Box>
    </PageLayout>
  )
}
