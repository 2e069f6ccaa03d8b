/*
 * Draws the cells of the timing table that need more than plain text: marked times, gaps, counts,
 * speeds, the category and the crew. They receive values already picked from a car, and do the
 * formatting and the fallbacks themselves. Lap and sector times go through one inner component,
 * which shows a dash for a time that is missing or too long. The crew list handles its own clicks
 * and keeps them from the row.
 */
import ButtonBase from '@mui/material/ButtonBase'
import Divider from '@mui/material/Divider'
import Popover from '@mui/material/Popover'
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import Typography from '@mui/material/Typography'
import type { FIAWECDriver } from '../../../shared/fiawec/state.ts'
import { formatFIAWECGap, formatFIAWECTime } from '../../../shared/fiawec/timeText.ts'
import { CountryFlag } from '../../components/countries/CountryFlag.tsx'
import { Speed } from '../../components/timing/SpeedValue.tsx'
import type { CarStatuses } from '../../components/timing/timingStatus.ts'
import { timingHues } from '../../components/timing/timingStyle.ts'
import { StatusPill, TimePill, ValuePill } from '../../components/timing/ValuePill.tsx'
import { Cell, FiguresCell } from '../../components/timing-window/table/Cell.tsx'
import { useMenu } from '../../main_window/kit/useMenu.ts'

export interface TimeCellProps {
  /** In milliseconds. */
  readonly value?: number | null
  readonly personalFastest?: boolean
  readonly overallFastest?: boolean
}

interface GapCellProps {
  /** In milliseconds. */
  readonly value?: number | null
  /**
   * Goes to the formatter together with the time, and is ignored when `leaderText` is set.
   */
  readonly lapDifference?: number | null
  /** What the class leader shows in place of a gap. */
  readonly leaderText?: string
}

interface DriverListCellProps {
  readonly fullName?: string
  readonly drivers?: readonly FIAWECDriver[]
  readonly activeDriverId?: string
}

/** A longer "lap" was spent in the garage. */
const MAX_SHOWN_MS = 600_000
/**
 * Keeps the pill of a short status from shrinking; it stays below the 9.5ch of the cell around it.
 */
const LAP_WIDTH = '8.5ch'
const PILL_CELL_STYLE = { paddingInline: 3 }

/**
 * The side margin of -6 cancels the 6px of side padding, so the name lines up with the column
 * while the hover background reaches past it.
 */
const NameButton = styled(ButtonBase)(({ theme }) => ({
  padding: '2px 6px',
  marginInline: -6,
  borderRadius: theme.shape.borderRadius,
  font: 'inherit',
  '&:hover, &:focus-visible': { backgroundColor: theme.palette.action.hover },
}))

export function TimeCell(time: TimeCellProps) {
  return (
    <FiguresCell align="right" minWidth="7ch" style={PILL_CELL_STYLE}>
      <Time {...time} />
    </FiguresCell>
  )
}

/**
 * Everything besides the value and its two marks lands in `statuses`. One status that is exactly
 * `true` replaces the time by a pill, while `false` and undefined ones don't count. A car with
 * `inPit: true` and a lap of 95,000 ms shows the pill, not the lap.
 */
export function LastLapCell({
  value,
  personalFastest,
  overallFastest,
  ...statuses
}: TimeCellProps & CarStatuses) {
  return (
    <FiguresCell align="right" minWidth="9.5ch" style={PILL_CELL_STYLE}>
      {Object.values(statuses).includes(true) ? (
        <StatusPill minWidth={LAP_WIDTH} {...statuses} />
      ) : (
        <Time value={value} personalFastest={personalFastest} overallFastest={overallFastest} />
      )}
    </FiguresCell>
  )
}

export function GapCell({ value, lapDifference, leaderText }: GapCellProps) {
  return (
    <FiguresCell align="right" minWidth="8.5ch">
      {leaderText ?? formatFIAWECGap(value, lapDifference)}
    </FiguresCell>
  )
}

export function CountCell({ count }: { count: number }) {
  return (
    <FiguresCell align="right" minWidth="3ch">
      {count}
    </FiguresCell>
  )
}

/**
 * A category without a colour of its own borrows the `inPit` hue.
 */
export function CategoryCell({ category, hexColor }: { category: string; hexColor?: string }) {
  return (
    <Cell>
      <ValuePill isWord fill={hexColor ?? timingHues.inPit[500]}>
        {category}
      </ValuePill>
    </Cell>
  )
}

export function SpeedCell({ speed }: { speed: number }) {
  return (
    <Cell align="right" minWidth="7ch">
      <Speed kph={speed} style={{ fontWeight: 800 }} />
    </Cell>
  )
}

/** The driver at the wheel; a click lists the whole crew without selecting the row. */
export function DriverListCell({ fullName, drivers = [], activeDriverId }: DriverListCellProps) {
  // The popover is mounted only while it is open, so the other rows don't build their crew lists.
  const { buttonProps, menuProps } = useMenu()
  return (
    // A change of driver shouldn't push the other columns about.
    <Cell minWidth="18ch">
      <NameButton
        disableRipple
        // The table is one stop of the Tab key.
        tabIndex={-1}
        {...buttonProps}
        onClick={(event) => {
          // The row's click handler toggles the selection, so the event has to stop here. This
          // handler must come after the spread of `buttonProps` to override the `onClick` in
          // there, which it then calls itself. The popover needs the same stop, because React
          // events bubble along the component tree, out of the portal and up to the row.
          event.stopPropagation()
          buttonProps.onClick(event)
        }}
      >
        {fullName}
      </NameButton>
      {menuProps.open && (
        <Popover
          {...menuProps}
          onClick={(event) => event.stopPropagation()}
          anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
        >
          <Typography sx={{ px: 2, py: 1, fontWeight: 700 }}>Drivers</Typography>
          <Divider />
          <Stack sx={{ px: 2, py: 1, gap: 0.5 }}>
            {drivers.map((driver) => (
              <Stack key={driver.id || fullNameOf(driver)} direction="row" sx={{ gap: 1 }}>
                <CountryFlag countryCode={driver.countryShort.toUpperCase()} height={24} />
                <Typography sx={{ fontWeight: driver.id === activeDriverId ? 700 : 400 }}>
                  {fullNameOf(driver)}
                </Typography>
              </Stack>
            ))}
          </Stack>
        </Popover>
      )}
    </Cell>
  )
}

/**
 * Skips an empty or missing part, so a driver with just a last name gets no leading space. The
 * crew list also uses the result as the key of a driver without an id.
 */
export function fullNameOf({ firstName, lastName }: FIAWECDriver): string {
  return [firstName, lastName].filter(Boolean).join(' ')
}

function Time({ value, ...marks }: TimeCellProps) {
  // 0, null and undefined are falsy and give the dash. 600,000 ms is still formatted, 600,001 ms
  // is not.
  const text = value && value <= MAX_SHOWN_MS ? formatFIAWECTime(value) : '—'
  return <TimePill {...marks}>{text}</TimePill>
}
