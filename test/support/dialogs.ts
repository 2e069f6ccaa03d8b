import type { Page } from 'playwright-core'

export interface Dialog {
  readonly page: Page
  readonly type: string | null
  readonly title: string
  readonly message: string
  readonly detail: string
  readonly buttons: readonly string[]
  /** Presses that button and waits until the dialog has closed. */
  choose(button: string): Promise<void>
}

export async function readDialog(page: Page): Promise<Dialog> {
  await page.locator('body[data-ready]').waitFor()
  return {
    page,
    type: await page.getByRole('alertdialog').getAttribute('data-type'),
    title: await page.title(),
    message: (await page.locator('h1').textContent()) ?? '',
    detail: (await page.locator('p').textContent()) ?? '',
    buttons: await page.getByRole('button').allTextContents(),
    choose: (name) =>
      closingAllowed(page, page.getByRole('button', { name, exact: true }).click(), true),
  }
}

/** The labels of the open context menu's innermost panel, a checked one with "✓ " before it. */
export async function readContextMenu(page: Page): Promise<string[]> {
  const items = innermostMenu(page).locator('[role^=menuitem]')
  await items.first().waitFor()
  return items.evaluateAll((all) =>
    all.map((item) => `${item.ariaChecked === 'true' ? '✓ ' : ''}${item.ariaLabel}`),
  )
}

/** Clicks through the open context menu and its submenus. Labels are given without "&". */
export async function chooseFromContextMenu(page: Page, ...labels: string[]): Promise<void> {
  for (const label of labels) {
    await closingAllowed(
      page,
      innermostMenu(page).getByLabel(label, { exact: true }).first().click(),
    )
  }
}

function innermostMenu(page: Page) {
  return page.locator('shell-menu [role=menu]').last()
}

/** A click may close its window before it has been acknowledged. */
async function closingAllowed(page: Page, click: Promise<void>, mustClose = false): Promise<void> {
  await click.catch((error) => {
    if (!page.isClosed() && !/has been closed/.test(String(error))) throw error
  })
  if (mustClose && !page.isClosed()) await page.waitForEvent('close')
}
