/*
 * Injects the configured CSS and scripts while the user signs in: one listener serves pages of the
 * identity provider, the other serves subframes of the consent service. Both compare the origin
 * first, so other sites' pages stay as they are.
 */
import { type WebContents, webFrameMain } from 'electron'
import { services } from '../../../shared/services.ts'
import { globalConfig } from '../../config/store.ts'
import { F1_IDENTITY } from '../identity/authorization.ts'

/** Cuts the provider's pages down to their form, and declines their optional cookies. */
export function tidySignInPages(contents: WebContents): void {
  contents.on('dom-ready', () => {
    if (!hasOrigin(contents.getURL(), F1_IDENTITY.issuer)) return
    const { f1tvIdentityLoginInjectCSS, f1tvIdentityLoginInjectScript } = globalConfig
    contents.insertCSS(f1tvIdentityLoginInjectCSS).catch(logFailure)
    if (f1tvIdentityLoginInjectScript) {
      contents.executeJavaScript(f1tvIdentityLoginInjectScript).catch(logFailure)
    }
  })

  contents.on('did-frame-finish-load', (_event, isMainFrame, processId, routingId) => {
    if (isMainFrame || !globalConfig.f1tvConsentRejectScript) return
    const frame = webFrameMain.fromId(processId, routingId)
    // The frame may be gone by now, in which case the lookup gives undefined.
    if (frame && hasOrigin(frame.url, services.consentService)) {
      frame.executeJavaScript(globalConfig.f1tvConsentRejectScript).catch(logFailure)
    }
  })
}

/**
 * An unreadable address parses to null. Without the check for an unset origin, undefined would
 * equal undefined and such an address would match.
 */
function hasOrigin(address: string, origin: string | undefined): boolean {
  return origin !== undefined && URL.parse(address)?.origin === origin
}

function logFailure(error: unknown): void {
  console.warn('[f1tv-auth] could not tidy the sign-in page:', error)
}
