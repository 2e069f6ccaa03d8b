/*
 * Maps a participant's driver records to the application's drivers and picks out the current one.
 * The current driver is looked up by external id, with the first listed driver as the fallback,
 * and the names given on the participant itself win over those split from the display name.
 */
import type { FIAWECDriver, FIAWECParticipant } from '../../shared/fiawec/state.ts'
import { type GriiipDriver, type GriiipParticipant, recordsOf } from './providerRecords.ts'

/** A car's drivers, and the one at the wheel. */
export function describeCrew(
  participant: GriiipParticipant,
): Pick<FIAWECParticipant, 'driver' | 'drivers'> {
  const drivers = recordsOf<GriiipDriver>(participant.drivers)
  const current = findDriver(participant, participant.currentDriverId) ?? drivers[0]
  const driver = current && mapDriver(current)
  return {
    driver: driver
      ? {
          ...driver,
          firstName: participant.firstname || driver.firstName,
          lastName: participant.lastname || driver.lastName,
        }
      : null,
    drivers: drivers.map(mapDriver),
  }
}

export function findDriver(
  participant: GriiipParticipant | undefined,
  externalId: GriiipDriver['externalDriverID'],
): GriiipDriver | undefined {
  // Otherwise a missing id would match the first driver whose own external id is missing too.
  if (externalId === undefined || externalId === null) return undefined
  const drivers = recordsOf<GriiipDriver>(participant?.drivers)
  return drivers.find(({ externalDriverID }) => externalDriverID === externalId)
}

function mapDriver(driver: GriiipDriver): FIAWECDriver {
  // The first word is the first name and the rest the last name, so "One Two Three" gives "One"
  // and "Two Three". An empty name gives two empty strings.
  const [firstName = '', ...rest] = String(driver.displayName ?? '')
    .trim()
    .split(/\s+/)
  return {
    id: String(driver.driverId ?? driver.externalDriverID ?? ''),
    shortName: driver.threeLettersName ?? null,
    firstName,
    lastName: rest.join(' '),
    countryShort: String(driver.countryCodeTwo ?? ''),
  }
}
