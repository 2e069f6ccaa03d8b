/*
 * Lists the analysed corners in a table, one row each, comparing the two drivers' apex speeds and
 * the time between them. The shared `FigureTable` and `FigureRow` take the figures as props, while
 * this code supplies the leading columns: the turn, if known, and a description of the corner.
 */
import { alpha } from '@mui/material/styles'
import { MAX_GEAR } from '../../../../shared/liveTiming/carChannels.ts'
import type { CornerSpeedBand } from '../../../../shared/telemetry/detectCorners.ts'
import type { AnalysedCorner } from '../analysis.ts'
import { bandOf } from '../colors.ts'
import { formatDistance, ordinalGear } from '../format.ts'
import type { BySide } from '../lapVocabulary.ts'
import { bySide } from '../lapVocabulary.ts'
import type { SideDriver } from '../tags.tsx'
import type { FigureFormat } from './figures.tsx'
import { FigureRow, FigureTable } from './figures.tsx'

interface CornerTableProps {
  readonly corners: readonly AnalysedCorner[]
  readonly drivers: BySide<SideDriver>
  /** Maps the reference lap's own distances onto the charts' axis. */
  readonly distanceScale: number
  readonly format: FigureFormat
}

export function CornerTable({ corners, drivers, distanceScale, format }: CornerTableProps) {
  const { units } = format
  // One labelled corner is enough to add the turn column. The header and every row test this same
  // flag, so an unlabelled corner gets an empty cell and the columns stay lined up.
  const hasLabels = corners.some(({ label }) => label)
  const headers = (
    <>
      {hasLabels && <th style={{ width: 0 }}>Turn</th>}
      <th>Type</th>
    </>
  )

  return (
    <FigureTable
      label="Corners"
      leadingHeaders={headers}
      drivers={drivers}
      pitLaneColumn={format.pitLaneColumn}
    >
      {corners.map(({ corner, label, ...row }) => {
        // The gear is shown only if it rounds to a real forward gear: 2.6 becomes 3, while 0.4
        // becomes 0 and is left out.
        const gear = Math.round(corner.apexGear)
        // The side's name is part of the field's name, so `reference` reads `referenceApexSpeed`.
        // Renaming either the sides or those fields breaks this lookup.
        return (
          <FigureRow
            key={corner.number}
            speeds={bySide((side) => row[`${side}ApexSpeed`])}
            timeDelta={row.timeDelta}
            pitLane={row.pitLane}
            format={format}
          >
            {hasLabels && <td style={{ fontWeight: 700 }}>{label}</td>}
            <td>
              <div className="parts">
                <BandChip band={bandOf(corner.band)} />
                <small>{formatDistance(corner.apexDistance * distanceScale, units)}</small>
                {gear >= 1 && gear <= MAX_GEAR && <small>{ordinalGear(gear)}</small>}
                <small>
                  {corner.brakingDistance > 0
                    ? formatDistance(corner.brakingDistance, units)
                    : 'no'}{' '}
                  braking
                </small>
              </div>
            </td>
          </FigureRow>
        )
      })}
    </FigureTable>
  )
}

/**
 * Border and fill are the band's own colour at different opacities, so the table's background
 * shows through, and the text keeps the colour it inherits.
 */
function BandChip({ band: { label, colour } }: { band: CornerSpeedBand }) {
  const style = {
    width: 62,
    border: `1px solid ${alpha(colour, 0.5)}`,
    borderRadius: 4,
    backgroundColor: alpha(colour, 0.22),
    fontSize: 11,
    textAlign: 'center',
  } as const
  return <span style={style}>{label}</span>
}
