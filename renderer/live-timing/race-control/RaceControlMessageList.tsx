/*
 * Reads the race control messages into entries, filters them by the config and shows the result in
 * columns. Reading and filtering are memoized apart, so a changed setting filters again without
 * reading the messages again.
 */
import { memo, useMemo } from 'react'
import type { FeedList } from '../../../shared/liveTiming/feedList.ts'
import type { RaceControlMessage } from '../../../shared/liveTiming/state.ts'
import { RaceControlColumns } from '../../components/timing-window/race-control/RaceControlColumns.tsx'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { CategoryFilter } from './CategoryFilter.tsx'
import { filterEntries, readRaceControlEntries } from './raceControlEntries.ts'
import { useNewMessageSound } from './useNewMessageSound.ts'

interface RaceControlMessageListProps {
  readonly raceControlMessages?: FeedList<RaceControlMessage>
  /** The track's. */
  readonly timeZone?: string
  /** "split" sets what concerns single cars beside what concerns the session. */
  readonly variant?: 'list' | 'split'
}

export const RaceControlMessageList = memo(function RaceControlMessageList({
  raceControlMessages,
  timeZone,
  variant = 'list',
}: RaceControlMessageListProps) {
  const { config } = useConfig()
  const all = useMemo(() => readRaceControlEntries(raceControlMessages), [raceControlMessages])
  const shown = useMemo(() => filterEntries(all, config), [all, config])
  // The hook gets the full list as well as the filtered one, so it has to come after both.
  useNewMessageSound(all, shown)

  // The filter menu is given the categories of all entries, not of those shown. Otherwise a
  // category that is filtered out could no longer be chosen.
  return (
    <RaceControlColumns
      rows={shown}
      variant={variant}
      timeZone={timeZone}
      isInTrackZone={config.showRaceControlMessagesInTrackTimezone}
      action={<CategoryFilter categories={all.map(({ category }) => category)} />}
    />
  )
})
