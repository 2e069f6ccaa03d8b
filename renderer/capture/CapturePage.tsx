/*
 * Chooses a share card by the page's hash and renders it inside the app's providers. An error
 * thrown while rendering, including the one for an unknown card, goes through the boundary to
 * `reportCaptureFailure`.
 */
import CssBaseline from '@mui/material/CssBaseline'
import type { ComponentType } from 'react'
import type { ShareCardType } from '../../shared/ipc/screenshot.ts'
import { WinnerCard } from '../components/driver-of-the-day/WinnerCard.tsx'
import { TranscriptionItem } from '../components/drivers/TranscriptionItem.tsx'
import { RaceControlMessageItem } from '../components/timing-window/race-control/RaceControlMessageItem.tsx'
import { AppProviders } from '../main_window/kit/AppProviders.tsx'
import { codeGroup } from '../main_window/kit/codeGroup.tsx'
import { ErrorBoundary } from '../main_window/kit/ErrorBoundary.tsx'
import { reportCaptureFailure } from './captureHooks.ts'
import { itemCard } from './itemCard.tsx'

// The comparison's code is several times that of all other cards, which shouldn't wait for it.
const comparison = codeGroup(() => import('./TelemetryComparisonCard.tsx'))

/**
 * The record's type demands an entry for each share card type, so a new type without a card fails
 * to compile.
 */
const CARDS: Readonly<Record<ShareCardType, ComponentType>> = {
  'driver-of-the-day': itemCard('driver-of-the-day', WinnerCard),
  'race-control-message': itemCard('race-control-message', RaceControlMessageItem),
  'radio-transcription': itemCard('radio-transcription', TranscriptionItem),
  'telemetry-comparison': comparison('TelemetryComparisonCard'),
}

/** The page of the hidden window in which the main process photographs one share card. */
export function CapturePage() {
  // The boundary is outermost, so that it also catches errors thrown by the providers.
  return (
    <ErrorBoundary onError={reportCaptureFailure}>
      <AppProviders>
        <CssBaseline enableColorScheme />
        <CardOfRoute />
      </AppProviders>
    </ErrorBoundary>
  )
}

function CardOfRoute() {
  const type = window.location.hash.replace('#/', '')
  // `#/race-control-message` gives `race-control-message`. An own-property check also refuses
  // inherited names such as `toString`, which a plain lookup would find.
  if (!Object.hasOwn(CARDS, type)) throw new Error(`There is no share card "${type}"`)
  const Card = CARDS[type as ShareCardType]
  return <Card />
}
