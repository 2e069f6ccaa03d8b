import { useState } from 'react'

/** Whether an action started through `run` is still under way. However it ends, that ends too. */
export function useBusy() {
  const [isBusy, setIsBusy] = useState(false)

  async function run(
    action: () => Promise<unknown>,
    onFailure: (error: unknown) => void,
  ): Promise<void> {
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
