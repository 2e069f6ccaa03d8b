/** The two series on the same video platform; each value is the prefix of its channels. */
export enum StayLiveAuthProvider {
  FIAWEC_PLUS = 'fiawecplus:auth',
  INDYCAR = 'indycar:auth',
}

export enum StayLiveAuthAction {
  GET_TOKENS = 'get-tokens',
  GET_USER = 'get-user',
  RENEW_TOKENS = 'renew-tokens',
  SIGN_IN = 'sign-in',
  SIGN_OUT = 'sign-out',
}

interface StayLiveAuthActions {
  [StayLiveAuthAction.GET_TOKENS]: () => unknown
  [StayLiveAuthAction.GET_USER]: (refresh: boolean) => unknown
  [StayLiveAuthAction.RENEW_TOKENS]: (force: boolean) => unknown
  [StayLiveAuthAction.SIGN_IN]: () => unknown
  [StayLiveAuthAction.SIGN_OUT]: () => unknown
}

export type StayLiveAuthRequests = {
  [Action in keyof StayLiveAuthActions as `${StayLiveAuthProvider}:${Action}`]: StayLiveAuthActions[Action]
}
