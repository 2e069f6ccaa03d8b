import { services } from '../../../shared/services.ts'

/** A page behind the maker's short-link service, which can move without a new release. */
export function shortLink(path: `/${string}`): string {
  return services.makerShortLinks + path
}

/** A page of the maker's website. With a campaign, the site learns where in Ravelton the link stood. */
export function websiteLink(
  path: `/${string}`,
  origin?: { utm_campaign: string; utm_medium?: string },
): string {
  const query = origin ? `?${new URLSearchParams({ utm_source: 'app', ...origin })}` : ''
  return services.makerWebsite + path + query
}
