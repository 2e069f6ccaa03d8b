import {
  type Announcements,
  type CollisionDetection,
  closestCenter,
  DndContext,
  type DragEndEvent,
  type KeyboardCoordinateGetter,
  KeyboardSensor,
  type Modifier,
  PointerSensor,
  rectIntersection,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import {
  arrayMove,
  hasSortableData,
  rectSortingStrategy,
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from '@dnd-kit/sortable'
import DragIndicatorIcon from '@mui/icons-material/DragIndicator'
import IconButton, { type IconButtonProps } from '@mui/material/IconButton'
import { type CSSProperties, Fragment, type ReactNode, useEffect, useState } from 'react'
import { useDeepEqualMemo } from './useDeepEqualMemo.ts'

interface SortableListProps<Item> {
  readonly items: readonly Item[]
  readonly getId: (item: Item) => UniqueIdentifier
  /** Called after a drop on another item. If it rejects, the list returns to the order of `items`. */
  readonly onReorder: (items: Item[]) => unknown
  /** Whether the items stand one below the other, or side by side in a row that wraps. */
  readonly flow?: 'column' | 'wrap'
  /** Renders one item, which calls `useSortableItem`. The list adds no element of its own. */
  readonly children: (item: Item, index: number) => ReactNode
}

/** A press that moves less than this is a click. */
const POINTER_OPTIONS = { activationConstraint: { distance: 3 } }
const KEYBOARD_OPTIONS = {
  column: { coordinateGetter: sortableKeyboardCoordinates },
  wrap: { coordinateGetter: stepThroughRow },
}
const ONLY_VERTICALLY: Modifier[] = [({ transform }) => ({ ...transform, x: 0 })]

/** Items that the user sorts by pointer or keyboard. A new order shows at once, until `items` changes. */
export function SortableList<Item>(props: SortableListProps<Item>) {
  const { getId, onReorder, flow = 'column', children } = props
  const items = useDeepEqualMemo(props.items)
  const [dropped, setDropped] = useState<{ from: readonly Item[]; to: readonly Item[] }>()
  const shown = dropped?.from === items ? dropped.to : items
  const ids = shown.map(getId)
  const sensors = useSensors(
    useSensor(PointerSensor, POINTER_OPTIONS),
    useSensor(KeyboardSensor, KEYBOARD_OPTIONS[flow]),
  )

  async function drop({ active, over }: DragEndEvent): Promise<void> {
    if (!over || over.id === active.id) return
    const sorted = arrayMove([...shown], ids.indexOf(active.id), ids.indexOf(over.id))
    setDropped({ from: items, to: sorted })
    try {
      await onReorder(sorted)
    } catch (error) {
      console.error("Couldn't store the new order", error)
      setDropped(undefined)
    }
  }

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={findClosestTouched}
      modifiers={flow === 'column' ? ONLY_VERTICALLY : undefined}
      accessibility={{ container: document.body, announcements: announcePositions(ids) }}
      onDragEnd={(event) => void drop(event)}
    >
      <SortableContext
        items={ids}
        strategy={flow === 'column' ? verticalListSortingStrategy : rectSortingStrategy}
      >
        {shown.map((item, index) => (
          <Fragment key={ids[index]}>{children(item, index)}</Fragment>
        ))}
      </SortableContext>
    </DndContext>
  )
}

/** Spread `itemProps` on the element that moves, and `handleProps` on the one that is grabbed. They may be the same. */
export function useSortableItem(id: UniqueIdentifier) {
  const { setNodeRef, attributes, listeners, transform, transition, isDragging } = useSortable({
    id,
  })
  useEffect(() => (isDragging ? keepEscapeFromDialogs() : undefined), [isDragging])

  const style: CSSProperties = {
    // The scale is left out, because items of different sizes would be squeezed.
    transform: transform ? `translate(${transform.x}px, ${transform.y}px)` : undefined,
    transition,
    zIndex: isDragging ? 1 : undefined,
  }
  return {
    itemProps: { ref: setNodeRef, style },
    handleProps: { ...attributes, ...listeners },
    isDragging,
  }
}

/** The usual handle of a sortable line. It takes `handleProps` and an `aria-label`. */
export function DragHandle(props: IconButtonProps) {
  return (
    <IconButton
      disableTouchRipple
      size="small"
      sx={{ cursor: 'grab', touchAction: 'none', '&[aria-pressed=true]': { cursor: 'grabbing' } }}
      {...props}
    >
      <DragIndicatorIcon fontSize="small" />
    </IconButton>
  )
}

/** An item that is dragged clear of the list is over nothing, so dropping it there changes nothing. */
const findClosestTouched: CollisionDetection = (drag) =>
  rectIntersection(drag).length > 0 ? closestCenter(drag) : []

/** Left and right go to the previous and the next item. The sorting kit would take the nearest, often a line away. */
function stepThroughRow(...[event, drag]: Parameters<KeyboardCoordinateGetter>) {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[event.code]
  const { active, over, collisionRect, droppableRects } = drag.context
  const current = over ?? active
  if (!step || !collisionRect || !hasSortableData(current))
    return sortableKeyboardCoordinates(event, drag)

  event.preventDefault()
  const { items, index } = current.data.current.sortable
  const target = droppableRects.get(items[index + step] ?? '')
  return target && { x: target.left + (target.width - collisionRect.width) / 2, y: target.top }
}

/** The sorting kit would read out ids, which mean nothing to a listener. */
function announcePositions(ids: readonly UniqueIdentifier[]): Announcements {
  const position = (id: UniqueIdentifier) => `position ${ids.indexOf(id) + 1} of ${ids.length}`
  return {
    onDragStart: ({ active }) => `Picked up at ${position(active.id)}.`,
    onDragOver: ({ over }) => (over ? `Over ${position(over.id)}.` : 'Outside the list.'),
    onDragEnd: ({ over }) => (over ? `Dropped at ${position(over.id)}.` : 'Nothing was moved.'),
    onDragCancel: () => 'Nothing was moved.',
  }
}

/** Escape cancels a drag. A dialog around the list would take the key first and close, so it goes straight to the document. */
function keepEscapeFromDialogs() {
  function redirect(event: KeyboardEvent): void {
    if (event.code !== 'Escape') return
    event.stopPropagation()
    document.dispatchEvent(new KeyboardEvent('keydown', { code: event.code }))
  }
  document.body.addEventListener('keydown', redirect, true)
  return () => document.body.removeEventListener('keydown', redirect, true)
}
