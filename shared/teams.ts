export enum RacingTeam {
  RED_BULL = 'red-bull',
  FERRARI = 'ferrari',
  MERCEDES = 'mercedes',
  WILLIAMS = 'williams',
  MCLAREN = 'mclaren',
  HAAS = 'haas',
  RENAULT = 'renault',
  ALPINE = 'alpine',
  CADILLAC = 'cadillac',
  ALFA_ROMEO = 'alfa-romeo',
  KICK_SAUBER = 'kick-sauber',
  AUDI = 'audi',
  FORCE_INDIA = 'force-india',
  RACING_POINT = 'racing-point',
  ASTON_MARTIN = 'aston-martin',
  TORO_ROSSO = 'toro-rosso',
  ALPHA_TAURI = 'alpha-tauri',
  RB = 'rb',
  UNKNOWN = 'unknown',
}

/** Teams of now and of the past, under every spelling that the feeds and the streams use. */
const TEAMS: readonly (readonly [teamName: string, team: RacingTeam, colorHex: string])[] = [
  ['Mercedes', RacingTeam.MERCEDES, '#27f4d2'],
  ['Red Bull Racing', RacingTeam.RED_BULL, '#3671c6'],
  ['Ferrari', RacingTeam.FERRARI, '#e8002d'],
  ['Haas F1 Team', RacingTeam.HAAS, '#b6babd'],
  ['Haas', RacingTeam.HAAS, '#b6babd'],
  ['Williams', RacingTeam.WILLIAMS, '#1868db'],
  ['McLaren', RacingTeam.MCLAREN, '#ff8000'],
  ['Cadillac', RacingTeam.CADILLAC, '#909090'],
  ['Toro Rosso', RacingTeam.TORO_ROSSO, '#469bff'],
  ['AlphaTauri', RacingTeam.ALPHA_TAURI, '#4e7c9b'],
  ['RB', RacingTeam.RB, '#6692ff'],
  ['Racing Bulls', RacingTeam.RB, '#6692ff'],
  ['Sauber', RacingTeam.ALFA_ROMEO, '#9b0000'],
  ['Alfa Romeo Racing', RacingTeam.ALFA_ROMEO, '#900000'],
  ['Alfa Romeo', RacingTeam.ALFA_ROMEO, '#b12039'],
  ['Kick Sauber', RacingTeam.KICK_SAUBER, '#52e252'],
  ['Audi', RacingTeam.AUDI, '#f50537'],
  ['Renault', RacingTeam.RENAULT, '#fff500'],
  ['Alpine', RacingTeam.ALPINE, '#ff87bc'],
  ['Force India', RacingTeam.FORCE_INDIA, '#f596c8'],
  ['Racing Point', RacingTeam.RACING_POINT, '#f596c8'],
  ['Aston Martin', RacingTeam.ASTON_MARTIN, '#229971'],
  ['Aston Martin Aramco', RacingTeam.ASTON_MARTIN, '#229971'],
]

/** Names are looked up exactly as they are written. */
export const teamNameToRacingTeam: Readonly<Record<string, RacingTeam>> = Object.assign(
  Object.create(null),
  Object.fromEntries(TEAMS.map(([teamName, team]) => [teamName, team])),
)

/** The colours of teams to which neither the user nor the feed gives one. */
export const teamColorTable: readonly { readonly teamName: string; readonly colorHex: string }[] =
  TEAMS.map(([teamName, , colorHex]) => ({ teamName, colorHex }))

/** Whose pictures in shared/teamLogos/ stand for `team`. */
export function getLogoOwner(team: RacingTeam | undefined): RacingTeam {
  const hasOwnLogo = TEAMS.some(([, known]) => known === team)
  return team && hasOwnLogo ? team : RacingTeam.RED_BULL
}
