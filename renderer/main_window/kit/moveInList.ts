import type { KeyboardEvent } from 'react'

const KEYS_DOWNWARDS = ['ArrowUp', 'ArrowDown'] as const
export const KEYS_SIDEWAYS = ['ArrowLeft', 'ArrowRight'] as const

/**
 * The key handler of a long list that is a single stop of the Tab key. The arrow keys, Home and End move between the
 * items that match `selector`, and Enter or Space clicks the item. In a list that runs downwards, Right goes on to the
 * item's own button, and Left comes back. Give the first item `tabIndex={0}`, and -1 to the others and to all buttons.
 */
export function moveInList(
  selector: string,
  [back, forth]: readonly [back: string, forth: string] = KEYS_DOWNWARDS,
) {
  return (event: KeyboardEvent<HTMLElement>): void => {
    const { key, target, currentTarget } = event
    const items = [...currentTarget.querySelectorAll<HTMLElement>(selector)]
    const index = items.findIndex((item) => item.contains(target as Element))
    // React also passes on the keys pressed in an item's popover, which is elsewhere in the document.
    if (index < 0) return
    const item = items[index]
    const isInside = target !== item
    const next: Readonly<Record<string, HTMLElement | null | undefined>> = {
      ArrowRight: isInside ? undefined : item?.querySelector('button'),
      ArrowLeft: isInside ? item : undefined,
      [back]: items[index - 1] ?? item,
      [forth]: items[index + 1] ?? item,
      Home: items[0],
      End: items.at(-1),
    }
    if (next[key]) next[key].focus()
    else if ((key === 'Enter' || key === ' ') && !isInside) item?.click()
    else return
    event.preventDefault()
  }
}
