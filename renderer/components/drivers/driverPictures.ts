import neutralDriver from './neutralDriver.svg?no-inline'

// The one place that knows the drivers' pictures. Ravelton ships no photographs, so every entry is
// the same drawing; import a photograph here and put it in its entry to replace that.

type Table<Value> = Readonly<Record<string, Value>>

/** Driver code, then season. */
export const HEADSHOTS_BY_SEASON: Table<Table<string>> = {
  ...drawnFor('ALB BOT GAS HAM HUL LEC NOR OCO PER RUS SAI STR VER ALO', 2026),
  ...drawnFor('ANT BEA BOR COL HAD LAW LIN PIA', 2026),
  ...drawnFor('DOO TSU', 2025),
  ...drawnFor('MAG RIC SAR ZHO', 2024),
  ...drawnFor('DEV', 2023),
  ...drawnFor('LAT MSC VET', 2022),
  ...drawnFor('GIO KUB MAZ RAI', 2021),
  ...drawnFor('AIT FIT GRO KVY', 2020),
  ...drawnFor('ERI HAR SIR VAN', 2018),
  ...drawnFor('MAS', 2017),
}

/** For drivers without a picture of any season, such as those of the simulated weekend. */
export const DEFAULT_HEADSHOTS: Table<string> = Object.fromEntries(
  'ASH BRE CAS DEL ECH FAU HOL IZU KER MAA OJA PEI QUI ROT SUW TRE VAR YBA ZAB'
    .split(' ')
    .map((tla) => [tla, neutralDriver]),
)

/** Driver code, then season, then team key. A season's first team stands in for any other. */
export const PORTRAITS_BY_SEASON: Table<Table<Table<string>>> = {
  ...drawnInTeam('GAS COL', 2026, 'alpine'),
  ...drawnInTeam('ALO STR', 2026, 'astonmartin'),
  ...drawnInTeam('BOR HUL', 2026, 'audi'),
  ...drawnInTeam('BOT PER', 2026, 'cadillac'),
  ...drawnInTeam('HAM LEC', 2026, 'ferrari'),
  ...drawnInTeam('BEA OCO', 2026, 'haasf1team'),
  ...drawnInTeam('NOR PIA', 2026, 'mclaren'),
  ...drawnInTeam('ANT RUS', 2026, 'mercedes'),
  ...drawnInTeam('LAW LIN', 2026, 'racingbulls'),
  ...drawnInTeam('HAD VER', 2026, 'redbullracing'),
  ...drawnInTeam('ALB SAI', 2026, 'williams'),
  // The simulated weekend's drivers.
  ...drawnInTeam('FAU YBA', 2026, 'alpine'),
  ...drawnInTeam('ECH TRE', 2026, 'astonmartin'),
  ...drawnInTeam('OJA PEI', 2026, 'audi'),
  ...drawnInTeam('CAS DEL', 2026, 'ferrari'),
  ...drawnInTeam('HOL', 2026, 'haasf1team'),
  ...drawnInTeam('QUI VAR', 2026, 'mclaren'),
  ...drawnInTeam('ASH BRE', 2026, 'mercedes'),
  ...drawnInTeam('KER ROT', 2026, 'racingbulls'),
  ...drawnInTeam('IZU MAA', 2026, 'redbullracing'),
  ...drawnInTeam('SUW ZAB', 2026, 'williams'),
}

function drawnFor(codes: string, season: number) {
  return Object.fromEntries(codes.split(' ').map((tla) => [tla, { [season]: neutralDriver }]))
}

function drawnInTeam(codes: string, season: number, teamKey: string) {
  const seasons = { [season]: { [teamKey]: neutralDriver } }
  return Object.fromEntries(codes.split(' ').map((tla) => [tla, seasons]))
}
