/*
 * Draws one account as a row of the service list: logo, name with an optional beta label, status
 * text, and a dot at the end. All that varies by status comes from one getAccountStatus call: the
 * text, the dot's colours and the dimming of a service that is still to come.
 */
import Box from '@mui/material/Box'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { Label } from '../../main_window/kit/Label.tsx'
import { AccountLogo } from './AccountLogo.tsx'
import { type AccountState, AccountStatus, getAccountStatus, STATUS_TEXTS } from './accountState.ts'

/** Every other status has a hollow ring. */
const DOT_COLORS: Partial<Record<AccountStatus, string>> = {
  [AccountStatus.SIGNED_IN]: 'success.main',
  [AccountStatus.FREE]: 'grey.500',
}

export function AccountListEntry({ account }: { account: AccountState }) {
  const { provider, name, beta } = account.descriptor
  const status = getAccountStatus(account)
  // Undefined for a status that isn't in the map. The dot then has no fill and its border falls
  // back to the disabled text colour, while SIGNED_IN, for example, uses success.main for both.
  const dotColor = DOT_COLORS[status]

  return (
    <Stack
      direction="row"
      sx={{
        alignItems: 'center',
        gap: 1.5,
        width: '100%',
        opacity: status === AccountStatus.COMING_SOON ? 0.55 : 1,
      }}
    >
      <AccountLogo provider={provider} width={56} />
      <Box sx={{ flexGrow: 1, textAlign: 'left' }}>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
          <Typography color="textPrimary" noWrap sx={{ fontWeight: 600 }}>
            {name}
          </Typography>
          {beta && <Label size="small">Beta</Label>}
        </Stack>
        <Typography variant="body2" color="textSecondary">
          {STATUS_TEXTS[status]}
        </Typography>
      </Box>
      <Box
        sx={{
          flex: 'none',
          width: 10,
          height: 10,
          borderRadius: '50%',
          border: 2,
          borderColor: dotColor ?? 'text.disabled',
          bgcolor: dotColor,
        }}
      />
    </Stack>
  )
}
