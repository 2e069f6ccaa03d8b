/*
 * Renders the rows about the user's F1 TV account. A row reads its source, gives the data to a
 * judge function from accountOutcomes.ts and passes the outcome to CheckRow, so the components
 * hold no rules about subscriptions. Three of the rows read the tokens through `useTokenSource`,
 * which the country checks use as well.
 */
import { services } from '../../../shared/services.ts'
import { TokenKey } from '../../main_window/kit/accountTokens.ts'
import { shortLink } from '../../main_window/kit/makerLinks.ts'
import { CheckRow } from '../framework/CheckRow.tsx'
import { CheckActionButton, CheckLinkButton } from '../framework/checkButtons.tsx'
import { TroubleshootingStatus } from '../framework/outcome.ts'
import { type CheckProps, TroubleshootingCheck } from '../framework/results.ts'
import { useReads, useSource } from '../framework/useReads.ts'
import {
  judgeAccountStatus,
  judgeArchiveAccess,
  judgeSyndicationProvider,
  judgeTokenLifetime,
} from './accountOutcomes.ts'

const CHECKING_ACCOUNT = 'Checking your account status and subscription...'

export function AccountStatusCheck(props: CheckProps) {
  const [tokens] = useReads(useTokenSource())
  // This also runs while the read is pending. Missing tokens are judged as an error, so the row
  // needs `isLoading` beside the outcome to tell "not yet" from "not signed in".
  const outcome = judgeAccountStatus(tokens.data)
  // An error offers both buttons, a warning such as an Access-only subscription offers just the
  // account page, and a success offers none.
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.ACCOUNT_STATUS}
      title="Your F1 TV account status"
      waitingText={CHECKING_ACCOUNT}
      isLoading={tokens.isLoading}
      outcome={outcome}
    >
      {outcome.status !== TroubleshootingStatus.SUCCESS && (
        <>
          {outcome.status === TroubleshootingStatus.ERROR && <SignUpButton />}
          <CheckLinkButton
            label="Manage account"
            href={`${services.accountSite}/#/en/my-subscription`}
          />
        </>
      )}
    </CheckRow>
  )
}

export function SyndicationProviderCheck(props: CheckProps) {
  const [tokens] = useReads(useTokenSource())
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SYNDICATION_PROVIDER}
      title="Subscription provider"
      waitingText="Checking how your subscription was obtained..."
      isLoading={tokens.isLoading}
      outcome={judgeSyndicationProvider(tokens.data)}
    />
  )
}

/**
 * `hideActions` is taken out of the props so that it isn't passed on to CheckRow.
 */
export function TokenLifetimeCheck({
  hideActions,
  ...props
}: CheckProps & { hideActions?: boolean }) {
  // The source is kept in a variable because `renew` needs its `mutate`, which the read doesn't
  // provide here.
  const source = useTokenSource()
  const [tokens] = useReads(source)

  // The renewal has to finish before the tokens are read again, or the row could show the old
  // expiry. If it fails, the second step is skipped and the error reaches the button that ran the
  // action.
  async function renew(): Promise<void> {
    await window.f1rv.f1tvAuth.renewTokens(true)
    await source.mutate()
  }

  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.SUBSCRIPTION_TOKEN_LIFETIME}
      title="Authentication token lifetime"
      waitingText={CHECKING_ACCOUNT}
      isLoading={tokens.isLoading}
      outcome={judgeTokenLifetime(tokens.data, Date.now())}
    >
      {!hideActions && (
        <CheckActionButton
          label="Force renew tokens"
          tooltip="Ravelton will automatically renew your tokens in the background while you're using the app, so you shouldn't have to use this"
          action={renew}
        />
      )}
    </CheckRow>
  )
}

export function ArchiveAccessCheck(props: CheckProps) {
  // Checking again on each return to the window would repeat a request to F1's timing server, so
  // that is switched off. The judge gets the whole read, because it treats a failed check
  // differently from a pending one.
  const [access] = useReads(
    useSource('livetiming-archive-access', window.f1rv.livetiming.checkArchiveAccess, {
      revalidateOnFocus: false,
    }),
  )
  return (
    <CheckRow
      {...props}
      checkKey={TroubleshootingCheck.LIVE_TIMING_ARCHIVE_ACCESS}
      title="Live timing sign-in"
      isLoading={access.isLoading}
      outcome={judgeArchiveAccess(access)}
    />
  )
}

export function useTokenSource() {
  return useSource(TokenKey.F1TV, window.f1rv.f1tvAuth.getTokens)
}

export function SignUpButton() {
  return (
    <CheckLinkButton
      label="Sign up"
      tooltip="Using this link to subscribe supports Ravelton at no additional cost to you"
      href={shortLink('/f1tv/subscribe')}
    />
  )
}
