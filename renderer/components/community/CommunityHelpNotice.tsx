/*
 * Renders an info alert that leads to Discord twice, by a link within the text and by a button
 * below it. Both take their address from the `discord` entry of the shared account table.
 */
import Alert from '@mui/material/Alert'
import AlertTitle from '@mui/material/AlertTitle'
import Button from '@mui/material/Button'
import Typography from '@mui/material/Typography'
import { ExternalLink, opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { SOCIAL_ACCOUNTS } from './socialAccounts.ts'

/** Where to turn when the checks on a page haven't helped. */
export function CommunityHelpNotice() {
  // Reading the entry from the table means that a new address or icon there needs no change here.
  const { href, Icon } = SOCIAL_ACCOUNTS.discord
  return (
    <Alert variant="outlined" severity="info">
      <AlertTitle>Still having issues? Join our community!</AlertTitle>
      <Typography sx={{ mb: 1.5 }}>
        Ravelton has a very lively community on Discord. If you still have issues after following
        the troubleshooting steps above, please{' '}
        <ExternalLink href={href}>join our Discord server</ExternalLink> and ask for help in our
        #help channel. <strong>Please include a screenshot of this page.</strong>
      </Typography>
      <Button href={href} {...opensOutside} variant="outlined" color="info" startIcon={<Icon />}>
        Get help on Discord
      </Button>
    </Alert>
  )
}
