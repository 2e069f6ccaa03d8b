/*
 * Renders a centred heading over a wrapping row of text buttons, one for each social account. The
 * ids chosen here are turned into records by `getSocialAccounts`, which keeps their order.
 */
import Button from '@mui/material/Button'
import Container from '@mui/material/Container'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { getSocialAccounts } from './socialAccounts.ts'

/**
 * The order here is the order on screen. `as const` keeps the ids as literals, which
 * `getSocialAccounts` requires; plain strings would not compile.
 */
const SOCIAL_MEDIA = ['discord', 'tiktok', 'instagram', 'twitter'] as const

export function CommunityLinks({ title = 'Join the Ravelton community', hideGithub = false }) {
  // GitHub goes last when it is shown. The spread builds a new array, so the constant stays as it
  // is.
  const accounts = getSocialAccounts(hideGithub ? SOCIAL_MEDIA : [...SOCIAL_MEDIA, 'github'])
  return (
    <Container maxWidth="md" sx={{ my: 4 }}>
      <Typography variant="h4" align="center" sx={{ ...displayHeading, mb: 2 }}>
        {title}
      </Typography>
      <Stack
        direction={{ xs: 'column', sm: 'row' }}
        sx={{ flexWrap: 'wrap', justifyContent: 'center', columnGap: 2 }}
      >
        {accounts.map(({ name, href, Icon, color }) => (
          <Button
            key={href}
            href={href}
            {...opensOutside}
            color="inherit"
            startIcon={<Icon sx={{ color }} />}
            sx={{ textTransform: 'none' }}
          >
            {name}
          </Button>
        ))}
      </Stack>
    </Container>
  )
}
