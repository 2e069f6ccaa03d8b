/*
 * Lists a series' video feeds in one section per component, each entry a link that opens its
 * stream in a new window. Driver feeds are joined with the separately fetched driver records for a
 * picture and a team name.
 */
import LiveTv from '@mui/icons-material/LiveTv'
import Person from '@mui/icons-material/Person'
import List from '@mui/material/List'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import ListItemText from '@mui/material/ListItemText'
import ListSubheader from '@mui/material/ListSubheader'
import type { NascarDriver, NascarSeriesConfig } from './dataFiles.ts'

interface NascarFeedListProps {
  readonly series: NascarSeriesConfig
  /**
   * Absent until the driver records have arrived; the feeds are listed without them.
   */
  readonly drivers?: readonly NascarDriver[]
}

/**
 * A component name without an entry here is shown as its own heading.
 */
const GROUP_TITLES = new Map([
  ['fixed', 'Additional feeds'],
  ['driver', 'Drivers'],
])

export function NascarFeedList({ series, drivers }: NascarFeedListProps) {
  // Several groups may share a component name, so the first video's id is added to the key. A
  // series without data renders nothing.
  return series.data?.map(({ componentName, videos }) => (
    <List key={`${componentName}/${videos?.[0]?.id}`} component="section" dense>
      <ListSubheader component="h2" disableSticky sx={{ m: 0, bgcolor: 'transparent' }}>
        {GROUP_TITLES.get(componentName) ?? componentName}
      </ListSubheader>
      {videos?.map(({ id, title, stream1, driverID }) => {
        // Without a match the entry keeps its title and shows no team, and a driver feed gets the
        // person icon.
        const driver = drivers?.find((one) => one.Nascar_Driver_ID === driverID)
        return (
          <ListItemButton key={id} href={`#/play/${stream1}`} target="_blank">
            <ListItemIcon sx={{ width: 88, mr: 2, justifyContent: 'center' }}>
              {componentName === 'fixed' && <LiveTv />}
              {componentName === 'driver' &&
                (driver?.Firesuit_Image ? (
                  <img
                    src={driver.Firesuit_Image}
                    alt=""
                    height={48}
                    loading="lazy"
                    style={{ maxWidth: '100%', objectFit: 'contain' }}
                  />
                ) : (
                  <Person />
                ))}
            </ListItemIcon>
            <ListItemText primary={title} secondary={driver?.Team} />
          </ListItemButton>
        )
      })}
    </List>
  ))
}
