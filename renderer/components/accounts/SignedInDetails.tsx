/*
 * Shows what is known about a signed-in account as titled rows: email, subscription and access
 * token. A row appears only if its value is there. The renewal props pass untouched through
 * SignedInDetails to the token row, which runs the renewal and shows the parent's confirmation.
 */
import CheckCircle from '@mui/icons-material/CheckCircle'
import Refresh from '@mui/icons-material/Refresh'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { PropsWithChildren, ReactNode } from 'react'
import { Label, LabelColor } from '../../main_window/kit/Label.tsx'
import { useLocale } from '../../main_window/kit/LocaleProvider.tsx'
import { TimestampDisplay } from '../../main_window/kit/TimestampDisplay.tsx'
import { useBusy } from '../../main_window/kit/useBusy.ts'
import type { AccountInfo } from './accountState.ts'
import { logFailure } from './logFailure.ts'
import { type AccountSubscription, getSubscriptionLine } from './subscriptions.ts'

interface RenewalProps {
  onRenew: () => Promise<void>
  justRenewed: boolean
}

/**
 * The renew button is part of the token row, so an account without a known expiry time offers no
 * renewal.
 */
export function SignedInDetails({ info, ...renewal }: { info: AccountInfo } & RenewalProps) {
  return (
    <div>
      {info.email && (
        <Detail title="Email">
          <Typography sx={{ overflowWrap: 'anywhere' }}>{info.email}</Typography>
        </Detail>
      )}
      {info.subscription && <SubscriptionDetail subscription={info.subscription} />}
      {info.tokenExpiresAt && <TokenDetail expiresAt={info.tokenExpiresAt} {...renewal} />}
    </div>
  )
}

function SubscriptionDetail({ subscription }: { subscription: AccountSubscription }) {
  // Can come back empty; the plan name then stands alone.
  const line = getSubscriptionLine(subscription, useLocale())
  return (
    <Detail title="Subscription">
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        <Typography>{subscription.planName}</Typography>
        {subscription.active && (
          <Label color={LabelColor.SUCCESS} size="small">
            Active
          </Label>
        )}
      </Stack>
      {line && (
        <Typography variant="body2" color="textSecondary">
          {line}
        </Typography>
      )}
    </Detail>
  )
}

function TokenDetail({ expiresAt, onRenew, justRenewed }: { expiresAt: number } & RenewalProps) {
  const [isRenewing, run] = useBusy()
  // The time is in milliseconds, as Date takes it: 1000 becomes 1970-01-01T00:00:01.000Z. A number
  // outside the range of Date would make toISOString throw.
  const timestamp = new Date(expiresAt).toISOString()
  const renewButton = (
    <Button
      variant="outlined"
      color="inherit"
      size="small"
      startIcon={<Refresh />}
      loading={isRenewing}
      loadingPosition="start"
      onClick={() => run(onRenew, logFailure('Failed to renew token'))}
    >
      Renew token
    </Button>
  )

  // The comparison is made at render time, and a token that expires exactly now counts as expired.
  // The status line is always mounted, with a minimum height: screen readers announce text that is
  // added to an existing status element, and the row doesn't jump when the notice comes and goes.
  return (
    <Detail title="Access token" action={renewButton}>
      <Typography>
        {expiresAt <= Date.now() ? 'Expired' : 'Expires'}{' '}
        <TimestampDisplay timestamp={timestamp} relativeByDays disableTooltip />
      </Typography>
      <TimestampDisplay
        timestamp={timestamp}
        disableTooltip
        variant="body2"
        color="textSecondary"
      />
      <Typography
        role="status"
        variant="body2"
        color="success"
        sx={{ display: 'flex', gap: 0.5, mt: 0.5, minHeight: 18 }}
      >
        {justRenewed && (
          <>
            <CheckCircle sx={{ fontSize: 16 }} />
            Token renewed just now
          </>
        )}
      </Typography>
    </Detail>
  )
}

/**
 * The title has a fixed width of 100 pixels, so the values of all rows start at the same edge. The
 * value's box has minWidth 0, which lets it shrink below its content's width so that a long email
 * wraps instead of pushing the action away.
 */
function Detail({
  title,
  action,
  children,
}: PropsWithChildren<{ title: string; action?: ReactNode }>) {
  return (
    <Stack
      direction="row"
      sx={{
        flexWrap: 'wrap',
        alignItems: 'flex-start',
        columnGap: 2,
        rowGap: 1,
        py: 2,
        borderTop: 1,
        borderColor: 'divider',
      }}
    >
      <Typography component="h4" color="textSecondary" sx={{ flex: 'none', width: 100 }}>
        {title}
      </Typography>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>{children}</Box>
      {action}
    </Stack>
  )
}
