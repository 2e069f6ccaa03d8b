import { DEFAULT_HEADSHOTS, HEADSHOTS_BY_SEASON, PORTRAITS_BY_SEASON } from './driverPictures.ts'

/** The driver's picture of that season, else the newest that there is. */
export function getDriverHeadshot(tla: string, season?: number | string): string | undefined {
  return findSeason(lookUp(HEADSHOTS_BY_SEASON, tla), season) ?? lookUp(DEFAULT_HEADSHOTS, tla)
}

/** A large picture in the team's clothing. Returns `undefined` for a driver who has none, even if there is a headshot. */
export function getDriverPortrait(
  tla: string,
  season?: number | string,
  teamName = '',
): string | undefined {
  const teams = findSeason(lookUp(PORTRAITS_BY_SEASON, tla), season) ?? {}
  return lookUp(teams, teamName.toLowerCase().replaceAll(/\s/g, '')) ?? Object.values(teams)[0]
}

function findSeason<Entry>(
  seasons: Readonly<Record<string, Entry>> = {},
  season: number | string | undefined,
): Entry | undefined {
  // Keys that are whole numbers are always listed in ascending order.
  return lookUp(seasons, String(season)) ?? Object.values(seasons).at(-1)
}

function lookUp<Value>(table: Readonly<Record<string, Value>>, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined
}
