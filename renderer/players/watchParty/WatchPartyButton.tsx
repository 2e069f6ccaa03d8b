/*
 * Shows a button that clears both watch party keys, the public one first, and words its tooltip by
 * whether the user is hosting.
 */
import Groups from '@mui/icons-material/Groups'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useWatchPartyKeys } from '../../main_window/kit/useWatchPartyKeys.tsx'

/** Ends the watch party in every window. Renders nothing outside a party. */
export function WatchPartyButton() {
  const { keyPair, setPublicKey, setPrivateKey } = useWatchPartyKeys()
  // The public key alone marks membership, because a guest has no private key.
  if (!keyPair.watchPartyPublicKey) return null

  async function leave(): Promise<void> {
    await setPublicKey(undefined)
    await setPrivateKey(undefined)
  }

  const title = keyPair.watchPartyPrivateKey ? 'Stop hosting the watch party' : 'Leave watch party'
  return (
    <Tooltip title={title} placement="left" arrow>
      <IconButton color="success" onClick={leave}>
        <Groups />
      </IconButton>
    </Tooltip>
  )
}
