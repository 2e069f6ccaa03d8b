import { expect, test, vi } from 'vitest'
import { resizeByEdges } from './edges.ts'

test('only a touch that begins at an edge resizes the window', () => {
  vi.spyOn(screen, 'width', 'get').mockReturnValue(innerWidth + 1)
  const send = vi.fn()
  resizeByEdges(send)
  const touch = (type: string, x: number) =>
    dispatchEvent(new PointerEvent(type, { clientX: x, screenX: x, clientY: 90, buttons: 1 }))

  touch('pointerdown', 2)
  touch('pointermove', 60)
  touch('pointerdown', 300)
  touch('pointermove', 380)
  expect(send.mock.calls).toMatchObject([
    [{ type: 'resize', edges: { x: -1, y: 0 }, x: 58, right: innerWidth }],
  ])
})
