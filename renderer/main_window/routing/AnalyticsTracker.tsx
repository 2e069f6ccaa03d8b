import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { version } from '../../../package.json'
import { AnalyticsConsent } from '../../../shared/config/enumerations.ts'
import { services } from '../../../shared/services.ts'
import { queueAnalyticsCommand, trackEvent } from '../kit/analytics.ts'
import { useConfig } from '../kit/useConfig.tsx'

const TAG_ELEMENT_ID = 'gtag-js'

/** Queues a page view for every route, and loads the tag that sends them once the user consents. */
export function AnalyticsTracker() {
  const { pathname, search } = useLocation()
  const { analyticsConsent, analyticsUserId } = useConfig().config

  useEffect(() => {
    const view = { ...describePage(pathname, search), page_title: document.title }
    queueAnalyticsCommand('set', view)
    trackEvent('page_view', view)
    console.log('page_view', view.page_path)
  }, [pathname, search])

  useEffect(() => {
    if (analyticsConsent === AnalyticsConsent.GRANTED && !document.getElementById(TAG_ELEMENT_ID)) {
      loadTag(describePage(pathname, search), analyticsUserId)
    }
  }, [analyticsConsent, analyticsUserId, pathname, search])

  return null
}

/**
 * The tag knows nothing of hash routes, so the route is also given as the address's own path. The Play page's route
 * holds the address of a stream, which can contain its token, so only the page is named.
 */
function describePage(route: string, query: string) {
  const [pathname, search] = /^\/play\//i.test(route) ? ['/play', ''] : [route, query]
  const path = pathname + search
  const address = Object.assign(new URL(window.location.href), { pathname, search, hash: path })
  return { page_location: address.href, page_path: path }
}

function loadTag(page: ReturnType<typeof describePage>, userId: string | undefined): void {
  const { analyticsMeasurementId, analyticsTagLoader } = services
  if (!analyticsMeasurementId) return

  const { platform, arch } = window.f1rv
  const installation = { platform, arch, app_version: version }
  queueAnalyticsCommand('consent', 'default', {
    ad_storage: 'denied',
    analytics_storage: 'granted',
  })
  queueAnalyticsCommand('set', {
    ...page,
    allow_ad_personalization_signals: false,
    allow_google_signals: false,
    restricted_data_processing: true,
    user_id: userId,
    ...installation,
  })
  queueAnalyticsCommand('set', 'user_properties', installation)
  queueAnalyticsCommand('config', analyticsMeasurementId, {
    send_page_view: false,
    anonymize_ip: true,
  })

  const src = `${analyticsTagLoader}?${new URLSearchParams({ id: analyticsMeasurementId })}`
  document.head.append(
    Object.assign(document.createElement('script'), { id: TAG_ELEMENT_ID, async: true, src }),
  )
}
