/*
 * Renders a small icon link for each given account, in the given order.
 */
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { getSocialAccounts, type SocialAccountId } from './socialAccounts.ts'

export function SocialIconLinks({ accounts }: { accounts: readonly SocialAccountId[] }) {
  // The tooltip's title also serves as the accessible name, since the button itself has no text.
  return getSocialAccounts(accounts).map(({ href, Icon, color, invitation }) => (
    <Tooltip key={href} title={invitation}>
      <IconButton href={href} {...opensOutside} sx={{ color }}>
        <Icon fontSize="small" />
      </IconButton>
    </Tooltip>
  ))
}
