/*
 * Splits the gap between two laps into one table row for each corner speed band and a last row for
 * the rest of the lap. The bands come from `summariseCornerBands`, which leaves out corners that
 * lack a time delta. The time of those corners therefore ends up in the last row, whose figure is
 * the lap's delta minus the bands' deltas. Everything is derived from the props on each render.
 */
import type { Units } from '../../../../shared/config/enumerations.ts'
import type { CornerSpeedBand } from '../../../../shared/telemetry/detectCorners.ts'
import type { OffCornerSummary } from '../../../../shared/telemetry/lapComparison.ts'
import { countOf } from '../../../../shared/text.ts'
import { convertSpeed } from '../../../../shared/units.ts'
import type { AnalysedCorner } from '../analysis.ts'
import { formatSpeed, roundTo } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide } from '../lapVocabulary.ts'
import type { SideDriver } from '../tags.tsx'
import { summariseCornerBands } from './cornerRows.ts'
import type { FigureFormat } from './figures.tsx'
import { FigureRow, FigureTable } from './figures.tsx'

interface CornerTypeSummaryProps {
  readonly corners: readonly AnalysedCorner[]
  readonly straights: OffCornerSummary
  readonly lapTimeDelta: number
  readonly stillRunning: boolean
  readonly drivers: BySide<SideDriver>
  readonly format: FigureFormat
}

export function CornerTypeSummary(props: CornerTypeSummaryProps) {
  const { corners, straights, lapTimeDelta, stillRunning, drivers, format } = props
  // With a pit lane column, the last row's time is marked as including the pit lane, but its top
  // speeds are not muted.
  const { units, timeDecimals, pitLaneColumn } = format
  // With one decimal, two bands of 0.14 s and a lap delta of 0.3 s show 0.1 and 0.1 and leave 0.1.
  // Subtracting the unrounded bands would leave 0.02, shown as 0.0, and the column would add up to
  // 0.2.
  const bands = summariseCornerBands(corners)
  // The rest is worked out from the rounded figures, so that the column adds up to the lap's delta.
  const remainder = bands.reduce(
    (rest, { timeDelta }) => rest - roundTo(timeDelta, timeDecimals),
    roundTo(lapTimeDelta, timeDecimals),
  )
  // Without bins outside the corners there is no top speed to show: `FigureRow` then gets no
  // speeds and leaves those cells empty, but the time stays.
  const hasStraights = straights.bins > 0

  return (
    <FigureTable
      label="Corner types"
      leadingHeaders={<th>Corner type</th>}
      drivers={drivers}
      pitLaneColumn={pitLaneColumn}
    >
      {bands.map(({ band, ...summary }) => (
        <FigureRow
          key={band.key}
          speeds={bySide((side) => summary[`${side}Mean`])}
          timeDelta={summary.timeDelta}
          pitLane={corners.some(({ corner, pitLane }) => pitLane && corner.band === band.key)}
          format={format}
        >
          <td>
            <div className="parts">
              <Swatch color={band.colour} />
              <span>{band.label}</span>
              <small>{countOf(summary.corners, 'corner')}</small>
              <small>{describeRange(band, units)}</small>
            </div>
          </td>
        </FigureRow>
      ))}
      <FigureRow
        speeds={hasStraights ? bySide((side) => straights[`${side}TopSpeed`]) : undefined}
        timeDelta={remainder}
        pitLane={pitLaneColumn}
        pitLaneSpeeds={false}
        format={format}
      >
        <td>
          <div className="parts">
            <Swatch />
            <span className="secondary">Straights and everything else</span>
            {hasStraights && <small>top speed</small>}
          </div>
        </td>
      </FigureRow>
      {stillRunning && (
        <tr>
          <td colSpan={pitLaneColumn ? 6 : 5}>
            <small>A lap is still running, so this is the gap so far, not the final one.</small>
          </td>
        </tr>
      )}
    </FigureTable>
  )
}

/**
 * The width and height take effect because `.parts` is a flex container. Without a colour the
 * square is transparent but still takes its space, which keeps the labels aligned.
 */
function Swatch({ color }: { color?: string }) {
  return <span style={{ width: 10, height: 10, borderRadius: 2, backgroundColor: color }} />
}

function describeRange({ from: min, below: max }: CornerSpeedBand, units: Units): string {
  if (min === 0) return `under ${formatSpeed(max, units)}`
  if (!Number.isFinite(max)) return `over ${formatSpeed(min, units)}`
  // The unit is written once, after the upper bound: 100 to 200 km/h reads "62-124 mph" in British
  // units.
  return `${roundTo(convertSpeed(min, units))}-${formatSpeed(max, units)}`
}
