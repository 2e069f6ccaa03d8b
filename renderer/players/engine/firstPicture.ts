import { getRefusedResponse } from './engineErrors.ts'
import { onEngineEvent } from './engineEvents.ts'
import type { OpenPlayerInstance } from './playerInstance.ts'

const PATIENCE_MS = 20_000
const MISSING_STATUSES = [404, 410]

/**
 * Keeps a source from elsewhere from loading for minutes while the engine retries. An address that
 * doesn't exist fails at once. `onOverdueChange` gets true after 20 s without a picture, and false
 * when the picture comes.
 */
export function watchFirstPicture(
  { player, video }: OpenPlayerInstance,
  signal: AbortSignal,
  onOverdueChange: (isOverdue: boolean) => void,
): void {
  const timer = setTimeout(onOverdueChange, PATIENCE_MS, true)
  function onPicture(): void {
    clearTimeout(timer)
    onOverdueChange(false)
  }
  video.addEventListener('loadeddata', onPicture, { signal, once: true })
  signal.addEventListener('abort', () => clearTimeout(timer))

  const network = player.getNetworkingEngine()
  if (!network) return
  onEngineEvent(network, 'retry', (event) => {
    const isMissing = MISSING_STATUSES.includes(getRefusedResponse(event.error)?.status ?? 0)
    // Once the manifest is there, a live stream may still get what it lacks.
    if (isMissing && !player.getManifest()) event.preventDefault()
  })
}
