/*
 * Builds the headers of an update check and decides whether the install id may be among them.
 */
import { AnalyticsConsent } from './config/enumerations.ts'

export const INSTALL_ID_HEADER = 'x-rv-install-id'
export const APP_VERSION_HEADER = 'x-rv-version'

/**
 * Checks the 8-4-4-4-12 grouping of hex digits in either case, not the UUID's version.
 */
const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i

export function isValidInstallId(value: unknown): value is string {
  return typeof value === 'string' && UUID.test(value)
}

/** The install id travels only with the user's consent. */
export function buildUpdateCheckHeaders(installation: {
  readonly installId?: string
  readonly analyticsConsent?: AnalyticsConsent
  readonly appVersion?: string
}): Record<string, string> {
  const { installId, analyticsConsent, appVersion } = installation
  const mayIdentify = analyticsConsent === AnalyticsConsent.GRANTED && isValidInstallId(installId)
  // Spreading `undefined`, `false` or an empty string adds no key, so a missing value leaves its
  // header out.
  return {
    ...(appVersion && { [APP_VERSION_HEADER]: appVersion }),
    ...(mayIdentify && { [INSTALL_ID_HEADER]: installId }),
  }
}
