import List from '@mui/material/List'
import ListItem from '@mui/material/ListItem'
import ListItemText from '@mui/material/ListItemText'
import useSWR from 'swr'
import { isRecord } from '../../../shared/records.ts'
import { fetchJsonOrThrow } from '../kit/fetchJson.ts'
import { Markdown } from '../kit/Markdown.tsx'
import { TimestampDisplay } from '../kit/TimestampDisplay.tsx'
import { useConfig } from '../kit/useConfig.tsx'

interface Release {
  readonly version: string
  readonly publishedAt: string
  readonly notes: string
}

/** Empty while the releases load, and when they can't be had. */
export function ReleaseList() {
  const { f1rvAPIEndpoint } = useConfig().config
  const address = URL.parse('/api/v1/releases', f1rvAPIEndpoint)?.href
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

async function fetchReleases(address: string): Promise<Release[]> {
  const answer = await fetchJsonOrThrow(address)
  return (Array.isArray(answer) ? answer.filter(isRecord) : []).map((release) => ({
    version: String(release.version),
    publishedAt: String(release.published_at ?? ''),
    notes: String(release.release_notes ?? ''),
  }))
}
