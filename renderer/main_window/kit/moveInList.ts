import type { KeyboardEvent } from 'react'

/**
 * The key handler of a long list that is a single stop of the Tab key. Up, Down, Home and End move between the items
 * that match `selector`, and Enter or Space clicks the item. Give the first item `tabIndex={0}` and the others -1.
 */
export function moveInList(selector: string) {
  return (event: KeyboardEvent<HTMLElement>): void => {
    const { key, target, currentTarget } = event
    const items = [...currentTarget.querySelectorAll<HTMLElement>(selector)]
    const index = items.findIndex((item) => item.contains(target as Element))
    // React also passes on the keys pressed in an item's popover, which is elsewhere in the document.
    if (index < 0) return
    const next = { ArrowUp: index - 1, ArrowDown: index + 1, Home: 0, End: items.length - 1 }[key]
    if (next !== undefined) items[next]?.focus()
    else if ((key === 'Enter' || key === ' ') && target === items[index]) items[index]?.click()
    else return
    event.preventDefault()
  }
}
