import type { Locator } from 'playwright-core'

/** A player's controls go away soon after the pointer has come to rest, but stay after the Tab key. */
export async function clickControl(
  control: Locator,
  button: 'left' | 'right' = 'left',
): Promise<void> {
  await control.page().keyboard.press('Tab')
  await control.click({ button })
}
