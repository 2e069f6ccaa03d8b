import { ServiceLogo } from '../series/ServiceLogo.tsx'
import type { AccountProvider } from './accountDescriptors.ts'

/** Always stands beside the service's name, so screen readers skip it. */
export function AccountLogo({
  provider,
  width = 72,
}: {
  provider: AccountProvider
  width?: number
}) {
  return (
    <ServiceLogo
      service={provider}
      width={width}
      aria-hidden
      style={{ flex: 'none', borderRadius: 6 }}
    />
  )
}
