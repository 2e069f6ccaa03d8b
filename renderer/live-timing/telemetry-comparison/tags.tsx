import { DriverTag } from '../../components/drivers/DriverTag.tsx'
import { Label } from '../../main_window/kit/Label.tsx'
import type { Side } from './lapVocabulary.ts'

/** How tables and the readout name a lap. `lap` is set only when both laps are one driver's. */
export interface SideDriver {
  readonly tla: string
  readonly driverNumber: string
  readonly color: string
  readonly lap?: number
}

/** The reference lap is dashed wherever it is drawn. */
export const REFERENCE_DASH = '4,3'

const TAG_STYLE = { display: 'inline-flex', alignItems: 'center', gap: 4, fontSize: 12 }

export function LapDriverTag({ driver: { lap, ...plate } }: { driver: SideDriver }) {
  return (
    <span style={TAG_STYLE}>
      <DriverTag {...plate} />
      {lap !== undefined && <b>L{lap}</b>}
    </span>
  )
}

export function PitLaneChip({ color }: { color: string }) {
  return (
    <Label size="small" customColor={color}>
      Pit lane
    </Label>
  )
}

export function LineSample({ side, color, width }: { side: Side; color: string; width: number }) {
  const dash = side === 'reference' ? REFERENCE_DASH : undefined
  return (
    <svg aria-hidden width={width} height={3} style={{ flex: 'none' }}>
      <line x2={width} y1={1.5} y2={1.5} stroke={color} strokeWidth={3} strokeDasharray={dash} />
    </svg>
  )
}
