import { useLayoutEffect, useRef } from 'react'

/** The part of the window that the cars may fill, in pixels. */
export interface Room {
  readonly width: number
  readonly height: number
}

const MIN_ZOOM = 0.85
const MAX_ZOOM = 2
const MIN_ROW_HEIGHT_PX = 30
const MAX_ROW_HEIGHT_PX = 38
/** Leaves room for a scrollbar and for rounding. */
const USABLE_WIDTH = 0.98

/**
 * Sets the table's `--zoom` and `--row-height` so that it fills its room: a large window is read from
 * further away. It measures when the room, the columns or the number of rows change, never for a value.
 */
export function useTableFit({ width, height }: Room, columns: unknown, rowCount: number) {
  const ref = useRef<HTMLTableElement>(null)

  useLayoutEffect(() => {
    const fit = () => ref.current && fitTable(ref.current, { width, height }, rowCount)
    fit()
    document.fonts?.addEventListener('loadingdone', fit)
    return () => document.fonts?.removeEventListener('loadingdone', fit)
  }, [width, height, columns, rowCount])

  return ref
}

function fitTable(table: HTMLTableElement, room: Room, rowCount: number): void {
  function apply(zoom: number, rowHeightPx: number): void {
    table.style.setProperty('--zoom', zoom.toFixed(2))
    table.style.setProperty('--row-height', `${Math.floor(rowHeightPx)}px`)
  }

  apply(1, MIN_ROW_HEIGHT_PX)
  const width = table.querySelector<HTMLElement>('th:last-of-type')?.offsetLeft
  const height = table.offsetHeight
  if (!width || rowCount === 0) return

  // Rows may be scrolled to, but are never made smaller to fit the height.
  const heightZoom = Math.max(room.height / height, 1)
  const zoom = Math.max(
    Math.min((USABLE_WIDTH * room.width) / width, heightZoom, MAX_ZOOM),
    MIN_ZOOM,
  )
  const sparePx = Math.max(room.height / zoom - height, 0)
  apply(zoom, Math.min(MIN_ROW_HEIGHT_PX + sparePx / rowCount, MAX_ROW_HEIGHT_PX))
}
