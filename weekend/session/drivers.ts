export interface Team {
  readonly name: string
  /** Six hexadecimal digits, without "#". */
  readonly colour: string
}

export interface Driver {
  /** The racing number, as the feed keys drivers. */
  readonly number: string
  readonly tla: string
  readonly firstName: string
  readonly lastName: string
  readonly countryCode: string
  readonly team: Team
  /** Speed as a share of the fastest driver's, all else being equal. */
  readonly pace: number
}

type Seat = [number: number, firstName: string, lastName: string, country: string, pace: number]

// biome-ignore format: a team to a line
const ENTRY_LIST: readonly [team: string, colour: string, ...seats: Seat[]][] = [
  ['McLaren', 'FF8000', [8, 'Elio', 'Varnholt', 'GBR', 1], [21, 'Jonas', 'Quillfeldt', 'AUS', 0.9985]],
  ['Red Bull Racing', '3671C6', [1, 'Teun', 'Maarsdal', 'NED', 0.9995], [26, 'Haruki', 'Izumori', 'JPN', 0.993]],
  ['Ferrari', 'E8002D', [15, 'Matteo', 'Castellari', 'ITA', 0.9975], [42, 'Remy', 'Delacourt', 'MON', 0.996]],
  ['Mercedes', '27F4D2', [9, 'Anton', 'Brekkheim', 'GER', 0.997], [64, 'Callum', 'Ashgrove', 'GBR', 0.9945]],
  ['Williams', '1868DB', [25, 'Niran', 'Suwanrak', 'THA', 0.9905], [52, 'Iker', 'Zabalegui', 'ESP', 0.9895]],
  ['Aston Martin', '229971', [13, 'Bruno', 'Echevarne', 'ESP', 0.9885], [19, 'Owen', 'Tremblaine', 'CAN', 0.983]],
  ['Racing Bulls', '6692FF', [32, 'Yanis', 'Kerbrat', 'FRA', 0.9875], [36, 'Finn', 'Rotherley', 'NZL', 0.9855]],
  ['Haas F1 Team', 'B6BABD', [39, 'Wyatt', 'Holloran', 'USA', 0.9845], [72, 'Mikkel', 'Lindegaard', 'DEN', 0.9815]],
  ['Alpine', 'FF87BC', [28, 'Lucien', 'Fauvarel', 'FRA', 0.98], [46, 'Tomas', 'Ybarrondo', 'ARG', 0.9755]],
  ['Audi', 'F50537', [57, 'Caio', 'Peixoval', 'BRA', 0.978], [93, 'Veikko', 'Ojaranta', 'FIN', 0.972]],
]

/** Team by team, in the order of the championship. */
export const DRIVERS: readonly Driver[] = ENTRY_LIST.flatMap(([name, colour, ...seats]) => {
  const team = { name, colour }
  return seats.map(([number, firstName, lastName, countryCode, pace]) => ({
    number: String(number),
    tla: lastName.slice(0, 3).toUpperCase(),
    firstName,
    lastName,
    countryCode,
    team,
    pace,
  }))
})

export const TEAMS: readonly Team[] = [...new Set(DRIVERS.map((driver) => driver.team))]
