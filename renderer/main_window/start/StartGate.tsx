import WarningTwoTone from '@mui/icons-material/WarningTwoTone'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import { useCallback, useEffect, useState } from 'react'
import { useHotkeys } from 'react-hotkeys-hook'
import { Navigate, useNavigate } from 'react-router'
import { DownloadUpdateButton } from '../../components/updates/DownloadUpdateButton.tsx'
import { useUpdateCheck } from '../../components/updates/useUpdateCheck.ts'
import { AppLogo } from '../kit/AppLogo.tsx'
import { useSubscriptionToken } from '../kit/accountTokens.ts'
import { trackEvent } from '../kit/analytics.ts'
import { CLASSIC_PLAYER_SETTINGS_KEY } from '../kit/classicPlayerSettings.ts'
import { getRouteAfterSignIn } from '../kit/onboardingRoute.ts'
import { useConfig } from '../kit/useConfig.tsx'
import { useAutomaticInstall } from './useAutomaticInstall.ts'

const SKIP_OFFER_DELAY_MS = 10_000

/**
 * Only a window's first pass installs, and only while no other window is open. The settings route and
 * a sign-out come through the gate again, and a main window can be opened again in the middle of a
 * race: neither may close the players. The banner offers the release.
 */
const PASSED_KEY = 'startGatePassed'

/** The main window's first screen: installs a newer release, or sends the user on. */
export function StartGate() {
  const { config } = useConfig()
  const navigate = useNavigate()
  const tokens = useSubscriptionToken()
  const check = useUpdateCheck({ revalidateOnFocus: false })
  const [mayInstall, setMayInstall] = useState(() => sessionStorage.getItem(PASSED_KEY) === null)
  const { offer, isChecking } = mayInstall ? check : { offer: undefined, isChecking: false }
  const leaveToBanner = useCallback(() => setMayInstall(false), [])
  const { hasFailed } = useAutomaticInstall(isChecking ? undefined : offer, leaveToBanner)
  const nextRoute = tokens.data?.subscriptionToken ? getRouteAfterSignIn(config) : '/f1tv/sign_in'

  // The Classic engine's own settings last only until the next start.
  useEffect(() => localStorage.removeItem(CLASSIC_PLAYER_SETTINGS_KEY), [])

  function skip(): void {
    trackEvent('skip_update')
    sessionStorage.setItem(PASSED_KEY, 'true')
    void navigate(nextRoute)
  }
  useHotkeys('shift+s', skip)

  const [isSkipOffered, setIsSkipOffered] = useState(false)
  // An offer starts the wait again.
  useEffect(() => {
    const timer = setTimeout(() => setIsSkipOffered(true), SKIP_OFFER_DELAY_MS)
    return () => clearTimeout(timer)
  }, [offer?.name])

  const isOpen = !isChecking && !offer && !tokens.isValidating
  useEffect(() => {
    if (isOpen) sessionStorage.setItem(PASSED_KEY, 'true')
  }, [isOpen])
  if (isOpen) return <Navigate to={nextRoute} />

  return (
    <Stack sx={{ height: '100%', alignItems: 'center', justifyContent: 'center', gap: 3, p: 2 }}>
      <AppLogo size={72} />
      {hasFailed ? (
        <>
          <WarningTwoTone color="warning" fontSize="large" />
          <Typography role="status">
            Failed to automatically update, please download the latest version manually.
          </Typography>
          <Stack direction="row" spacing={2}>
            <Button onClick={skip}>Continue with outdated version</Button>
            <DownloadUpdateButton campaign="pre-launch-update" variant="contained" />
          </Stack>
        </>
      ) : (
        <>
          <CircularProgress color="secondary" size={28} aria-hidden />
          <Typography role="status">{describeWait(isChecking, offer !== undefined)}</Typography>
          {isSkipOffered && (
            <Button onClick={skip} sx={{ position: 'absolute', bottom: '12%' }}>
              Skip checking for updates
            </Button>
          )}
        </>
      )}
    </Stack>
  )
}

function describeWait(isChecking: boolean, isOffered: boolean): string {
  if (isChecking) return 'Checking for updates...'
  return isOffered ? 'Installing update...' : 'Loading...'
}
