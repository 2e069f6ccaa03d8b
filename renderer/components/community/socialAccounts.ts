/*
 * Keeps one table of social accounts, each with its link, icon and texts, for the components that
 * show them. The table's keys form the type of valid ids, so a misspelt id fails to compile.
 * Components pass a list of ids to `getSocialAccounts` and render the records that come back.
 */
import GitHub from '@mui/icons-material/GitHub'
import Instagram from '@mui/icons-material/Instagram'
import Language from '@mui/icons-material/Language'
import Twitter from '@mui/icons-material/Twitter'
import YouTube from '@mui/icons-material/YouTube'
import type SvgIcon from '@mui/material/SvgIcon'
import { shortLink, websiteLink } from '../../main_window/kit/makerLinks.ts'
import { DiscordIcon, TikTokIcon } from './socialIcons.tsx'

export interface SocialAccount {
  /**
   * The visible label where a button has text.
   */
  readonly name: string
  readonly href: string
  /**
   * The component, not a rendered element, so that each caller sets its own size and colour.
   */
  readonly Icon: typeof SvgIcon
  /** Without one the icon takes the colour of the text around it. */
  readonly color?: string
  /**
   * The tooltip of icon-only links; `github` has none.
   */
  readonly invitation?: string
}

/** Where the maker and the community can be found. */
export const SOCIAL_ACCOUNTS = {
  discord: {
    name: 'Discord',
    href: shortLink('/discord'),
    Icon: DiscordIcon,
    color: '#5865f2',
    invitation:
      'Join our Discord server to get help and updates, or just have a fun time with other F1 fans',
  },
  github: { name: 'Feature request tracker on GitHub', href: shortLink('/github'), Icon: GitHub },
  instagram: {
    name: 'Instagram',
    href: shortLink('/instagram'),
    Icon: Instagram,
    color: 'text.secondary',
    invitation: 'Follow Ravelton on Instagram',
  },
  tiktok: {
    name: 'TikTok',
    href: shortLink('/tiktok'),
    Icon: TikTokIcon,
    color: 'text.primary',
    invitation: 'Follow Ravelton on TikTok',
  },
  twitter: {
    name: 'Twitter',
    href: shortLink('/twitter'),
    Icon: Twitter,
    color: '#1d9bf0',
    invitation: 'Follow Ravelton on Twitter',
  },
  website: {
    name: 'Website',
    href: websiteLink('/', { utm_medium: 'button', utm_campaign: 'sidebar' }),
    Icon: Language,
    color: 'primary.main',
    invitation: "Visit the website for documentation and learn what's new",
  },
  youtube: {
    name: 'YouTube',
    href: shortLink('/youtube'),
    Icon: YouTube,
    color: '#f00',
    invitation: 'Subcribe to our YouTube channel for tutorials and other videos',
  },
} satisfies Record<string, SocialAccount>

/**
 * Exact keys are available because the table uses `satisfies`; a `Record<string, …>` annotation
 * would widen them to `string`.
 */
export type SocialAccountId = keyof typeof SOCIAL_ACCOUNTS

/**
 * Keeps order and duplicates, and an empty list gives an empty one. Callers use `href` as the
 * React key, so an id should not be repeated.
 */
export function getSocialAccounts(ids: readonly SocialAccountId[]): SocialAccount[] {
  return ids.map((id) => SOCIAL_ACCOUNTS[id])
}
