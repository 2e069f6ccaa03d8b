/*
 * Draws the home screen's invitations to join the community and to donate. The two exported cards
 * supply only an address, a colour, an icon and a text. `InvitationCard` turns these into a card
 * that is one large link, opened outside the app.
 */
import Favorite from '@mui/icons-material/Favorite'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Box from '@mui/material/Box'
import Card from '@mui/material/Card'
import CardActionArea from '@mui/material/CardActionArea'
import type SvgIcon from '@mui/material/SvgIcon'
import { useTheme } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import { SOCIAL_ACCOUNTS } from '../../components/community/socialAccounts.ts'
import { opensOutside } from '../kit/ExternalLink.tsx'
import { shortLink } from '../kit/makerLinks.ts'

export function DiscordCommunityCard() {
  const { href, color, Icon } = SOCIAL_ACCOUNTS.discord
  return (
    <InvitationCard href={href} color={color} Icon={Icon} title="Join our Discord community!">
      Chat with other Ravelton users and Motorsport enthusiasts, get help, share Setups, and learn
      more about updates to Ravelton.
    </InvitationCard>
  )
}

export function DonationCard() {
  // Read from the theme, so this card can differ between themes, whereas the Discord card takes
  // its colour from the accounts table.
  const color = useTheme().palette.success.dark
  return (
    <InvitationCard
      href={shortLink('/donate')}
      color={color}
      Icon={Favorite}
      title="Support Ravelton"
    >
      If you like Ravelton and want to support its ongoing development, consider donating. Donations
      fund the cost of running and improving the app.
    </InvitationCard>
  )
}

interface InvitationCardProps {
  href: string
  /**
   * Has to be a format that MUI can parse, such as hex or `rgb()`, because the text colour is
   * computed from it. A name like `red` makes `getContrastText` throw.
   */
  color: string
  /**
   * The component itself and not an element, so that the card can set its size.
   */
  Icon: typeof SvgIcon
  title: string
  children: ReactNode
}

function InvitationCard({ href, color, Icon, title, children }: InvitationCardProps) {
  // Light or dark text is picked by its contrast with the card's own background, not with the
  // page's.
  const { palette } = useTheme()
  return (
    <Card sx={{ borderRadius: 3, background: color, color: palette.getContrastText(color) }}>
      <CardActionArea
        href={href}
        {...opensOutside}
        sx={{ display: 'flex', gap: 2, height: '100%', p: 2 }}
      >
        <Icon sx={{ fontSize: 40 }} />
        <Box sx={{ flexGrow: 1 }}>
          <Typography variant="h5">{title}</Typography>
          <Typography>{children}</Typography>
        </Box>
        <OpenInNew fontSize="small" />
      </CardActionArea>
    </Card>
  )
}
