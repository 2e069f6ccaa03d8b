/*
 * Draws a small, fixed section of the Circle of Doom to show how one colour customisation would
 * look. The entry is applied to the palette of the current theme mode, and the ring's own drawing
 * components take their colours from the result. Angles, lap count and captions are constants, so
 * the picture varies with the entry and the theme alone.
 */
import { useTheme } from '@mui/material/styles'
import type { ColorCustomization } from '../../../../shared/config/colorCustomizations.ts'
import {
  applyCircleOfDoomColorCustomizations,
  circleOfDoomPaletteForMode,
  getPitWindowColor,
} from '../../../components/circle-of-doom/palette.ts'
import {
  CarDot,
  CornerTick,
  PitWindowBand,
  Ring,
  RingText,
  ringPoint,
  SectorTick,
  StartFinishMark,
} from '../../../components/circle-of-doom/ring.tsx'

/**
 * These angles lie within the drawn arc of -47 to 47 and keep clear of the pit window band, from
 * -25 to -11, and of the sector ticks at -34 and 18.
 */
const CORNER_ANGLES = [-40, 8, 13]
const CAR = ringPoint(30)

/** The top of the ring, with one of everything that can be coloured. */
export function CircleOfDoomPreview({ entry }: { entry: ColorCustomization }) {
  const { mode, divider } = useTheme().palette
  // The pit window's colour isn't read from this palette; `getPitWindowColor` gets the entry
  // separately.
  const palette = applyCircleOfDoomColorCustomizations(circleOfDoomPaletteForMode(mode), [entry])
  // The ring's origin is moved to y 132, which is 60 below the lower edge of the 72 high picture,
  // so the upper arc is what remains in view.
  return (
    <svg
      width={160}
      height={72}
      role="img"
      aria-label="Circle of Doom preview"
      style={{ userSelect: 'none' }}
    >
      <rect x={0.5} y={0.5} width={159} height={71} rx={6} fill={palette.canvas} stroke={divider} />
      <g transform="translate(80 132)">
        <Ring palette={palette} fromAngle={-47} toAngle={47} />
        <PitWindowBand color={getPitWindowColor([entry])} fromAngle={-25} toAngle={-11} />
        {CORNER_ANGLES.map((angle) => (
          <CornerTick key={angle} palette={palette} angle={angle} />
        ))}
        <SectorTick palette={palette} angle={-34} label="S1" />
        <SectorTick palette={palette} angle={18} label="S2" />
        <StartFinishMark palette={palette} />
        <g transform={`translate(${CAR.x} ${CAR.y})`}>
          <CarDot palette={palette} color="#e10600" isPicked />
        </g>
      </g>
      <RingText x={80} y={43} fontSize={16} fontWeight={700} fill={palette.headline}>
        14/58
      </RingText>
      <RingText x={80} y={55} fontSize={7} fill={palette.readout}>
        Reference lap
      </RingText>
      <RingText x={80} y={64.5} fontSize={6} fill={palette.readoutFaint}>
        Avg. of last 5 green laps
      </RingText>
    </svg>
  )
}
