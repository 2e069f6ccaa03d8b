import { range } from '../../session/lists.ts'
import { FRAMES_PER_SECOND, LOOP_SECONDS, SEGMENT_SECONDS } from '../loop.ts'
import { CANVAS, FRAME_BAR, FRAME_CELL_WIDTH, SECOND_SQUARES } from './clockLayout.ts'
import { type Mark, rectangle, roundedRectangle, type Shown, text, writeScript } from './drawing.ts'
import { drawCarAhead, drawLandscape, drawOwnCar, drawRoadMarkings } from './scenery.ts'

/** What sets one feed's picture apart from the others. */
export interface Look {
  readonly heading: string
  readonly caption: string
  /** "RRGGBB". */
  readonly colour: string
  readonly isOnBoard: boolean
}

const LIGHT = 'ffffff'
const DARK = '232838'
const MUTED = 'aab1c8'
const CENTRE_X = CANVAS.width / 2

/** The script of all that stands still; it is drawn once for a segment. */
export function writeBackdropScript({ heading, caption, colour, isOnBoard }: Look): string {
  const marks = [
    ...drawLandscape(colour),
    ...(isOnBoard ? drawOwnCar(colour) : drawCarAhead(colour)),
    roundedRectangle({ x: 460, y: 84, width: 360, height: 272 }, 22, '070a18', 0.82),
    text('SESSION CLOCK', {
      at: [CENTRE_X, 114],
      isCentred: true,
      size: 20,
      spacing: 5,
      colour: MUTED,
    }),
    ...SECOND_SQUARES.map((square) => roundedRectangle(square, 6, DARK)),
    rectangle(FRAME_BAR, DARK),
    rectangle({ x: 44, y: 124, width: 8, height: 76 }, colour),
    text(heading, { at: [68, 146], size: Math.min(44, 600 / heading.length), colour: LIGHT }),
    text(caption, { at: [68, 184], size: Math.min(24, 680 / caption.length), colour: MUTED }),
  ]
  return writeScript([{ marks, fromSeconds: 0, toSeconds: SEGMENT_SECONDS }])
}

/** The script of what moves in the segment that begins at `firstFrame` of the loop. */
export function writeMotionScript(firstFrame: number): string {
  const frameCount = SEGMENT_SECONDS * FRAMES_PER_SECOND
  // A segment that begins in the middle of a second ends in the middle of one more.
  const seconds = range(SEGMENT_SECONDS + 1).map((index) => {
    const second = Math.floor(firstFrame / FRAMES_PER_SECOND) + index
    const marks = drawSecond(second % LOOP_SECONDS)
    return show(marks, second * FRAMES_PER_SECOND - firstFrame, FRAMES_PER_SECOND)
  })
  const frames = range(frameCount).map((index) => {
    const frame = (firstFrame + index) % frameCount
    const width = (frame % FRAMES_PER_SECOND) * FRAME_CELL_WIDTH
    const bar = rectangle({ ...FRAME_BAR, width }, LIGHT)
    return show([...drawRoadMarkings(frame / FRAMES_PER_SECOND), bar], index, 1)
  })
  return writeScript([...seconds, ...frames])
}

/** Half a frame early, so that rounding can't move a mark into a neighbouring frame. */
function show(marks: readonly Mark[], firstFrame: number, frameCount: number): Shown {
  return {
    marks,
    fromSeconds: Math.max(0, firstFrame - 0.5) / FRAMES_PER_SECOND,
    toSeconds: (firstFrame + frameCount - 0.5) / FRAMES_PER_SECOND,
  }
}

function drawSecond(second: number): Mark[] {
  const digits = String(second).padStart(2, '0')
  const ones = SECOND_SQUARES.filter(
    (_, index) => (second >> (SECOND_SQUARES.length - 1 - index)) & 1,
  )
  return [
    text(`:${digits}`, { at: [CENTRE_X - 8, 192], isCentred: true, size: 164, colour: LIGHT }),
    ...ones.map((square) => roundedRectangle(square, 6, LIGHT)),
  ]
}
