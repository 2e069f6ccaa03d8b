import { memo } from 'react'
import type { FIAWECRaceControlMessage } from '../../shared/fiawec/state.ts'
import { isDeepEqual } from '../../shared/records.ts'
import { RaceControlColumns } from '../components/timing-window/race-control/RaceControlColumns.tsx'
import type { RaceControlRow } from '../components/timing-window/race-control/RaceControlMessageItem.tsx'
import { useMessageSound } from '../components/timing-window/race-control/useMessageSound.ts'
import { useChangeEffect } from '../main_window/kit/useChangeEffect.ts'

interface RaceControlMessageListProps {
  /** Newest first; absent until the first state has arrived. */
  readonly raceControlMessages?: readonly FIAWECRaceControlMessage[]
  readonly timeZone?: string
  readonly variant?: 'list' | 'split'
}

export const RaceControlMessageList = memo(function RaceControlMessageList({
  raceControlMessages: messages,
  timeZone,
  variant = 'list',
}: RaceControlMessageListProps) {
  const announce = useMessageSound()
  // The list's length says nothing once it is full, and a longer delay brings older entries back.
  useChangeEffect(messages, (previous) => {
    const newest = messages?.[0]
    if (newest && previous && !previous.some(({ id }) => id === newest.id)) announce()
  })

  return <RaceControlColumns rows={toRows(messages ?? [])} variant={variant} timeZone={timeZone} />
}, isDeepEqual)

/** An item that was sent twice is held twice, so its copies are numbered, the oldest first. */
function toRows(messages: readonly FIAWECRaceControlMessage[]): RaceControlRow[] {
  return messages.map(({ id, text, backgroundColor, dayTime, lapNumber, kind }, index) => ({
    id: `${id}/${messages.slice(index + 1).filter((older) => older.id === id).length}`,
    text,
    color: backgroundColor === '#000000' ? undefined : backgroundColor,
    timestamp: dayTime ?? undefined,
    lap: lapNumber ?? undefined,
    kind,
  }))
}
