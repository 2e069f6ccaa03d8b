/*
 * Fetches the published releases from the configured endpoint and lists them with version, date
 * and notes rendered from Markdown. SWR caches the answer under the full address, so a changed
 * endpoint leads to a new request.
 */
import List from '@mui/material/List'
import ListItem from '@mui/material/ListItem'
import ListItemText from '@mui/material/ListItemText'
import useSWR from 'swr'
import { RELEASES_PATH, type Release, readReleases } from '../../../shared/maker/releases.ts'
import { request } from '../../../shared/request.ts'
import { Markdown } from '../kit/Markdown.tsx'
import { TimestampDisplay } from '../kit/TimestampDisplay.tsx'
import { useConfig } from '../kit/useConfig.tsx'

/** Empty while the releases load, and when they can't be had. */
export function ReleaseList() {
  const { f1rvAPIEndpoint } = useConfig().config
  // URL.parse gives null for an endpoint that can't be parsed. The key is then undefined, and SWR
  // makes no request.
  const address = URL.parse(RELEASES_PATH, f1rvAPIEndpoint)?.href
  const { data: releases = [] } = useSWR(address, fetchReleases)

  return (
    <List>
      {releases.map(({ version, publishedAt, notes }) => (
        <ListItem key={version}>
          <ListItemText
            primary={
              <>
                v{version} —{' '}
                <TimestampDisplay timestamp={publishedAt} showTime={false} color="textSecondary" />
              </>
            }
            secondary={<Markdown>{notes}</Markdown>}
            slotProps={{
              primary: { sx: { fontWeight: 700 } },
              secondary: { component: 'div', variant: 'body1' },
            }}
          />
        </ListItem>
      ))}
    </List>
  )
}

function fetchReleases(address: string): Promise<Release[]> {
  return request(address, {}, async (response) => {
    // An error status has to be thrown, or the body of an error page would be read as releases.
    // SWR catches the error, and the list keeps the data it has, or stays empty.
    if (!response.ok) throw new Error(`Failed to fetch ${address}`)
    return readReleases(await response.json())
  })
}
