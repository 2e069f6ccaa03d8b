import { alpha, styled, useTheme } from '@mui/material/styles'
import type { CSSProperties, PropsWithChildren, ReactNode } from 'react'
import type { Units } from '../../../../shared/config/enumerations.ts'
import { convertSpeed, speedUnit } from '../../../../shared/units.ts'
import { tabularNumbersStyle } from '../../tabularNumbersStyle.ts'
import { PANEL_TINT } from '../colors.ts'
import { deltaColour, NO_DATA, roundTo, signedValue, speedDelta, unitSuffix } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { SIDES } from '../lapVocabulary.ts'
import type { SideDriver } from '../tags.tsx'
import { LapDriverTag, PitLaneChip } from '../tags.tsx'

interface FigureTableProps {
  readonly label: string
  /** The header cells before those of the figures. */
  readonly leadingHeaders: ReactNode
  readonly drivers: BySide<SideDriver>
  readonly pitLaneColumn: boolean
}

export interface FigureFormat {
  readonly units: Units
  readonly timeDecimals: number
  readonly pitColor: string
  /** Whether either lap used the pit lane, so that the table has a column for its chips. */
  readonly pitLaneColumn: boolean
}

interface FigureRowProps {
  /** In km/h. Without them, the three cells of the speeds stay empty. */
  readonly speeds?: BySide<number | undefined>
  readonly timeDelta: number | undefined
  /** Whether the time includes the pit lane. */
  readonly pitLane: boolean
  /** Whether the speeds do; by default, the same as the time. */
  readonly pitLaneSpeeds?: boolean
  readonly format: FigureFormat
}

// While a lap runs, the tables render several times a second, so their cells are plain elements.
const Table = styled('table')(({ theme: { palette, shape } }) => ({
  width: '100%',
  padding: '4px 6px',
  borderSpacing: 0,
  borderRadius: shape.borderRadius,
  backgroundColor: alpha(palette.text.primary, PANEL_TINT),
  fontSize: 13,
  ...tabularNumbersStyle,
  '& th, & td': { padding: '3px 6px', textAlign: 'left' },
  '& tbody tr > *': { borderTop: `1px solid ${alpha(palette.text.primary, 0.06)}` },
  '& th': { fontSize: 12, color: palette.text.secondary, '& > span': { verticalAlign: 'middle' } },
  '& .figure': { width: 96, minWidth: 72, textAlign: 'right', whiteSpace: 'nowrap' },
  '& .pit': { width: 76, textAlign: 'right' },
  '& .parts': { display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 10 },
  '& .secondary': { color: palette.text.secondary },
  '& small, & .disabled': { color: palette.text.disabled, fontWeight: 400 },
  '& small': { fontSize: 12 },
}))

/** The form that the corner table and the corner-type summary share, so that their columns line up. */
export function FigureTable(props: PropsWithChildren<FigureTableProps>) {
  return (
    <div style={{ overflowX: 'auto', contain: 'content' }}>
      <Table aria-label={props.label}>
        <thead>
          <tr>
            {props.leadingHeaders}
            {SIDES.map((side) => (
              <th key={side} className="figure">
                <LapDriverTag driver={props.drivers[side]} />
              </th>
            ))}
            <th className="figure">Speed delta</th>
            <th className="figure">Time delta</th>
            {props.pitLaneColumn && <td className="pit" />}
          </tr>
        </thead>
        <tbody>{props.children}</tbody>
      </Table>
    </div>
  )
}

/** The children are the row's cells before its figures. */
export function FigureRow(props: PropsWithChildren<FigureRowProps>) {
  const { speeds, timeDelta, pitLane, pitLaneSpeeds = pitLane, format } = props
  const { units, timeDecimals, pitColor, pitLaneColumn } = format
  const theme = useTheme()
  const unit = speedUnit(units)
  const time = timeDelta === undefined ? undefined : signedValue(timeDelta, timeDecimals)
  const speedChange =
    speeds?.reference !== undefined && speeds.comparison !== undefined
      ? speedDelta(speeds.reference, speeds.comparison, units)
      : undefined

  return (
    <tr>
      {props.children}
      {speeds ? (
        <>
          {SIDES.map((side) => {
            const kph = speeds[side]
            const text = kph === undefined ? undefined : roundTo(convertSpeed(kph, units))
            return <Figure key={side} text={text} unit={unit} isMuted={pitLaneSpeeds} />
          })}
          <Figure
            text={speedChange?.text}
            unit={unit}
            isMuted={pitLaneSpeeds}
            style={{ color: theme.palette.text.secondary }}
          />
        </>
      ) : (
        <td colSpan={3} />
      )}
      <Figure
        text={time?.text}
        unit="s"
        isMuted={pitLane}
        style={{ fontWeight: 700, color: time && deltaColour(theme, time, 'lower') }}
      />
      {pitLaneColumn && <td className="pit">{pitLane && <PitLaneChip color={pitColor} />}</td>}
    </tr>
  )
}

interface FigureProps {
  readonly text: string | number | undefined
  readonly unit: string
  readonly isMuted: boolean
  readonly style?: CSSProperties
}

function Figure({ text, unit, isMuted, style }: FigureProps) {
  if (text === undefined) return <td className="figure disabled">{NO_DATA}</td>
  return (
    <td className={isMuted ? 'figure disabled' : 'figure'} style={isMuted ? undefined : style}>
      {text}
      <small>{unitSuffix(unit)}</small>
    </td>
  )
}
