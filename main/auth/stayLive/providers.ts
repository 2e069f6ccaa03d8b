import { StayLiveAuthProvider } from '../../../shared/ipc/stayLiveAuth.ts'

/** One of the two series' sites that run on the StayLive video platform. */
export interface StayLiveAuthConfig {
  readonly provider: StayLiveAuthProvider
  /** The field of the services record that holds the site's origin. */
  readonly site: 'indycarVideoSite' | 'fiawecVideoSite'
  /** The site's sign-in page, from its origin on. */
  readonly authPath: string
  readonly partition: string
  readonly secretKey: string
  /** Where earlier versions kept the tokens. */
  readonly legacyAuthFile: string
}

export const INDYCAR_STAYLIVE_CONFIG: StayLiveAuthConfig = {
  provider: StayLiveAuthProvider.INDYCAR,
  site: 'indycarVideoSite',
  authPath: '/login?back=/account',
  partition: 'persist:indycar',
  secretKey: 'indycar',
  legacyAuthFile: 'indycar-auth.json',
}

export const FIAWEC_PLUS_STAYLIVE_CONFIG: StayLiveAuthConfig = {
  provider: StayLiveAuthProvider.FIAWEC_PLUS,
  site: 'fiawecVideoSite',
  authPath: '/en/login?back=/account',
  partition: 'persist:fia-plus',
  secretKey: 'fiawec-plus',
  legacyAuthFile: 'fiawec-plus-auth.json',
}
