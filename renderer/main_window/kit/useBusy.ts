import { useEffect, useRef, useState } from 'react'

/**
 * Whether an action started through `run` is still under way. However it ends, that ends too.
 *
 * A button that is disabled meanwhile gets the focus back afterwards.
 */
export function useBusy() {
  const [isBusy, setIsBusy] = useState(false)
  const focusedBefore = useRef<Element>(null)

  useEffect(() => {
    const element = focusedBefore.current
    if (isBusy) {
      // A button that isn't disabled keeps the focus by itself, until the user moves on.
      if (!element?.matches(':disabled')) focusedBefore.current = null
      return
    }
    focusedBefore.current = null
    // The browser, or a dialog's focus trap, has moved the focus to something around the button.
    if (element instanceof HTMLElement && document.activeElement?.contains(element)) {
      // The user may have scrolled elsewhere while the action ran.
      element.focus({ preventScroll: true })
    }
  }, [isBusy])

  async function run(
    action: () => Promise<unknown>,
    onFailure: (error: unknown) => void,
  ): Promise<void> {
    focusedBefore.current = document.activeElement
    setIsBusy(true)
    try {
      await action()
    } catch (error) {
      onFailure(error)
    } finally {
      setIsBusy(false)
    }
  }
  return [isBusy, run] as const
}
