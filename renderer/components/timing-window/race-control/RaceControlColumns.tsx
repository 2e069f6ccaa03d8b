/*
 * Lays out race control rows as one list, or as two side by side split by the kind of row. Both
 * variants draw the same deferred rows through one helper, which adds the heading, arrow-key
 * handling and items. The caller's action goes to the last heading in either case.
 */
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { type ReactNode, useDeferredValue } from 'react'
import { moveInList } from '../../../main_window/kit/moveInList.ts'
import { RaceControlMessageItem, type RaceControlRow } from './RaceControlMessageItem.tsx'

interface RaceControlColumnsProps {
  /** Newest first. */
  readonly rows: readonly RaceControlRow[]
  /** "split" sets what concerns single cars beside what concerns the session. */
  readonly variant: 'list' | 'split'
  /** The track's. */
  readonly timeZone?: string
  readonly isInTrackZone?: boolean
  /** Stands at the end of the last heading. */
  readonly action?: ReactNode
}

const moveInMessages = moveInList('li')

const Columns = styled('div')(({ theme }) => ({
  display: 'flex',
  '& section': { flex: '1 1 0', minWidth: 0 },
  '& section + section': { borderLeft: `1px solid ${theme.palette.divider}` },
  '& header': {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: theme.spacing(1, 2, 0),
  },
  '& ul': { margin: 0, padding: 0 },
}))

/**
 * `zone` gathers the two time zone props, which pass unchanged to each item.
 */
export function RaceControlColumns({ rows, variant, action, ...zone }: RaceControlColumnsProps) {
  // A seek can bring hundreds of rows at once; they mustn't hold up the timing.
  const drawn = useDeferredValue(rows)

  // Called as a function and not rendered as a component: a component defined in here would be a
  // new type on every render, so React would remount the items and lose their focus. The index
  // counts within `ownRows`, which gives each list its own first item and Tab stop.
  const column = (title: string, ownRows: readonly RaceControlRow[], ownAction?: ReactNode) => (
    <section aria-label={title}>
      <header>
        <Typography component="h2" variant="overline" color="textSecondary">
          {title}
        </Typography>
        {ownAction}
      </header>
      <ul onKeyDown={moveInMessages}>
        {ownRows.map((row, index) => (
          <RaceControlMessageItem key={row.id} row={row} isFirst={index === 0} {...zone} />
        ))}
      </ul>
    </section>
  )
  // Filtering keeps the order, so both columns stay newest first.
  const ofKind = (kind: RaceControlRow['kind']) => drawn.filter((row) => row.kind === kind)

  if (variant === 'list') return <Columns>{column('Race control', drawn, action)}</Columns>
  return (
    <Columns>
      {column('Race control', ofKind('message'))}
      {column('Events', ofKind('event'), action)}
    </Columns>
  )
}
