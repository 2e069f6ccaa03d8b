import { useLayoutEffect, useRef } from 'react'
import type { Room } from '../fieldProps.ts'

const MIN_ZOOM = 0.85
const MAX_ZOOM = 2

/**
 * Sets the table's `--zoom` so that it fills its room: a large window is read from further away.
 * It is measured only when the room, the columns or the number of rows change, never for a value.
 */
export function useTableZoom({ width, height }: Room, columns: unknown, rowCount: number) {
  const ref = useRef<HTMLTableElement>(null)

  useLayoutEffect(() => {
    function fit(): void {
      const table = ref.current
      const filler = table?.querySelector<HTMLElement>('th:last-of-type')
      if (!table || !filler) return
      table.style.setProperty('--zoom', '1')
      const widthZoom = width / filler.offsetLeft
      // Rows may be scrolled to, but are never made smaller to fit.
      const heightZoom = Math.max(height / table.offsetHeight, 1)
      const zoom = Math.max(Math.min(widthZoom * 0.98, heightZoom, MAX_ZOOM), MIN_ZOOM)
      table.style.setProperty('--zoom', zoom.toFixed(2))
    }
    fit()
    document.fonts?.addEventListener('loadingdone', fit)
    return () => document.fonts?.removeEventListener('loadingdone', fit)
  }, [width, height, columns, rowCount])

  return ref
}
