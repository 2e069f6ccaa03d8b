export enum F1TVAuthChannel {
  GET_TOKENS = 'f1tv:auth:get-tokens',
  RENEW_TOKENS = 'f1tv:auth:renew-tokens',
  SIGN_OUT = 'f1tv:auth:sign-out',
  SIGN_IN = 'f1tv:auth:sign-in',
  SIGN_IN_WITH_CHROME = 'f1tv:auth:sign-in-with-chrome',
  SIGN_IN_WITH_TOKEN = 'f1tv:auth:sign-in-with-token',
  SIGN_IN_WITH_CREDENTIALS = 'f1tv:auth:sign-in-with-credentials',
  IS_REMEMBER_ME_AVAILABLE = 'f1tv:auth:is-remember-me-available',
  GET_PROFILE = 'f1tv:auth:get-profile',
  REFRESH_PROFILE = 'f1tv:auth:refresh-profile',
  SIGNED_IN = 'f1tv:auth:signed-in',
}

export interface F1TVAuthRequests {
  [F1TVAuthChannel.GET_TOKENS]: () => unknown
  [F1TVAuthChannel.RENEW_TOKENS]: (force: boolean) => unknown
  [F1TVAuthChannel.SIGN_OUT]: () => unknown
  [F1TVAuthChannel.SIGN_IN]: () => unknown
  [F1TVAuthChannel.SIGN_IN_WITH_CHROME]: () => unknown
  [F1TVAuthChannel.SIGN_IN_WITH_TOKEN]: (token: string) => unknown
  [F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS]: (
    login: string,
    password: string,
    remember: boolean,
  ) => unknown
  [F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE]: () => boolean
  [F1TVAuthChannel.GET_PROFILE]: () => unknown
  [F1TVAuthChannel.REFRESH_PROFILE]: () => unknown
}
