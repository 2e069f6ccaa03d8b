/*
 * Shows the services as vertical tabs beside the detail panel of the selected one, with a count of
 * connected accounts on top. Account data and actions come from useAccounts; the dialog itself
 * holds only the selection and the latest successful renewal. A renewal starts in the panel,
 * passes through renewSelected, and comes back to the panel as justRenewed until a timer clears
 * it.
 */
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Dialog from '@mui/material/Dialog'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import Stack from '@mui/material/Stack'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import Typography from '@mui/material/Typography'
import { useEffect, useId, useState } from 'react'
import { displayHeading } from '../../main_window/kit/theme.ts'
import { AccountDetailPanel } from './AccountDetailPanel.tsx'
import { AccountListEntry } from './AccountListEntry.tsx'
import { AccountProvider } from './accountDescriptors.ts'
import { useAccounts } from './useAccounts.ts'

const RENEWED_NOTICE_MS = 2600

interface AccountsDialogProps {
  open: boolean
  onClose: () => void
  /** Selected each time the dialog opens; without one, the last selection stays. */
  defaultProvider?: AccountProvider
}

export function AccountsDialog({ open, onClose, defaultProvider }: AccountsDialogProps) {
  const { accounts, byId, connectedCount, total, signOut, renewToken } = useAccounts({
    active: open,
  })
  // The default provider counts here for the first render only; the effect below applies it on
  // later openings.
  const [selected, setSelected] = useState(defaultProvider ?? AccountProvider.F1TV)
  // A record, so that a second renewal of the same account starts the notice's time again.
  const [renewal, setRenewal] = useState<{ provider: AccountProvider }>()
  const titleId = useId()

  // Also runs if the default changes while the dialog is open, and then moves the user to the new
  // one.
  useEffect(() => {
    if (open && defaultProvider) setSelected(defaultProvider)
  }, [open, defaultProvider])

  // The cleanup stops the previous timer before a new one starts. With renewals at 0 ms and 1000
  // ms, the notice goes away at 3600 ms, not at 2600 ms.
  useEffect(() => {
    if (!renewal) return
    const timer = setTimeout(() => setRenewal(undefined), RENEWED_NOTICE_MS)
    return () => clearTimeout(timer)
  }, [renewal])

  // Selected is the value from the render in which the click happened. If the user changes tabs
  // while the renewal runs, the notice still belongs to the renewed account. A falsy result means
  // that no renewal took place, so no notice is set.
  async function renewSelected(): Promise<void> {
    if (await renewToken(selected)) setRenewal({ provider: selected })
  }

  // The panel is keyed by the selection, so changing tabs mounts a new one: busy flags, typed
  // credentials and error messages don't carry over from one service to another.
  return (
    <Dialog
      open={open}
      onClose={onClose}
      maxWidth="md"
      fullWidth
      slotProps={{ paper: { sx: { my: 2, maxHeight: 'calc(100% - 32px)' } } }}
      aria-labelledby={titleId}
    >
      <Stack
        direction="row"
        sx={{ alignItems: 'center', justifyContent: 'space-between', px: 3, py: 1.5 }}
      >
        <div>
          <Typography id={titleId} component="h2" variant="h3" sx={displayHeading}>
            Accounts
          </Typography>
          <Typography color="textSecondary">Sign in and manage your services</Typography>
        </div>
        <Typography color="textSecondary">{`${connectedCount} of ${total} connected`}</Typography>
      </Stack>

      <DialogContent dividers sx={{ display: 'flex', height: 500, p: 0 }}>
        <Tabs
          orientation="vertical"
          indicatorColor="secondary"
          aria-label="Services"
          value={selected}
          onChange={(_event, provider) => setSelected(provider)}
          sx={{ flex: 'none', width: 290, borderRight: 1, borderColor: 'divider' }}
        >
          {accounts.map((account) => (
            <Tab
              key={account.descriptor.provider}
              value={account.descriptor.provider}
              label={<AccountListEntry account={account} />}
              sx={{ textTransform: 'none', '&.Mui-selected': { bgcolor: 'action.selected' } }}
            />
          ))}
        </Tabs>
        <Box
          role="tabpanel"
          aria-label={byId[selected].descriptor.name}
          sx={{ flexGrow: 1, overflowY: 'auto', px: 3, py: 2 }}
        >
          <AccountDetailPanel
            key={selected}
            state={byId[selected]}
            onSignOut={() => signOut(selected)}
            onRenew={renewSelected}
            justRenewed={renewal?.provider === selected}
          />
        </Box>
      </DialogContent>

      <DialogActions>
        <Button color="inherit" onClick={onClose}>
          Done
        </Button>
      </DialogActions>
    </Dialog>
  )
}
