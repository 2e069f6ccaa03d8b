/*
 * Draws a driver's plate as an SVG that can stand alone or sit inside another drawing. All
 * measures derive from the height and the lengths of the texts, and are worked out in one function
 * that charts can call too, so the room they reserve matches what is drawn. The outer rectangle
 * has the team's colour, and a second shape on top of it carries the code.
 */
import { useTheme } from '@mui/material/styles'
import { memo } from 'react'
import { isReadableColor } from '../../main_window/kit/contrast.ts'
import { DISPLAY_FONT } from '../../main_window/kit/theme.ts'

interface DriverTagProps {
  readonly tla: string
  readonly driverNumber?: string
  readonly color: string
  readonly height?: number
  /** The top left corner, for a tag inside another drawing. */
  readonly x?: number
  readonly y?: number
}

const DEFAULT_HEIGHT_PX = 18

/** A driver's plate: the car number on the team's colour, and the code beside it. */
export const DriverTag = memo(function DriverTag({
  tla,
  driverNumber,
  color,
  height = DEFAULT_HEIGHT_PX,
  x,
  y,
}: DriverTagProps) {
  const { palette } = useTheme()
  // Used twice: as the colour of the number on the team's colour, and as the ground behind the
  // code, which is itself written in the team's colour. The two parts are therefore inversions of
  // each other.
  const ink = isReadableColor(color) ? palette.getContrastText(color) : palette.background.paper
  const metrics = driverTagMetrics(tla, driverNumber, height)
  const { width, border, numberWidth } = metrics

  const [right, bottom] = [width - border, height - border]
  // Without a number, the border goes all the way round.
  const left = Math.max(numberWidth, border)
  // Capped so that the corner fits the plate's width and both right-hand corners fit its height.
  // At the default height the caps are far off and the radius stays 1.6.
  const radius = Math.min(metrics.plateRadius, right - left, (bottom - border) / 2)
  const corner = `a${radius} ${radius} 0 0 1`
  // Runs clockwise from the top left. Only the right-hand corners are round; the left edge is
  // straight, as it adjoins the number.
  const plate =
    `M${left} ${border}H${right - radius}${corner} ${radius} ${radius}` +
    `V${bottom - radius}${corner} ${-radius} ${radius}H${left}Z`

  return (
    <svg
      role="img"
      aria-label={driverNumber ? `${tla}, car ${driverNumber}` : tla}
      x={x}
      y={y}
      width={width}
      height={height}
      fontFamily={DISPLAY_FONT}
      fontSize={metrics.fontSize}
      fontWeight={800}
      textAnchor="middle"
      style={{ flex: 'none', fontVariantNumeric: 'tabular-nums lining-nums' }}
    >
      <rect width={width} height={height} rx={metrics.radius} fill={color} />
      <path d={plate} fill={ink} />
      {driverNumber && (
        <text x={metrics.numberCentre} y={height / 2} dy="0.35em" fill={ink}>
          {driverNumber}
        </text>
      )}
      <text x={metrics.codeCentre} y={height / 2} dy="0.35em" fill={color}>
        {tla}
      </text>
    </svg>
  )
})

/** The plate's measures in pixels, for a chart that has to make room for it. */
export function driverTagMetrics(tla: string, driverNumber?: string, height = DEFAULT_HEIGHT_PX) {
  // At the default height of 18, the border is 2 and the font size 12.24. A two-digit number then
  // takes about 22.4 pixels and a three-letter code 37.8, border included, which makes the tag
  // about 60.2 wide.
  const border = Math.max(1, Math.round(0.125 * height))
  const fontSize = 0.68 * height
  const radius = 0.2 * height
  const textWidth = (characters: number, widthPerEm: number) =>
    characters * fontSize * widthPerEm + 0.4 * height
  // A single digit gets the room of two, so that tags with either line up. Without a number this
  // part has no width at all.
  const numberWidth = driverNumber ? textWidth(Math.max(2, driverNumber.length), 0.62) : 0
  const codeWidth = textWidth(Math.max(3, tla.length), 0.78) + border
  return {
    border,
    fontSize,
    radius,
    plateRadius: Math.max(0, radius - border),
    numberWidth,
    width: numberWidth + codeWidth,
    numberCentre: numberWidth / 2,
    codeCentre: (Math.max(numberWidth, border) + numberWidth + codeWidth - border) / 2,
  }
}
