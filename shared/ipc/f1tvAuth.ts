import type { F1TVAuthTokens, F1TVProfile } from '../f1tv/tokens.ts'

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

export type CredentialsSignInResult =
  | { readonly success: true }
  | { readonly success: false; readonly message: string; readonly code: string }

export interface F1TVAuthRequests {
  [F1TVAuthChannel.GET_TOKENS]: () => F1TVAuthTokens
  /** The subscription token now stored, or false while another renewal runs. */
  [F1TVAuthChannel.RENEW_TOKENS]: (force: boolean) => string | false
  [F1TVAuthChannel.SIGN_OUT]: () => true
  /** False when the window was closed, or has told the user why it failed. */
  [F1TVAuthChannel.SIGN_IN]: () => boolean
  /** False when the browser was closed first. */
  [F1TVAuthChannel.SIGN_IN_WITH_CHROME]: () => boolean
  [F1TVAuthChannel.SIGN_IN_WITH_TOKEN]: (token: string) => true
  [F1TVAuthChannel.SIGN_IN_WITH_CREDENTIALS]: (
    login: string,
    password: string,
    remember: boolean,
  ) => CredentialsSignInResult
  [F1TVAuthChannel.IS_REMEMBER_ME_AVAILABLE]: () => boolean
  [F1TVAuthChannel.GET_PROFILE]: () => F1TVProfile | undefined
  [F1TVAuthChannel.REFRESH_PROFILE]: () => F1TVProfile | undefined
}
