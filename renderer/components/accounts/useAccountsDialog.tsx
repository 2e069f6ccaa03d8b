import { useState } from 'react'
import { codeGroup } from '../../main_window/kit/codeGroup.tsx'
import type { AccountProvider } from './accountDescriptors.ts'

const AccountsDialog = codeGroup(() => import('./AccountsDialog.tsx'))('AccountsDialog')

/** The accounts dialog for the caller to render; its code loads when it is first opened. */
export function useAccountsDialog() {
  const [request, setRequest] = useState<{ open: boolean; defaultProvider?: AccountProvider }>()
  return {
    openAccounts: (defaultProvider?: AccountProvider) =>
      setRequest({ open: true, defaultProvider }),
    accountsDialog: request && (
      <AccountsDialog {...request} onClose={() => setRequest({ open: false })} />
    ),
  }
}
