/*
 * Settles the one colour a team is drawn in: `teamColorOfDriver` takes the name and the feed's
 * colour from a driver and hands them to `resolveTeamColor`, which has a neutral grey for when
 * every source fails.
 */
import {
  type ColorCustomization,
  ColorCustomizationType,
} from '../../../shared/config/colorCustomizations.ts'
import type { Driver } from '../../../shared/liveTiming/state.ts'
import { teamColorTable } from '../../../shared/teams.ts'

interface TeamColorSources {
  readonly teamName?: string
  /** The feed's `TeamColour`. */
  readonly liveTimingColor?: string
  readonly colorCustomizations?: readonly ColorCustomization[]
}

const NEUTRAL_COLOR = '#909090'

/** The user's colour beats the feed's, and the feed's beats the built-in one. */
export function resolveTeamColor({
  teamName,
  liveTimingColor,
  colorCustomizations = [],
}: TeamColorSources): string {
  // Gives exactly one `#` to "123456" and "#123456" alike; an empty colour stays falsy.
  const feedColor = liveTimingColor && `#${liveTimingColor.replace(/^#+/, '')}`
  // Without the `Boolean` check, a missing name would match an entry that has none.
  const isOfTeam = (entry: { teamName?: string }) =>
    Boolean(teamName) && entry.teamName?.toLowerCase() === teamName?.toLowerCase()
  const custom = colorCustomizations.find(
    (entry) => entry.type === ColorCustomizationType.TEAM && isOfTeam(entry),
  )
  // `||` lets an empty string fall through to the next source, which `??` would not.
  return custom?.colorHex || feedColor || teamColorTable.find(isOfTeam)?.colorHex || NEUTRAL_COLOR
}

export function teamColorOfDriver(
  driver: Driver | undefined,
  colorCustomizations: readonly ColorCustomization[],
): string {
  const { TeamName: teamName, TeamColour: liveTimingColor } = driver ?? {}
  return resolveTeamColor({ teamName, liveTimingColor, colorCustomizations })
}
