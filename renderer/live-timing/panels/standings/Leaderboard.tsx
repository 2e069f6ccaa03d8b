/*
 * Shows several rankings as columns with aligned rows. The caller supplies the rankings already
 * sorted and decides how values and gaps read. The component measures all columns first and passes
 * the results to the styles as CSS variables, which every list then shares.
 */
import { styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import type { DriverList } from '../../../../shared/liveTiming/state.ts'
import { translucent } from '../../../components/timing/customColors.ts'
import { useTimingStatusColors } from '../../../components/timing/timingStatus.ts'
import { caption, figures } from '../../../components/timing/timingStyle.ts'
import { PanelDriverTag } from '../panelDrivers.tsx'
import type { RankedBest } from './rankings.ts'

interface LeaderboardProps {
  readonly columns: readonly { readonly title: string; readonly ranking: readonly RankedBest[] }[]
  readonly driverList: DriverList | undefined
  readonly renderValue: (value: number) => ReactNode
  /** How a value differs from its column's best. */
  readonly describeGap: (value: number, best: number) => string
}

/**
 * Rows share the height that is free, from 26px up to 54px each. The headings stick to the top and
 * need their opaque background to cover the rows that scroll beneath.
 */
const Columns = styled('div')(({ theme }) => ({
  display: 'flex',
  '& section': { display: 'grid', flex: '1 0 180px', gridTemplateRows: 'auto 1fr' },
  '& section + section': { borderLeft: `1px solid ${theme.palette.divider}` },
  '& h2': {
    ...caption,
    position: 'sticky',
    top: 0,
    margin: 0,
    padding: 10,
    backgroundColor: theme.palette.background.default,
    color: theme.palette.text.secondary,
    fontSize: 12,
  },
  '& ol': {
    display: 'grid',
    gridTemplateRows: 'repeat(var(--rows), minmax(26px, 1fr))',
    maxHeight: 'calc(var(--rows) * 54px)',
    margin: 0,
    padding: 0,
  },
  '& li': {
    ...figures,
    display: 'flex',
    alignItems: 'center',
    gap: 6,
    padding: '0 8px 0 4px',
    fontSize: 15,
  },
  '& li:nth-of-type(odd)': { backgroundColor: theme.palette.action.hover },
  '& .rank, & .gap': {
    color: theme.palette.text.secondary,
    fontSize: 12,
    fontWeight: 500,
    textAlign: 'right',
  },
  '& .rank': { flex: 'none', width: 18 },
  '& .value': { marginLeft: 'auto' },
  '& .value span span': { fontSize: 10 },
  '& .gap': { minWidth: 'var(--gap-width)' },
}))

/** Rankings side by side, with the best of each marked. */
export function Leaderboard({ columns, driverList, renderValue, describeGap }: LeaderboardProps) {
  const { overallFastest } = useTimingStatusColors()
  const bestStyle = { backgroundColor: translucent(overallFastest, 0.35) }
  // The first entry is taken as the column's best and has no gap. These texts are made before
  // rendering because the longest one sets the width of the gap column.
  const gaps = columns.map(({ ranking }) =>
    ranking.map(({ value }, index) =>
      index > 0 ? describeGap(value, ranking[0]?.value ?? value) : '',
    ),
  )
  // The longest ranking sets the number of rows for all columns, so equal ranks stay level even
  // where a column has fewer drivers. A gap such as `+0.123` has 6 characters and yields 3.36em,
  // which is resolved against the font size of `.gap`, where the variable is used. The 0 covers
  // rankings without any entry.
  const sizes = {
    flex: 1,
    '--rows': Math.max(...columns.map(({ ranking }) => ranking.length)),
    '--gap-width': `${0.56 * Math.max(0, ...gaps.flat().map((gap) => gap.length))}em`,
  }

  return (
    <Columns style={sizes}>
      {columns.map(({ title, ranking }, column) => (
        <section key={title} aria-label={title}>
          <h2>{title}</h2>
          <ol>
            {ranking.map(({ driverNumber, value }, index) => (
              <li key={driverNumber} style={index === 0 ? bestStyle : undefined}>
                <span className="rank">{index + 1}</span>
                <PanelDriverTag driverList={driverList} driverNumber={driverNumber} />
                <span className="value">{renderValue(value)}</span>
                <span className="gap">{gaps[column]?.[index]}</span>
              </li>
            ))}
          </ol>
        </section>
      ))}
    </Columns>
  )
}
