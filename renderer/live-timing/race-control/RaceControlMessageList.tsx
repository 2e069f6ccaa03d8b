import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import { memo, type ReactNode, useDeferredValue, useMemo } from 'react'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import type { RaceControlMessage } from '../../../shared/liveTiming/state.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CategoryFilter } from './CategoryFilter.tsx'
import { RaceControlMessageItem } from './RaceControlMessageItem.tsx'
import {
  filterEntries,
  type RaceControlEntry,
  readRaceControlEntries,
} from './raceControlEntries.ts'
import { useNewMessageSound } from './useNewMessageSound.ts'

interface RaceControlMessageListProps {
  readonly raceControlMessages?: FeedList<RaceControlMessage>
  /** The track's. */
  readonly timeZone?: string
  /** "split" sets what concerns single cars beside what concerns the session. */
  readonly variant?: 'list' | 'split'
}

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

export const RaceControlMessageList = memo(function RaceControlMessageList({
  raceControlMessages,
  timeZone,
  variant = 'list',
}: RaceControlMessageListProps) {
  const { config } = useConfig()
  const all = useMemo(() => readRaceControlEntries(raceControlMessages), [raceControlMessages])
  const shown = useMemo(() => filterEntries(all, config), [all, config])
  useNewMessageSound(all, shown)
  // A seek can bring hundreds of rows at once; they mustn't hold up the timing.
  const drawn = useDeferredValue(shown)

  const column = (title: string, entries: readonly RaceControlEntry[], action?: ReactNode) => (
    <section aria-label={title}>
      <header>
        <Typography component="h2" variant="overline" color="textSecondary">
          {title}
        </Typography>
        {action}
      </header>
      <ul>
        {entries.map((entry) => (
          <RaceControlMessageItem key={entry.id} entry={entry} timeZone={timeZone} />
        ))}
      </ul>
    </section>
  )
  const filter = <CategoryFilter categories={all.map(({ category }) => category)} />
  const ofKind = (kind: RaceControlEntry['kind']) => drawn.filter((entry) => entry.kind === kind)

  if (variant === 'list') return <Columns>{column('Race control', drawn, filter)}</Columns>
  return (
    <Columns>
      {column('Race control', ofKind('message'))}
      {column('Events', ofKind('event'), filter)}
    </Columns>
  )
})
