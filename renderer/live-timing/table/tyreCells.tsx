/*
 * Shows a driver's tyres, either the current set as one icon or the latest stints side by side.
 * The history always draws the requested number of slots, and those without a stint are marked
 * `data-empty` so that the styles can fade them.
 */
import { styled } from '@mui/material/styles'
import type { Stint } from '../../../shared/liveTiming/state.ts'
import { TyreIcon } from '../../components/timing/TyreIcon.tsx'
import { figures } from '../../components/timing/timingStyle.ts'
import { isUsedSet } from '../../components/timing/tyreCompounds.ts'
import { Cell } from '../../components/timing-window/table/Cell.tsx'

const Slots = styled('div')(({ theme }) => ({
  ...figures,
  display: 'flex',
  gap: theme.spacing(1),
  '& > div': { display: 'flex', alignItems: 'center', gap: theme.spacing(0.5) },
  '& span': { minWidth: '2ch', textAlign: 'right' },
  // Empty slots hold the column's width; they mustn't compete with the stints.
  '& [data-empty="true"]': {
    color: theme.palette.text.disabled,
    '& span': { opacity: 0.2 },
    '& svg': { opacity: theme.palette.mode === 'dark' ? 0.2 : 0.06 },
  },
}))

export function TyreCell({ compound, used }: { compound?: string; used?: boolean }) {
  return (
    <Cell align="center">
      <TyreIcon compound={compound} used={used} height={24} />
    </Cell>
  )
}

/** The last `count` stints, the newest first, then empty slots. */
export function TyreHistoryCell({ stints, count }: { stints: readonly Stint[]; count: number }) {
  // Copies before reversing. The row's `stints` array also serves `currentStint`, which expects
  // the newest at the end, so it mustn't be reversed in place.
  const newestFirst = stints.toReversed()
  // With a count of 3 and two stints, the slots hold the second stint, the first and undefined.
  // Stints beyond the count are dropped, oldest first.
  const slots = Array.from({ length: count }, (_, slot) => ({ slot, stint: newestFirst[slot] }))
  return (
    <Cell>
      <Slots>
        {slots.map(({ slot, stint }) => (
          <div key={slot} data-empty={!stint}>
            <span>{stint?.TotalLaps ?? 0}</span>
            <TyreIcon compound={stint?.Compound} used={isUsedSet(stint)} height={24} />
          </div>
        ))}
      </Slots>
    </Cell>
  )
}
