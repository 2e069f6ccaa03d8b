/*
 * Table cells that tell who a driver is and how the driver stands, as opposed to lap times. Each
 * still returns a cell when its data are missing, whether empty or with a substitute, so a row
 * keeps its shape for a driver of whom nothing is known.
 */
import SportsScore from '@mui/icons-material/SportsScore'
import type { Driver } from '../../../shared/liveTiming/state.ts'
import { teamNameToRacingTeam } from '../../../shared/teams.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { countryCodeToAlpha2 } from '../../components/countries/countryCodes.ts'
import { driverName } from '../../components/drivers/driverNames.ts'
import { TeamLogo } from '../../components/teams/TeamLogo.tsx'
import {
  DriverPositionTag,
  type DriverPositionTagProps,
} from '../../components/timing/DriverPositionTag.tsx'
import { getPlacesGained, PositionDiff } from '../../components/timing/PositionDiff.tsx'
import { Cell } from '../../components/timing-window/table/Cell.tsx'

export function TableDriverTag(props: DriverPositionTagProps) {
  return (
    <Cell style={{ paddingRight: 0 }}>
      <DriverPositionTag {...props} />
    </Cell>
  )
}

export function PositionChangeCell(props: { position?: string; gridPosition?: string }) {
  // Undefined means that the places can't be compared, as when there is no grid position, and
  // reads N/A. It is tested by itself because 0, no places gained or lost, is a real result.
  const diff = getPlacesGained(props.position, props.gridPosition)
  return (
    <Cell align="right" minWidth="30px">
      {diff === undefined ? (
        <small style={{ opacity: 0.5 }}>N/A</small>
      ) : (
        <PositionDiff diff={diff} />
      )}
    </Cell>
  )
}

export function FullNameCell({ driver }: { driver?: Driver }) {
  return <Cell>{driverName(driver)}</Cell>
}

export function TeamLogoCell({ driver }: { driver?: Driver }) {
  // Without a team name the lookup is skipped and the cell stays empty.
  const teamName = driver?.TeamName
  return (
    <Cell align="center">
      {teamName && <TeamLogo team={teamNameToRacingTeam[teamName]} height={24} />}
    </Cell>
  )
}

/**
 * There are two fallbacks: a missing code becomes XXX before the conversion, and a code with no
 * two-letter form becomes XX after it, so CountryFlag is given a string either way.
 */
export function FlagCell({ countryCode = 'XXX' }: { countryCode?: string }) {
  return (
    <Cell>
      <CountryFlag countryCode={countryCodeToAlpha2(countryCode) ?? 'XX'} width={24} />
    </Cell>
  )
}

export function ChequeredCell({ takenChequered }: { takenChequered?: boolean }) {
  // The icon appears only for true; false and undefined both leave the cell empty.
  return <Cell align="center">{takenChequered && <SportsScore titleAccess="Finished" />}</Cell>
}
