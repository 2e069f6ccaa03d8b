import { StayLiveAuthAction, stayLiveAuthChannel } from '../../../shared/ipc/stayLiveAuth.ts'
import { joinRemovers, type Remover } from '../../../shared/remover.ts'
import { announceInMainProcess } from '../../ipc/events.ts'
import { handleRequest, requireCallerWindow } from '../../ipc/requests.ts'
import {
  FIAWEC_PLUS_STAYLIVE_CONFIG,
  INDYCAR_STAYLIVE_CONFIG,
  type StayLiveAuthConfig,
} from './providers.ts'
import { StayLiveAccount } from './StayLiveAccount.ts'
import { signInThroughWindow } from './windowSignIn.ts'

export const registerIndycarAuthIPCHandlers = createStayLiveAuth(INDYCAR_STAYLIVE_CONFIG)
export const registerFIAWECPlusAuthIPCHandlers = createStayLiveAuth(FIAWEC_PLUS_STAYLIVE_CONFIG)

function createStayLiveAuth(config: StayLiveAuthConfig): () => Remover {
  const { GET_TOKENS, GET_USER, RENEW_TOKENS, SIGN_OUT, SIGN_IN, SIGNED_IN } = StayLiveAuthAction
  const channel = <Action extends StayLiveAuthAction>(action: Action) =>
    stayLiveAuthChannel(config.provider, action)

  return () => {
    const account = new StayLiveAccount(config)
    return joinRemovers(
      handleRequest(channel(GET_TOKENS), () => account.getTokens()),
      handleRequest(channel(GET_USER), (_caller, refresh) => account.getUser(refresh)),
      handleRequest(channel(RENEW_TOKENS), () => account.renewTokens()),
      handleRequest(channel(SIGN_OUT), () => account.signOut()),
      handleRequest(channel(SIGN_IN), async (caller) => {
        const parent = requireCallerWindow(caller, 'Failed to get main window from event sender')
        const isSignedIn = await signInThroughWindow(parent, config, (grant) =>
          account.signIn(grant),
        )
        if (isSignedIn) announceInMainProcess(channel(SIGNED_IN))
        return isSignedIn
      }),
    )
  }
}
