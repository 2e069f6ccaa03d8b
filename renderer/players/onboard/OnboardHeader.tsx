import { type ComponentProps, lazy, Suspense } from 'react'
import { ErrorBoundary } from '../../main_window/kit/ErrorBoundary.tsx'
import { DriverHeader } from '../DriverHeader.tsx'

const OnboardTelemetryHeader = lazy(async () => ({
  default: (await import('./OnboardTelemetryHeader.tsx')).OnboardTelemetryHeader,
}))

/** The telemetry header, for which the plain one stands in while its code loads or if it fails. */
export function OnboardHeader(props: ComponentProps<typeof OnboardTelemetryHeader>) {
  const plainHeader = <DriverHeader stream={props.stream} season={props.season} />
  return (
    <ErrorBoundary fallback={plainHeader}>
      <Suspense fallback={plainHeader}>
        <OnboardTelemetryHeader {...props} />
      </Suspense>
    </ErrorBoundary>
  )
}
