/*
 * Turns the simulated session's drivers into the entries of a three-class race with crews of
 * three. Ids, classes and co-drivers are computed from a car's index in DRIVERS and its team's
 * index in TEAMS, so nothing is stored and repeated calls agree. The caller supplies the number of
 * stops, which decides who is driving.
 */
import { DRIVERS, type Driver, TEAMS } from '../session/drivers.ts'
import { itemAt } from '../session/lists.ts'

export const CLASSES = [
  { classId: 'HYPERCAR', className: 'Hypercar', classColor: '#e21e19' },
  { classId: 'LMP2', className: 'LMP2', classColor: '#1f66c1' },
  { classId: 'LMGT3', className: 'LMGT3', classColor: '#0b9c4a' },
]

const FIRST_NAMES = 'Aldo Bastien Ciro Dario Emil Freya Gus Hana Ines Joris Kaito'.split(' ')
const LAST_NAMES = [
  ...'Albrand Bellweather Corvane Dunmarrow Estrel Falkenrode Grisanti Hollowell'.split(' '),
  ...'Iverstad Jourdane Kessolt Larrabee Montclar Norrgard Orsolini Pellwick Quarrie'.split(' '),
]
const COUNTRIES = 'FR GB IT DE JP US DK BR NZ CH BE ES PT'.split(' ')

/** The provider's id of a car, which isn't its number. */
export function pidOf(car: Driver): number {
  return 7000 + DRIVERS.indexOf(car)
}

/** The fastest teams race in the top class. */
export function classOf(car: Driver): string {
  // With ten teams, say, indexes 0 to 3 give class 0, 4 to 6 class 1 and 7 to 9 class 2.
  return itemAt(CLASSES, Math.floor((TEAMS.indexOf(car.team) * CLASSES.length) / TEAMS.length))
    .classId
}

/** The crew takes turns: the car's own driver starts, and every stop brings the next. */
export function driverIdAfter(car: Driver, stops: number): string {
  return `${car.number}-${stops % 3}`
}

export function describeParticipant(car: Driver, stops: number) {
  const coDriver = (seat: number) => {
    // Car 0 takes indexes 1 and 2, car 1 takes 3 and 4. As the lists hold 11 and 17 names, a full
    // name comes back only after 187 indexes.
    const pick = (list: string[]) => itemAt(list, (2 * DRIVERS.indexOf(car) + seat) % list.length)
    return { firstName: pick(FIRST_NAMES), lastName: pick(LAST_NAMES) }
  }
  return {
    pid: pidOf(car),
    carNumber: car.number,
    classId: classOf(car),
    teamName: `${car.lastName} Endurance`,
    manufacturer: car.team.name.replace(/ (Racing|F1 Team)$/, ''),
    currentDriverId: driverIdAfter(car, stops),
    drivers: [car, coDriver(1), coDriver(2)].map(({ firstName, lastName }, seat) => ({
      driverId: 10 * pidOf(car) + seat,
      externalDriverID: driverIdAfter(car, seat),
      displayName: `${firstName} ${lastName}`,
      threeLettersName: lastName.slice(0, 3).toUpperCase(),
      countryCodeTwo: itemAt(COUNTRIES, (pidOf(car) + 5 * seat) % COUNTRIES.length),
    })),
  }
}
