/*
 * Keeps one fixed record for each service, with its name, its kind and the help texts for that
 * kind. Records of services with an account spread a shared base and add their own fields, while
 * the free one is written out in full. The remaining function combines a record with the user's
 * config to tell whether the service is switched on.
 */
import type { Config } from '../../../shared/config/config.ts'

/** The values are the ids of the services' logos. */
export enum AccountProvider {
  F1TV = 'f1tv',
  INDYCAR = 'indycar',
  NASCAR = 'nascar',
  FIAWEC_PLUS = 'fiawec',
}

export enum AccountKind {
  ACCOUNT = 'account',
  /** Usable without an account. */
  FREE = 'free',
}

export interface AccountDescriptor {
  readonly provider: AccountProvider
  readonly name: string
  readonly kind: AccountKind
  readonly beta: boolean
  /** Without one, the service is always on. */
  readonly enabledConfigKey?:
    | 'experimentalIndycarEnabled'
    | 'experimentalNascarEnabled'
    | 'experimentalWECEnabled'
  readonly signInHelp?: string
  readonly freeStateTitle?: string
  readonly freeStateHelp?: string
}

export const INDYCAR_SERVICE_NAME = 'IndyCar Live'

/**
 * The full Record type makes a provider without a descriptor a compile error.
 */
export const ACCOUNT_DESCRIPTORS: Readonly<Record<AccountProvider, AccountDescriptor>> = {
  [AccountProvider.F1TV]: { ...withAccount('F1 TV'), provider: AccountProvider.F1TV, beta: false },
  [AccountProvider.INDYCAR]: {
    ...withAccount(INDYCAR_SERVICE_NAME),
    provider: AccountProvider.INDYCAR,
    beta: true,
    enabledConfigKey: 'experimentalIndycarEnabled',
  },
  [AccountProvider.NASCAR]: {
    provider: AccountProvider.NASCAR,
    name: 'NASCAR',
    kind: AccountKind.FREE,
    beta: true,
    enabledConfigKey: 'experimentalNascarEnabled',
    freeStateTitle: 'Live timing only',
    freeStateHelp:
      "NASCAR is live timing only for now. There's no video stream or account to sign into, so there's nothing to manage here.",
  },
  [AccountProvider.FIAWEC_PLUS]: {
    ...withAccount('FIAWEC+'),
    provider: AccountProvider.FIAWEC_PLUS,
    beta: true,
    enabledConfigKey: 'experimentalWECEnabled',
  },
}

export function isAccountEnabled({ enabledConfigKey }: AccountDescriptor, config: Config): boolean {
  return enabledConfigKey === undefined || config[enabledConfigKey]
}

/**
 * A function declaration is hoisted, so the constant above can call it while the module loads; an
 * arrow function in a `const` down here would throw.
 */
function withAccount(name: string) {
  return {
    name,
    kind: AccountKind.ACCOUNT,
    signInHelp: `Sign in with your ${name} account to watch live sessions and the full archive.`,
  }
}
