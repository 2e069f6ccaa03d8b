/*
 * Draws the detail side of the accounts view for one account: a header with logo, name, status and
 * a sign-out button, and below it a body picked by status. Header and body each derive the status
 * from the same state through getAccountStatus, so they agree without handing it on. The panel
 * keeps no account data; its one piece of state is whether a sign-out is running. Whatever changes
 * the account comes in as a callback, and the result comes back as a new state prop.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { PropsWithChildren } from 'react'
import { Label, LabelColor } from '../../main_window/kit/Label.tsx'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import { AccountLogo } from './AccountLogo.tsx'
import { AccountSignInChoices } from './AccountSignInChoices.tsx'
import { AccountProvider } from './accountDescriptors.ts'
import { type AccountState, AccountStatus, getAccountStatus, STATUS_TEXTS } from './accountState.ts'
import { logFailure } from './logFailure.ts'
import { SignedInDetails } from './SignedInDetails.tsx'

interface AccountDetailPanelProps {
  state: AccountState
  /**
   * Runs through useBusy, whose flag puts the button into its loading look.
   */
  onSignOut: () => Promise<void>
  onRenew: () => Promise<void>
  /**
   * Goes no further than the sign-in choices. AccountsDialog leaves it out, since there the new
   * account state is enough to change the body.
   */
  onSignedIn?: () => void
  /**
   * Owned by the parent, which also ends it after a while; it matters only in the signed-in body.
   */
  justRenewed: boolean
}

export function AccountDetailPanel(props: AccountDetailPanelProps) {
  const { provider, name } = props.state.descriptor
  const status = getAccountStatus(props.state)
  const isSignedIn = status === AccountStatus.SIGNED_IN
  // A failed sign-out goes to logFailure, and the panel keeps showing whatever the state says.
  const [isSigningOut, run] = useBusy()

  return (
    <Stack sx={{ gap: 2, minHeight: '100%' }}>
      <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 2 }}>
        <AccountLogo provider={provider} width={88} />
        <Box sx={{ flexGrow: 1 }}>
          <Typography component="h3" variant="h4" sx={displayHeading}>
            {name}
          </Typography>
          <Label color={isSignedIn ? LabelColor.SUCCESS : LabelColor.DEFAULT} size="small">
            {STATUS_TEXTS[status]}
          </Label>
        </Box>
        {isSignedIn && (
          <Button
            variant="outlined"
            color="error"
            size="small"
            loading={isSigningOut}
            onClick={() => run(props.onSignOut, logFailure('Failed to sign out'))}
          >
            Sign out
          </Button>
        )}
      </Stack>
      <PanelBody {...props} />
    </Stack>
  )
}

function PanelBody({ state, onRenew, onSignedIn, justRenewed }: AccountDetailPanelProps) {
  const { provider, name, signInHelp, freeStateTitle, freeStateHelp } = state.descriptor
  // There is no default case: a status added to AccountStatus needs its own case here, or the
  // function returns undefined and the space under the header stays empty.
  switch (getAccountStatus(state)) {
    case AccountStatus.SIGNED_IN:
      return <SignedInDetails info={state.info} onRenew={onRenew} justRenewed={justRenewed} />
    case AccountStatus.FREE:
      return <Notice title={freeStateTitle} text={freeStateHelp} />
    case AccountStatus.LOADING:
      return (
        <Notice text="Checking your account…">
          <CircularProgress color="secondary" size={28} aria-label="Loading" />
        </Notice>
      )
    case AccountStatus.COMING_SOON:
      return (
        <Notice
          title="Coming soon"
          text={`${name} support is experimental. Turn it on under Settings, under Experimental features, to sign in.`}
        />
      )
    // The choices are the same element in both layouts. F1 TV has a whole form plus alternatives,
    // so it takes the full width under a line of help; the single button of the other services is
    // centred in a Notice.
    case AccountStatus.NOT_CONNECTED: {
      const choices = <AccountSignInChoices provider={provider} onSignedIn={onSignedIn} />
      return provider === AccountProvider.F1TV ? (
        <>
          <Typography color="textSecondary">{signInHelp}</Typography>
          {choices}
        </>
      ) : (
        <Notice title="Not signed in" text={signInHelp}>
          {choices}
        </Notice>
      )
    }
  }
}

/**
 * Grows into the height that the header leaves, which works because the panel's Stack is at least
 * as high as its container. Without a title, as while loading, the heading is left out.
 */
function Notice({ title, text, children }: PropsWithChildren<{ title?: string; text?: string }>) {
  return (
    <Stack
      sx={{
        flexGrow: 1,
        alignItems: 'center',
        justifyContent: 'center',
        gap: 1,
        textAlign: 'center',
      }}
    >
      {title && (
        <Typography component="h4" variant="h5">
          {title}
        </Typography>
      )}
      <Typography color="textSecondary" sx={{ maxWidth: 360, mb: 1 }}>
        {text}
      </Typography>
      {children}
    </Stack>
  )
}
