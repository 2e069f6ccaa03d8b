/*
 * Offers a filter button whose pop-over lets the user pick events, and hands the chosen ids to the
 * owner. The owner holds the filter in force, while the pop-over edits a draft of it that is
 * copied on opening and handed back on closing. The list and the quick filter buttons change only
 * that draft, so the page behind stays as it is until the pop-over closes. Reset and a right-click
 * skip the draft and hand over an empty selection at once.
 */
import Check from '@mui/icons-material/Check'
import FilterList from '@mui/icons-material/FilterList'
import Badge from '@mui/material/Badge'
import Button from '@mui/material/Button'
import Divider from '@mui/material/Divider'
import IconButton from '@mui/material/IconButton'
import List from '@mui/material/List'
import ListItemButton from '@mui/material/ListItemButton'
import ListItemText from '@mui/material/ListItemText'
import ListSubheader from '@mui/material/ListSubheader'
import Popover from '@mui/material/Popover'
import Stack from '@mui/material/Stack'
import TextField from '@mui/material/TextField'
import Typography from '@mui/material/Typography'
import { Fragment, useState } from 'react'
import { countOf } from '../../shared/text.ts'
import { toggled } from '../../shared/toggled.ts'
import { useMenu } from '../main_window/kit/useMenu.ts'
import { EVENT_SERIES, type EventCluster, normaliseEventName } from './eventClusters.ts'

interface EventFilterProps {
  /**
   * Must come ordered by series, because the list writes a heading wherever the series changes
   * from one row to the next.
   */
  readonly clusters: readonly EventCluster[]
  /** The ids of the selected events' primary channels. */
  readonly selectedIds: readonly number[]
  /**
   * Receives the whole new selection, not the difference. An empty one means no filter.
   */
  readonly onChange: (selectedIds: readonly number[]) => void
}

/** Choices in the pop-over apply when it closes. A right-click on the button clears the filter. */
export function EventFilter({ clusters, selectedIds, onChange }: EventFilterProps) {
  const { buttonProps, menuProps } = useMenu()
  // The initial value counts for the first render only, so later changes of `selectedIds` don't
  // reach the draft by themselves.
  const [pendingIds, setPendingIds] = useState(selectedIds)
  // A quick filter replaces the draft instead of adding to it. A series without events gives an
  // empty draft, which filters nothing once applied.
  const idsOfSeries = (name: string) =>
    clusters.filter(({ series }) => series === name).map(({ primary }) => primary.id)

  // Takes the ids as an argument because Reset needs an empty list at once, and a state set in the
  // same click would only be seen in the next render.
  function apply(ids: readonly number[]): void {
    onChange(ids)
    menuProps.onClose()
  }

  return (
    <>
      <IconButton
        {...buttonProps}
        aria-label="Filter by event"
        onClick={(event) => {
          // Starts from the filter in force. Without this, a draft from before a reset or a
          // right-click would come back and be applied on closing.
          setPendingIds(selectedIds)
          buttonProps.onClick(event)
        }}
        onContextMenu={(event) => {
          // Keeps the browser's own context menu from opening.
          event.preventDefault()
          onChange([])
        }}
      >
        <Badge color="secondary" badgeContent={selectedIds.length}>
          <FilterList />
        </Badge>
      </IconButton>
      <Popover
        open={menuProps.open}
        anchorEl={menuProps.anchorEl}
        onClose={() => apply(pendingIds)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { sx: { width: 360 } } }}
      >
        <EventList clusters={clusters} selectedIds={pendingIds} onChange={setPendingIds} />
        <Divider />
        <Stack
          direction="row"
          sx={{ px: 2, pt: 1, alignItems: 'center', justifyContent: 'space-between' }}
        >
          <Typography variant="body2" color="textSecondary">
            Quick filter:
          </Typography>
          {EVENT_SERIES.map((series) => (
            <Button
              key={series}
              size="small"
              color="inherit"
              sx={{ minWidth: 0 }}
              onClick={() => setPendingIds(idsOfSeries(series))}
            >
              {series}
            </Button>
          ))}
        </Stack>
        <Stack direction="row" sx={{ p: 1.5, gap: 1, justifyContent: 'flex-end' }}>
          <Button color="inherit" onClick={() => apply([])}>
            Reset filter
          </Button>
          <Button variant="contained" color="secondary" onClick={() => apply(pendingIds)}>
            Apply changes
          </Button>
        </Stack>
      </Popover>
    </>
  )
}

/**
 * Takes the same props as the filter, but here `selectedIds` is the draft and `onChange` sets it.
 * The search text lives in here, so it goes when the closed pop-over unmounts its content.
 */
function EventList({ clusters, selectedIds, onChange }: EventFilterProps) {
  const [search, setSearch] = useState('')
  // Both sides are normalised, so "SÃO" becomes "sao" and finds "Sao Paulo". An empty search is
  // contained in every name and shows all events. Events that the search hides stay selected.
  const found = clusters.filter(({ primary }) =>
    normaliseEventName(primary.name).includes(normaliseEventName(search)),
  )
  return (
    <>
      <Stack sx={{ p: 1.5 }}>
        <TextField
          autoFocus
          size="small"
          label="Filter events"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
      </Stack>
      <List component="div" dense disablePadding sx={{ maxHeight: 360, overflowY: 'auto' }}>
        {found.length === 0 && (
          <Typography color="textSecondary" sx={{ px: 2, pb: 2 }}>
            No event found
          </Typography>
        )}
        {found.map(({ primary, channels, series }, index) => {
          // The row before the first is undefined, so the first row gets a heading too. The
          // comparison uses the found events, so a series without a match has no heading.
          const isSelected = selectedIds.includes(primary.id)
          return (
            <Fragment key={primary.id}>
              {series !== found[index - 1]?.series && (
                <ListSubheader
                  component="div"
                  disableSticky
                  sx={{ lineHeight: 2.4, bgcolor: 'transparent' }}
                >
                  {series}
                </ListSubheader>
              )}
              <ListItemButton
                role="checkbox"
                aria-checked={isSelected}
                onClick={() => onChange(toggled(selectedIds, primary.id))}
              >
                <Check
                  fontSize="small"
                  sx={{ mr: 1.5, visibility: isSelected ? undefined : 'hidden' }}
                />
                <ListItemText
                  primary={primary.name}
                  secondary={describeOtherFeeds(channels.length - 1)}
                />
              </ListItemButton>
            </Fragment>
          )
        })}
      </List>
    </>
  )
}

/**
 * The caller has already taken off the primary channel: an event with three channels passes 2, and
 * one with a single channel passes 0 and gets no second line.
 */
function describeOtherFeeds(count: number): string | undefined {
  return count > 0 ? countOf(count, 'additional feed') : undefined
}
