/*
 * Turns shapes and texts into ASS events and joins them into one script. Shapes all end in
 * `polygon`, which, like `text`, puts its colour and position into override tags ahead of the
 * content. `writeScript` then gives the marks of each `Shown` their time span. Coordinates are
 * those of `CANVAS` throughout.
 */
import { type Area, CANVAS } from './clockLayout.ts'

// ffmpeg has no vector graphics but those of its subtitle renderer, so pictures are written as
// ASS scripts. A mark is the text of one event in such a script.
export type Mark = string
export type Point = readonly [x: number, y: number]

export interface Shown {
  readonly marks: readonly Mark[]
  readonly fromSeconds: number
  readonly toSeconds: number
}

/** Colours are "RRGGBB". */
export function polygon(points: readonly Point[], colour: string, opacity = 1): Mark {
  const [first, ...others] = points.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`)
  // Position 0,0 with the style's top-left alignment makes the points canvas coordinates. `\p1`
  // switches to drawing, where "m" moves to the first point and "l" draws lines through the
  // others.
  return `{\\pos(0,0)${paint(colour, opacity)}\\p1}m ${first} l ${others.join(' ')}`
}

export function rectangle({ x, y, width, height }: Area, colour: string, opacity = 1): Mark {
  return polygon(
    [
      [x, y],
      [x + width, y],
      [x + width, y + height],
      [x, y + height],
    ],
    colour,
    opacity,
  )
}

/**
 * `radius` must not exceed half the shorter side, or the corner centres change places.
 */
export function roundedRectangle(area: Area, radius: number, colour: string, opacity = 1): Mark {
  const [left, right] = [area.x + radius, area.x + area.width - radius]
  const [top, bottom] = [area.y + radius, area.y + area.height - radius]
  const centres: Point[] = [
    [right, bottom],
    [left, bottom],
    [left, top],
    [right, top],
  ]
  const points = centres.flatMap(([x, y], corner) =>
    Array.from({ length: 9 }, (_, step): Point => {
      // Each corner is a quarter turn in 8 steps. As y grows downwards, corner 0 sweeps from right
      // to bottom, so `centres` must start at the bottom right and go on clockwise.
      const angle = ((corner + step / 8) * Math.PI) / 2
      return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]
    }),
  )
  return polygon(points, colour, opacity)
}

export interface TextStyle {
  /** The middle of the text's left edge, or its centre. */
  readonly at: Point
  readonly isCentred?: boolean
  readonly size: number
  readonly spacing?: number
  readonly colour: string
}

export function text(words: string, style: TextStyle): Mark {
  const { at, isCentred, size, spacing = 0, colour } = style
  // Overrides the style's alignment: 5 is the centre, 4 the middle of the left edge.
  const place = `\\an${isCentred ? 5 : 4}\\pos(${at.join(',')})`
  return `{${place}\\fs${size}\\fsp${spacing}${paint(colour, 1)}}${words}`
}

/** `from` at a share of 0, `to` at 1. */
export function mixColours(from: string, to: string, share: number): string {
  const target = Buffer.from(to, 'hex')
  // Bytes drop fractions: halfway from "000000" to "ffffff" is 127.5, stored as 127, which gives
  // "7f7f7f".
  const mixed = Buffer.from(from, 'hex').map(
    (value, channel) => value + (target.readUInt8(channel) - value) * share,
  )
  return Buffer.from(mixed).toString('hex')
}

/** Later marks cover earlier ones. */
export function writeScript(shown: readonly Shown[]): string {
  // All events share layer 0, so their order in the script decides what covers what.
  const events = shown.flatMap(({ marks, fromSeconds, toSeconds }) =>
    marks.map((mark) => `Dialogue: 0,${stamp(fromSeconds)},${stamp(toSeconds)},Plain,${mark}`),
  )
  return [
    '[Script Info]',
    'ScriptType: v4.00+',
    `PlayResX: ${CANVAS.width}`,
    `PlayResY: ${CANVAS.height}`,
    '[V4+ Styles]',
    'Format: Name, Fontname, Fontsize, Bold, ScaleX, ScaleY, Outline, Shadow, Alignment',
    'Style: Plain,DejaVu Sans,20,1,100,100,0,0,7',
    '[Events]',
    'Format: Layer, Start, End, Style, Text',
    ...events,
    '',
  ].join('\n')
}

function paint(colour: string, opacity: number): string {
  // ASS puts blue first, so "F5A623" becomes "23a6f5".
  const blueFirst = Buffer.from(colour, 'hex').reverse().toString('hex')
  // ASS counts transparency, not opacity: 1 gives "0", 0.5 gives "80" and 0 gives "ff".
  const transparency = Math.round((1 - opacity) * 255).toString(16)
  return `\\c&H${blueFirst}&\\alpha&H${transparency}&`
}

/**
 * Hours and minutes stay zero, so the seconds carry the whole time: 7.04 gives "0:00:07.04".
 */
function stamp(seconds: number): string {
  return `0:00:${seconds.toFixed(2).padStart(5, '0')}`
}
