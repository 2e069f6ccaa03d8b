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
    if (isBusy || !(element instanceof HTMLElement)) return
    focusedBefore.current = null
    // The browser, or a dialog's focus trap, has moved the focus to something around the button.
    // The user may have scrolled on while the action ran, and stays there.
    if (document.activeElement?.contains(element)) element.focus({ preventScroll: true })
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
