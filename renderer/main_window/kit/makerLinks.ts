import { services } from '../../../shared/services.ts'

/** Tells the linked page where in Ravelton the link stood. */
interface LinkOrigin {
  readonly utm_medium?: string
  readonly utm_campaign: string
}

/** A page behind the maker's short-link service, which can move without a new release. */
export function shortLink(path: `/${string}`, origin?: LinkOrigin): string {
  return services.makerShortLinks + path + toQuery(origin)
}

export function websiteLink(path: `/${string}`, origin?: LinkOrigin): string {
  return services.makerWebsite + path + toQuery(origin)
}

function toQuery(origin: LinkOrigin | undefined): string {
  return origin ? `?${new URLSearchParams({ utm_source: 'app', ...origin })}` : ''
}
