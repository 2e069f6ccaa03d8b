/*
 * Tells the user in one line whether sign-ins are stored encrypted, and by what. The main
 * component asks for the status through SWR, and `describe` turns it into the rest of the
 * sentence.
 */
import Box from '@mui/material/Box'
import useSWR from 'swr'
import type { SecretStorageStatus } from '../../../shared/ipc/utils.ts'

const SECRET_STORE_BACKEND_NAMES: Readonly<Record<string, string>> = {
  gnome_libsecret: 'the GNOME keyring (libsecret)',
  kwallet6: 'KWallet 6',
  kwallet5: 'KWallet 5',
  kwallet: 'KWallet 4',
  basic_text: 'no secret store',
  unknown: 'no secret store',
}

const UNENCRYPTED = 'your sign-ins are stored unencrypted on this computer'

export function SecretStorageStatusLine() {
  const { data: status } = useSWR('secretStorage', () => window.f1rv.utils.getSecretStorage())
  // Nothing is drawn until an answer has arrived.
  if (!status) return null
  return (
    <Box sx={{ mt: 1, color: status.available ? 'text.primary' : 'warning.main' }}>
      Right now: {describe(status)}.
    </Box>
  )
}

/**
 * A missing `backend` counts as 'unknown', and one without an entry in the table appears under its
 * raw name. For example, 'kwallet6' that isn't available gives "KWallet 6 was selected but isn't
 * running, so ...".
 */
function describe({ available, backend = 'unknown' }: SecretStorageStatus): string {
  const name = SECRET_STORE_BACKEND_NAMES[backend] ?? backend
  if (available) return `encrypted with ${name}`
  if (backend === 'basic_text' || backend === 'unknown')
    return `no secret store was found, so ${UNENCRYPTED}`
  return `${name} was selected but isn't running, so ${UNENCRYPTED}`
}
