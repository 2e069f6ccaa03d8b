type EventFields = Readonly<Record<string, unknown>>

declare global {
  interface Window {
    /** The command queue of the analytics tag, which the page document sets up. */
    gtag?: (...command: unknown[]) => void
  }
}

/** May be called at any time: nothing leaves the page until the user has consented. */
export function queueAnalyticsCommand(...command: unknown[]): void {
  window.gtag?.(...command)
}

export function trackEvent(name: string, fields: EventFields = {}): void {
  queueAnalyticsCommand('event', name, fields)
}

/** `feature` is a dotted name that begins with the screen: "homepage.homepage_hero.dismiss". */
export function trackFeature(feature: string, fields?: EventFields): void {
  trackEvent('feature_interaction', { feature, ...fields })
}
