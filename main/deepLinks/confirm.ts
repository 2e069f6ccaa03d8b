import { dialog } from 'electron'

interface Question {
  readonly title: string
  readonly message: string
  readonly detail?: string
  readonly confirmLabel: string
}

/** Asks before a link changes anything. */
export async function confirm({ confirmLabel, ...texts }: Question): Promise<boolean> {
  const { response } = await dialog.showMessageBox({
    ...texts,
    type: 'question',
    buttons: [confirmLabel, 'Cancel'],
    defaultId: 0,
    // Left to the shell, Escape would press the first button if a link labelled it "No".
    cancelId: 1,
  })
  return response === 0
}
