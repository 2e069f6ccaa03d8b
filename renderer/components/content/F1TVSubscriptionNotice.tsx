/*
 * Shows an error alert when the subscription token yields no subscribed product, with one button
 * to subscribe and another to set up the account. The token comes from a hook,
 * `getSubscribedProducts` turns it into a list, and an empty list brings up the alert. The
 * accounts dialog is rendered next to the alert, not inside it, and opens on the F1 TV provider.
 */
import ManageAccounts from '@mui/icons-material/ManageAccounts'
import OpenInNew from '@mui/icons-material/OpenInNew'
import PriorityHigh from '@mui/icons-material/PriorityHigh'
import Alert from '@mui/material/Alert'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { getSubscribedProducts } from '../../../shared/f1tv/entitlements.ts'
import { useSubscriptionToken } from '../../main_window/kit/accountTokens.ts'
import { ExternalLink, opensOutside } from '../../main_window/kit/ExternalLink.tsx'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { AccountProvider } from '../accounts/accountDescriptors.ts'
import { useAccountsDialog } from '../accounts/useAccountsDialog.tsx'

/** Tells a user without a subscription why nothing plays; shows nothing to everyone else. */
export function F1TVSubscriptionNotice({ disableGutters = false }) {
  // `isLoading` is needed besides the data: until the token has been read, a subscriber looks the
  // same as someone without a subscription.
  const { data: tokens, isLoading } = useSubscriptionToken()
  // The hook returns both the opener and the dialog element, and the element has to be rendered
  // somewhere for the opener to have an effect.
  const { openAccounts, accountsDialog } = useAccountsDialog()
  // Stays false during loading, so the alert doesn't flash up at start. One product of whatever
  // kind is enough to hide the alert; the difference between the tiers is explained only in the
  // text.
  const isMissing = !isLoading && getSubscribedProducts(tokens).length === 0

  // The dialog stays outside the condition on purpose of its lifetime: if the user signs in there
  // and a product turns up, the alert goes away but the dialog remains mounted.
  return (
    <>
      {isMissing && (
        <Alert
          variant="filled"
          severity="error"
          icon={<PriorityHigh />}
          sx={{ my: 2, mx: disableGutters ? 0 : 2 }}
        >
          <Stack spacing={1}>
            <Explanation />
            <Stack
              direction="row"
              sx={{ justifyContent: 'space-between', flexWrap: 'wrap', gap: 1, pt: 1 }}
            >
              <Tooltip
                describeChild
                title="Using this link to subscribe supports Ravelton at no additional cost to you"
              >
                <Button
                  href={shortLink('/f1tv/subscribe')}
                  {...opensOutside}
                  variant="outlined"
                  color="inherit"
                  endIcon={<OpenInNew />}
                >
                  Subscribe to F1 TV
                </Button>
              </Tooltip>
              <Button
                variant="outlined"
                color="inherit"
                startIcon={<ManageAccounts />}
                onClick={() => openAccounts(AccountProvider.F1TV)}
              >
                Set up F1 TV Account
              </Button>
            </Stack>
          </Stack>
        </Alert>
      )}
      {accountsDialog}
    </>
  )
}

/**
 * The link inherits its colour to stay legible on the filled alert.
 */
function Explanation() {
  return (
    <>
      <Typography sx={{ fontWeight: 700 }}>You have no active F1 TV subscription</Typography>
      <Typography>
        You currently don't have any active F1 TV subscription(s).{' '}
        <strong>Ravelton requires an active paid F1 TV subscription</strong> to work. Without it,
        you won't have access to any of the content on F1 TV.
      </Typography>
      <Typography>
        To watch live races, <strong>you need F1 TV Pro or Premium</strong>, which isn't available
        in all regions. F1 TV Access only gives you access to (delayed) replays and archive content.
        To see exactly what content is available in your region, check{' '}
        <ExternalLink href={shortLink('/f1tv/content-schedule')} color="inherit">
          F1 TV's content schedule
        </ExternalLink>
        .
      </Typography>
      <Typography>
        If you've recently purchased a subscription, it may take a few minutes to apply to your
        account. You can try signing out and back in again to refresh your session, for the changes
        to take effect.
      </Typography>
    </>
  )
}
