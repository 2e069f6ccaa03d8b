/*
 * Checks that dragging from a window edge reports screen positions whatever the page's zoom.
 */
import { expect, test, vi } from 'vitest'
import { resizeByEdges } from './edges.ts'

test('only a touch that begins at an edge resizes the window, by as much as it moves at any zoom', () => {
  const zoom = 1.5
  vi.stubGlobal('screenX', 40)
  vi.stubGlobal('innerWidth', outerWidth / zoom)
  vi.spyOn(screen, 'width', 'get').mockReturnValue(outerWidth + 1)
  const send = vi.fn()
  resizeByEdges(send)
  const touch = (type: string, x: number) =>
    dispatchEvent(
      new PointerEvent(type, { clientX: x / zoom, screenX: 40 + x, screenY: 90, buttons: 1 }),
    )

  touch('pointerdown', 2)
  touch('pointermove', 60)
  touch('pointerdown', 300)
  touch('pointermove', 380)
  // The press at 42 is 2 pixels inside the left edge at 40, so moving to 100 puts the edge at 98.
  // The press at 300 holds no edge and sends nothing.
  expect(send.mock.calls).toMatchObject([
    [{ type: 'resize', edges: { x: -1, y: 0 }, x: 98, right: 40 + outerWidth }],
  ])
})
