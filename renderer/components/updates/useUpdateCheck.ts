import useSWR from 'swr'
import type { Config } from '../../../shared/config/config.ts'
import { withDeadline } from '../../../shared/deadline.ts'
import { buildUpdateCheckHeaders } from '../../../shared/installId.ts'
import { getPlatformSegment } from '../../../shared/platformSegment.ts'
import { isRecord } from '../../../shared/records.ts'
import { useAppVersion } from '../../main_window/kit/useAppVersion.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

export interface UpdateOffer {
  /** The release's version. */
  readonly name?: string
  /** Markdown. */
  readonly notes?: string
  readonly receivedAt: number
}

interface UpdateCheckOptions {
  readonly refreshInterval?: number
  readonly revalidateOnFocus?: boolean
  /** Awaited before a new offer is handed out. */
  readonly prepare?: (offer: UpdateOffer) => Promise<void>
}

const REQUEST_TIMEOUT_MS = 20_000

/** Asks the maker's service for a newer release. A check that fails counts as no offer. */
export function useUpdateCheck({ prepare, ...schedule }: UpdateCheckOptions) {
  const { config } = useConfig()
  const { data: version, isLoading: isReadingVersion } = useAppVersion()

  const { data, isValidating } = useSWR(
    version && getCheckPath(version, config.updateChannel),
    async (path: string) => {
      const offer = await fetchOffer(path, config, version).catch((error) =>
        console.warn("[updates] couldn't check for updates:", error),
      )
      if (offer) await prepare?.(offer)
      return offer ?? null
    },
    // The banner starts from the start gate's answer, but always asks for itself too.
    { ...schedule, dedupingInterval: 0 },
  )

  return { version, offer: data ?? undefined, isChecking: isReadingVersion || isValidating }
}

function getCheckPath(version: string, channel: string): string {
  const platformKey = getPlatformSegment(window.f1rv)
  return `/api/v1/releases/update/${platformKey}/${version}?${new URLSearchParams({ channel })}`
}

function fetchOffer(
  path: string,
  { f1rvAPIEndpoint, installId, analyticsConsent }: Config,
  appVersion: string | undefined,
): Promise<UpdateOffer | undefined> {
  const headers = buildUpdateCheckHeaders({ installId, analyticsConsent, appVersion })
  return withDeadline(REQUEST_TIMEOUT_MS, async (signal) => {
    const response = await fetch(new URL(path, f1rvAPIEndpoint), { headers, signal })
    if (response.status === 204) return undefined
    if (response.status !== 200) throw new Error('Failed to fetch update')

    const body: unknown = await response.json()
    if (!isRecord(body)) return undefined
    const asText = (value: unknown) => (typeof value === 'string' ? value : undefined)
    return { name: asText(body.name), notes: asText(body.notes), receivedAt: Date.now() }
  })
}
