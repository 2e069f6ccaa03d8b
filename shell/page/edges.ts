import type { FromPage } from '../ipc/wire.ts'

/** Which edges a press holds: -1 for left or top, 1 for right or bottom, 0 for neither. */
export interface Edges {
  readonly x: number
  readonly y: number
}

export interface EdgeDrag {
  readonly edges: Edges
  /** Where the held edges belong on the screen. */
  readonly x: number
  readonly y: number
  /** Where the window's right and lower edges were at the press. */
  readonly right: number
  readonly bottom: number
}

const EDGE_WIDTH_PX = 5

/** Resizes the window by its edges, since a window manager does that only for the frames that it draws. */
export function resizeByEdges(send: (message: FromPage) => void): void {
  let held:
    | (Pick<EdgeDrag, 'edges' | 'right' | 'bottom'> & { offsetX: number; offsetY: number })
    | undefined
  const cursor = new CSSStyleSheet()
  let cursorRule = ''

  function showCursor({ x, y }: Edges): void {
    const name = x && y ? (x === y ? 'nwse' : 'nesw') : x ? 'ew' : 'ns'
    const rule = x || y ? `* { cursor: ${name}-resize !important }` : ''
    // Replacing the rule restyles the whole page, which mustn't happen at every move of the pointer.
    if (rule !== cursorRule) cursor.replaceSync(rule)
    cursorRule = rule
  }

  addEventListener(
    'pointerdown',
    (event) => {
      const edges = findEdges(event)
      // A finger that is lifted from an edge doesn't move before its next touch.
      held = undefined
      if (event.button !== 0 || (!edges.x && !edges.y)) return
      claim(event)
      document.documentElement.setPointerCapture(event.pointerId)
      held = {
        edges,
        right: screenX + outerWidth,
        bottom: screenY + outerHeight,
        offsetX: screenX + (edges.x > 0 ? outerWidth : 0) - event.screenX,
        offsetY: screenY + (edges.y > 0 ? outerHeight : 0) - event.screenY,
      }
    },
    true,
  )
  addEventListener(
    'pointermove',
    (event) => {
      if (held && event.buttons & 1) {
        claim(event)
        const { offsetX, offsetY, ...drag } = held
        send({
          type: 'resize',
          ...drag,
          x: event.screenX + offsetX,
          y: event.screenY + offsetY,
        })
        return
      }
      held = undefined
      if (!document.adoptedStyleSheets.includes(cursor)) document.adoptedStyleSheets.push(cursor)
      showCursor(event.buttons ? { x: 0, y: 0 } : findEdges(event))
    },
    true,
  )
}

/** Places on the screen count, because those in the page shrink and grow with its zoom. */
function findEdges(event: PointerEvent): Edges {
  if (outerWidth >= screen.width && outerHeight >= screen.height) return { x: 0, y: 0 }
  return {
    x: findEdge(event.screenX - screenX, outerWidth),
    y: findEdge(event.screenY - screenY, outerHeight),
  }
}

function findEdge(position: number, length: number): number {
  if (position < EDGE_WIDTH_PX) return -1
  return position >= length - EDGE_WIDTH_PX ? 1 : 0
}

/** Neither the page nor the mouse events that would follow see the press. */
function claim(event: PointerEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}
