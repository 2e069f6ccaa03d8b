import { useEffect, useState } from 'react'
import { downloadUpdate } from '../../components/updates/downloadUpdate.ts'
import type { UpdateOffer } from '../../components/updates/useUpdateCheck.ts'
import { trackEvent } from '../kit/analytics.ts'

/**
 * Downloads the offered release and restarts into it, as long as the caller is still shown. Calls
 * `onPostponed` instead when the restart would close other windows.
 */
export function useAutomaticInstall(
  offer: UpdateOffer | undefined,
  onPostponed: () => void,
): { hasFailed: boolean } {
  const [failedOffer, setFailedOffer] = useState<UpdateOffer>()

  useEffect(() => {
    if (!offer?.name) return
    let isAwaited = true

    async function install(name: string, offeredAt: number): Promise<void> {
      const { isAlone } = window.f1rv.window
      if (!(await isAlone())) return onPostponed()
      if (!(await downloadUpdate(name))) throw new Error('No update was downloaded')
      trackEvent('update_downloaded', { duration: Date.now() - offeredAt })
      // A user who has skipped may be watching a race by now. The banner offers the restart.
      if (!isAwaited) return
      // A link can have opened a player during the download.
      if (await isAlone()) await window.f1rv.autoUpdater.quitAndInstall()
      else onPostponed()
    }

    install(offer.name, offer.receivedAt).catch((error) => {
      console.warn("[updates] couldn't install the update:", error)
      setFailedOffer(offer)
    })
    return () => {
      isAwaited = false
    }
  }, [offer, onPostponed])

  return { hasFailed: offer !== undefined && (!offer.name || offer === failedOffer) }
}
