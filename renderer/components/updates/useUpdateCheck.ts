import useSWR, { useSWRConfig } from 'swr'
import type { Config } from '../../../shared/config/config.ts'
import { buildUpdateCheckHeaders } from '../../../shared/installId.ts'
import {
  getUpdatePath,
  type OfferedRelease,
  readOfferedRelease,
} from '../../../shared/maker/releases.ts'
import { getPlatformSegment } from '../../../shared/platformSegment.ts'
import { request } from '../../../shared/request.ts'
import { useAppVersion } from '../../main_window/kit/useAppVersion.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

export interface UpdateOffer extends OfferedRelease {
  readonly receivedAt: number
}

interface UpdateCheckOptions {
  readonly refreshInterval?: number
  readonly revalidateOnFocus?: boolean
  /** Awaited before a new offer is handed out. */
  readonly prepare?: (offer: UpdateOffer) => Promise<void>
}

/** Asks the maker's service for a newer release. A check that fails counts as no offer. */
export function useUpdateCheck({ prepare, ...schedule }: UpdateCheckOptions) {
  const { config } = useConfig()
  const { cache } = useSWRConfig()
  const { data: version, isLoading: isReadingVersion } = useAppVersion()
  const path = version
    ? getUpdatePath(getPlatformSegment(window.f1rv), version, config.updateChannel)
    : ''

  const { data, isValidating } = useSWR<UpdateOffer | null>(
    // The cache sends no second request for a key while one runs or has only just ended. With the start
    // gate's key, the banner's own request could be left out, and the download that follows it.
    path && (prepare ? `prepared ${path}` : path),
    async () => {
      const offer = await fetchOffer(path, config, version).catch((error) =>
        console.warn("[updates] couldn't check for updates:", error),
      )
      if (offer) await prepare?.(offer)
      return offer ?? null
    },
    // The banner starts from the start gate's answer, but always asks for itself too.
    { ...schedule, dedupingInterval: 0, fallbackData: cache.get(path)?.data },
  )

  return { version, offer: data ?? undefined, isChecking: isReadingVersion || isValidating }
}

async function fetchOffer(
  path: string,
  { f1rvAPIEndpoint, installId, analyticsConsent }: Config,
  appVersion: string | undefined,
): Promise<UpdateOffer | undefined> {
  const headers = buildUpdateCheckHeaders({ installId, analyticsConsent, appVersion })
  // Chromium's cache would hold the banner's request back until the start gate's has ended.
  const options = { headers, cache: 'no-store' } as const
  return request(new URL(path, f1rvAPIEndpoint), options, async (response) => {
    if (response.status === 204) return undefined
    if (response.status !== 200) throw new Error('Failed to fetch update')
    const release = readOfferedRelease(await response.json())
    return release && { ...release, receivedAt: Date.now() }
  })
}
