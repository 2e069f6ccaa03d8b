/*
 * Draws a meeting's flag, its heading and a line below, either from a page's meeting item or from
 * the season list while that page loads. Both sources are reduced to the same props for one
 * layout, so the swap replaces texts without moving them.
 */
import Box from '@mui/material/Box'
import Skeleton from '@mui/material/Skeleton'
import Typography from '@mui/material/Typography'
import type { ReactNode } from 'react'
import type { EmfAttributes, F1TVContentContainer } from '../../../shared/f1tv/contentModel.ts'
import type { SeasonMeeting } from '../../../shared/maker/meetings.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import {
  findMeetingCountry,
  findMeetingCountryByName,
} from '../../components/countries/meetingCountries.ts'
import { displayHeading } from '../../main_window/kit/theme.ts'

interface HeaderProps {
  /**
   * Only the flag is taken from this.
   */
  event?: EmfAttributes
  season?: number | string
  name?: string
  children: ReactNode
}

export function MeetingHeader({ data: { metadata } }: { data: F1TVContentContainer }) {
  const event = metadata?.emfAttributes
  return (
    <Header event={event} season={metadata?.season} name={event?.Global_Meeting_Name}>
      {event?.Meeting_Official_Name}
    </Header>
  )
}

/** What is known of a meeting before its page has arrived. */
export function MeetingHeaderPlaceholder({ meeting }: { meeting: SeasonMeeting['meeting_data'] }) {
  // No country key is passed here, so the flag is left to the lookup by name.
  return (
    <Header
      event={{ Meeting_Country_Name: meeting?.country_name }}
      season={meeting?.season}
      name={meeting?.name}
    >
      <Skeleton width={320} sx={{ maxWidth: '100%' }} />
    </Header>
  )
}

export function MeetingFlag({ event }: { event: EmfAttributes | undefined }) {
  // The name is tried only when the key finds no country.
  const country =
    findMeetingCountry(event?.MeetingCountryKey) ??
    findMeetingCountryByName(event?.Meeting_Country_Name)
  return <CountryFlag countryCode={country?.code} alt={country?.name} height={48} />
}

/**
 * Returns siblings without a wrapper, so the parent has to be a flex row. Empty parts are filtered
 * out before joining: 2025 and "Monza" give "2025 Monza", and without a season just "Monza".
 */
function Header({ event, season, name, children }: HeaderProps) {
  return (
    <>
      <MeetingFlag event={event} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="h2" noWrap sx={displayHeading}>
          {[season, name].filter(Boolean).join(' ')}
        </Typography>
        <Typography color="textSecondary" noWrap>
          {children}
        </Typography>
      </Box>
    </>
  )
}
