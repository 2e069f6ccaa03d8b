import { useMemo } from 'react'
import type { F1TVAuthTokens } from '../../../shared/f1tv/tokens.ts'
import { isRecord } from '../../../shared/records.ts'
import { useSubscriptionToken } from '../kit/accountTokens.ts'
import { codeGroup } from '../kit/codeGroup.tsx'

const SignInAgainDialog = codeGroup(() => import('./SignInAgainDialog.tsx'))('SignInAgainDialog')

/** About the length of a race: better to sign in now than on the last lap. */
const EXPIRY_MARGIN_SECONDS = 10_800

/** Asks for a new sign-in while the token has expired or soon will. It can't be dismissed. */
export function TokenExpiredDialog() {
  const { data: tokens, isValidating } = useSubscriptionToken()
  // Judged when the tokens are read, so the dialog never springs up on a timer.
  const isOpen = useMemo(() => isExpiring(tokens), [tokens, isValidating])
  return isOpen ? <SignInAgainDialog /> : null
}

function isExpiring(tokens: F1TVAuthTokens | undefined): boolean {
  const claims = tokens?.subscriptionTokenPayload
  return (
    isRecord(claims) &&
    Math.ceil(Date.now() / 1000) > Number(claims.exp ?? 0) - EXPIRY_MARGIN_SECONDS
  )
}
