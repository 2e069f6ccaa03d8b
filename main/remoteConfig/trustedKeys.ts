import { type SigningKey, services } from '../../shared/services.ts'

/** An answer needs a signature of each, so that breaking one algorithm isn't enough. */
export const OTA_ALGORITHMS = ['ml-dsa-65', 'ed25519'] as const

export type OtaAlgorithm = (typeof OTA_ALGORITHMS)[number]
export type TrustedOtaKey = SigningKey
export type TrustedOtaKeys = Readonly<Record<OtaAlgorithm, readonly TrustedOtaKey[]>>

/** Empty until the maker has a signing service: until then a packaged build accepts no answer. */
const PRODUCTION_OTA_KEYS: TrustedOtaKeys = { 'ml-dsa-65': [], ed25519: [] }

export function getTrustedOtaKeys(isPackaged: boolean): TrustedOtaKeys {
  const DEV_OTA_KEYS = services.devOtaKeys
  if (isPackaged || !DEV_OTA_KEYS) return PRODUCTION_OTA_KEYS
  return {
    'ml-dsa-65': [...PRODUCTION_OTA_KEYS['ml-dsa-65'], ...DEV_OTA_KEYS['ml-dsa-65']],
    ed25519: [...PRODUCTION_OTA_KEYS.ed25519, ...DEV_OTA_KEYS.ed25519],
  }
}

export function isUnsignedOtaConfigAllowed(isPackaged: boolean, env: NodeJS.ProcessEnv): boolean {
  return !isPackaged && env.RV_OTA_ALLOW_UNSIGNED === '1'
}
