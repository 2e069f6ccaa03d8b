/*
 * Renders two rows that compare where the user is now with the country of the subscription and
 * with that of the session. Both get their data from `useCountries`, which joins the account
 * tokens with a geolocation answer, and leave the verdict to countryOutcomes.ts. A row is loading
 * until both reads are done.
 */
import { useNavigate } from 'react-router'
import { isRecord } from '../../../shared/records.ts'
import { services } from '../../../shared/services.ts'
import { AccountProvider } from '../../components/accounts/accountDescriptors.ts'
import { useAccountActions } from '../../components/accounts/useAccountActions.ts'
import { fetchUserLocation } from '../../components/f1tv/contentClient.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CheckRow } from '../framework/CheckRow.tsx'
import { CheckActionButton } from '../framework/checkButtons.tsx'
import { TroubleshootingStatus } from '../framework/outcome.ts'
import { type CheckProps, TroubleshootingCheck } from '../framework/results.ts'
import { useReads, useSource } from '../framework/useReads.ts'
import { SignUpButton, useTokenSource } from './accountChecks.tsx'
import {
  judgeCountryCompatibility,
  judgeSessionCountry,
  type Whereabouts,
} from './countryOutcomes.ts'

export function CountryCompatibilityCheck(props: CheckProps) {
  const { config } = useConfig()
  const { tokens, whereabouts, isLoading } = useCountries()
  // It only goes into the report, so the check doesn't wait for it.
  const userLocation = useSource('userLocation', () => fetchUserLocation(config.f1tvFormat)).data
  const outcome = judgeCountryCompatibility(tokens, whereabouts, userLocation)

  // Data that hasn't arrived is judged as an error, so without the `isLoading` test the sign-up
  // button would appear while the check is still running.
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.COUNTRY_COMPATIBILITY}
      title="F1 TV country compatibility"
      waitingText="Checking your current location and subscription home country..."
      hidesInterimMessage
      isLoading={isLoading}
      outcome={outcome}
    >
      {outcome.status === TroubleshootingStatus.ERROR && !isLoading && <SignUpButton />}
    </CheckRow>
  )
}

export function SessionCountryCheck({
  hideActions,
  ...props
}: CheckProps & { hideActions?: boolean }) {
  const { updateConfig } = useConfig()
  const { signOut } = useAccountActions()
  const navigate = useNavigate()
  const { tokens, whereabouts, isLoading } = useCountries()
  const outcome = judgeSessionCountry(tokens, whereabouts)

  // The steps run in order, and a failure stops the rest. The setup flag is stored before the
  // navigation, so the start page opens with `accountSetupCompleted` already false.
  async function signOutAndRestart(): Promise<void> {
    await signOut(AccountProvider.F1TV)
    await signOut(AccountProvider.INDYCAR)
    await updateConfig({ accountSetupCompleted: false })
    await navigate('/')
  }

  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SESSION_TOKEN_COUNTRY}
      title="Session token country validity"
      waitingText="Checking your current location and session token country..."
      hidesInterimMessage
      isLoading={isLoading}
      outcome={outcome}
    >
      {outcome.status === TroubleshootingStatus.ERROR && !isLoading && !hideActions && (
        <CheckActionButton label="Sign out" color="error" action={signOutAndRestart} />
      )}
    </CheckRow>
  )
}

/**
 * The errors of the reads aren't passed on. If the location request fails, `whereabouts` is
 * undefined once loading ends, and the judges report that the location couldn't be determined.
 */
function useCountries() {
  // The reads come back in the order of the sources, so the two lists must match.
  const [tokens, whereabouts] = useReads(useTokenSource(), useSource('whereami', fetchWhereabouts))
  return {
    tokens: tokens.data,
    whereabouts: whereabouts.data,
    isLoading: tokens.isLoading || whereabouts.isLoading,
  }
}

async function fetchWhereabouts(): Promise<Whereabouts> {
  const response = await fetch(`${services.sportAPI}/whereami`)
  // `fetch` resolves for an HTTP error as well. Throwing here makes it a failed read, instead of
  // an answer with no country in it.
  if (!response.ok) throw new Error(`Failed to fetch whereami: ${response.statusText}`)
  const body: unknown = await response.json()
  // The body is unchecked JSON, so a field counts only if it is a string. An answer with 'NL' and
  // null gives 'NL' and undefined.
  const read = (name: string) =>
    isRecord(body) && typeof body[name] === 'string' ? body[name] : undefined
  return {
    countryCodeAlpha2: read('countryCodeAlpha2'),
    countryCodeAlpha3: read('countryCodeAlpha3'),
  }
}
