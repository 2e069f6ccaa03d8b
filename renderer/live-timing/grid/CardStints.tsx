/*
 * Shows a driver's tyres on a card: the current set large with its laps, and up to four earlier
 * ones in a smaller row below. The last stint in the list counts as the current one.
 */
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import type { Stint } from '../../../shared/liveTiming/state.ts'
import { TyreIcon } from '../../components/timing/TyreIcon.tsx'
import { figures } from '../../components/timing/timingStyle.ts'
import { isUsedSet } from '../../components/timing/tyreCompounds.ts'

const MAX_EARLIER_STINTS = 4

const Stints = styled('div')({
  ...figures,
  display: 'grid',
  gap: 4,
  fontSize: 20,
  lineHeight: 1,
  '& > div': { display: 'flex', alignItems: 'center', gap: 5 },
  '& > div + div': { height: 16, gap: 1 },
})

/** The tyres on the car with their age in laps, above those of the stints before, the newest first. */
export const CardStints = memo(function CardStints({ stints }: { stints: readonly Stint[] }) {
  // Numbering comes before reversing, so a stint keeps its React key when another is added: stints
  // 0, 1, 2 give 2 as current and 1, 0 as earlier. An empty list leaves `current` undefined.
  const [current, ...earlier] = stints.map((stint, number) => ({ stint, number })).reverse()
  return (
    <Stints>
      <div>
        <TyreIcon compound={current?.stint.Compound} used={isUsedSet(current?.stint)} height={34} />
        {current?.stint.TotalLaps}
      </div>
      <div>
        {earlier.slice(0, MAX_EARLIER_STINTS).map(({ stint, number }) => (
          <TyreIcon key={number} compound={stint.Compound} used={isUsedSet(stint)} height={16} />
        ))}
      </div>
    </Stints>
  )
})
