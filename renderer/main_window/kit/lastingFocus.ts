const CONTROLS = 'a, button'

/**
 * The ref of a list whose entries can go away together with the control that has the focus. The next entry's same
 * control gets it then, or that of the entry before. After the last entry it is the control beside the list, and if the
 * list goes as well, the page's heading.
 */
export function keepFocusInList(list: HTMLUListElement): () => void {
  let focused: HTMLElement | undefined
  function remember({ target }: FocusEvent): void {
    focused = target as HTMLElement
  }

  const observer = new MutationObserver((changes) => {
    if (!focused || document.activeElement !== document.body) return
    for (const { removedNodes, previousSibling, nextSibling } of changes) {
      const entry = [...removedNodes].find((node) => node.contains(focused ?? null))
      if (!entry) continue
      const neighbour = [nextSibling, previousSibling].find((node) => node?.isConnected)
      const controls = listControls(neighbour ?? list.parentElement)
      const next = controls[listControls(entry).indexOf(focused)] ?? controls[0]
      next?.focus()
      return
    }
  })
  observer.observe(list, { childList: true })
  list.addEventListener('focusin', remember)

  return () => {
    observer.disconnect()
    list.removeEventListener('focusin', remember)
    const heading = list.closest('main')?.querySelector('h1')
    if (heading && list.contains(document.activeElement)) focusPlace(heading)
  }
}

/** Focuses an element at which the Tab key doesn't stop. The key goes on from there. */
export function focusPlace(element: HTMLElement): void {
  element.tabIndex = -1
  element.focus()
}

function listControls(node: Node | null): HTMLElement[] {
  return node instanceof Element ? [...node.querySelectorAll<HTMLElement>(CONTROLS)] : []
}
