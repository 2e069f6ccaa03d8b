/** A click handler for what must not happen twice when the user double-clicks. */
export function onFirstClick(act: () => void) {
  return ({ detail: clickCount }: { readonly detail: number }): void => {
    if (clickCount < 2) act()
  }
}
