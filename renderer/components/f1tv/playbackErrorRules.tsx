/*
 * Turns the messages of refused play requests into sentences a user can understand.
 * `findPlaybackErrorRule` tries the patterns in order and returns the first that matches, together
 * with its match. The rule's two wordings then take what they need from the named groups of that
 * match: one is a component with a link, the other a plain string. `formatPlaybackError` uses the
 * plain one and falls back to the service's own words when no rule matches.
 */
import Typography from '@mui/material/Typography'
import type { ComponentType, PropsWithChildren } from 'react'
import type { ContentPlayResponse } from '../../../shared/f1tv/playbackModel.ts'
import { services } from '../../../shared/services.ts'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'

/** Puts one of the streaming service's refusals of a play request into plain words. */
export interface PlaybackErrorRule {
  readonly regex: RegExp
  readonly RichMessage: ComponentType<{ match: RegExpMatchArray }>
  /**
   * Stands alone as a message, so it starts with a capital, while the rich wording continues a
   * sentence begun by `RegionExplanation`.
   */
  readonly PlainMessage: (match: RegExpMatchArray) => string
}

/**
 * The order counts, since the first match wins.
 */
export const playbackErrorRules: readonly PlaybackErrorRule[] = [
  {
    regex:
      /^(?<packageName>.*) technical package is available in your region after (?<availabilityTime>.*?)(?: since (?<since>.*))?$/i,
    RichMessage: ({ match }) => (
      <RegionExplanation>
        {describePackage(match)} cannot be viewed right away. {describeWait(match)}
      </RegionExplanation>
    ),
    PlainMessage: (match) =>
      `${capitalize(describePackage(match))} cannot be viewed right away from your current region. ${describeWait(match)}`,
  },
  {
    regex: /^(?<packageName>.*) technical packages? not available/i,
    RichMessage: ({ match }) => (
      <RegionExplanation>{describeMissingPackage(match)} cannot be viewed.</RegionExplanation>
    ),
    // "F1_LIVE technical packages not available" gives the package name "F1_LIVE", which becomes
    // "live streams" and then "Live streams cannot be viewed from your current region."
    PlainMessage: (match) =>
      `${capitalize(describeMissingPackage(match))} cannot be viewed from your current region.`,
  },
  {
    regex: /^ContentId - (?<contentId>\d+) not available in region - (?<regionId>\d+)$/i,
    RichMessage: () => <RegionExplanation>this content isn't available.</RegionExplanation>,
    PlainMessage: () => "This content isn't available in your current region.",
  },
]

/** The first rule that knows the `message` of a play answer. */
export function findPlaybackErrorRule(message: string | undefined) {
  for (const rule of playbackErrorRules) {
    // The patterns must not get the `g` flag: `match` would then return bare strings without the
    // groups that the wordings read.
    const match = message?.match(rule.regex)
    if (match) return { rule, match }
  }
  return undefined
}

/** Explains in plain text why a play request was refused. */
export function formatPlaybackError(response: ContentPlayResponse | undefined): string {
  if (!response) return 'Unknown error'
  const found = findPlaybackErrorRule(response.message)
  return (
    found?.rule.PlainMessage(found.match) ?? `${response.errorDescription}: ${response.message}`
  )
}

function RegionExplanation({ children }: PropsWithChildren) {
  return (
    <Typography>
      This error usually means that in your region, {children} You can{' '}
      <ExternalLink href={`${services.sportWebsite}/en/toolbar/content_schedule.html`}>
        read more about F1 TV's content schedule and availability here
      </ExternalLink>
      .
    </Typography>
  )
}

function describePackage({ groups }: RegExpMatchArray): string {
  const name = groups?.packageName
  // The patterns ignore case but this comparison doesn't, so "f1_fer" would be shown as "content
  // from the f1_fer package".
  return name === 'F1_FER' ? "current season's replays" : `content from the ${name} package`
}

function describeMissingPackage(match: RegExpMatchArray): string {
  // "F1_LIVE" has its own words only here. In the rule with a waiting time it is named like other
  // packages.
  return match.groups?.packageName === 'F1_LIVE' ? 'live streams' : describePackage(match)
}

function describeWait({ groups }: RegExpMatchArray): string {
  // The time stands in the middle of a sentence, so "Midnight" becomes "midnight".
  return `You may have to wait until after ${groups?.availabilityTime?.toLowerCase()}.`
}

function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}
