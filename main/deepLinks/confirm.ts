import { showMessageBox } from '../windows/messageBox.ts'

interface Question {
  readonly title: string
  readonly message: string
  readonly detail?: string
  readonly confirmLabel: string
}

// Texts from outside mustn't push the real question out of sight.
const MAX_TEXT_LENGTH = 300
const MAX_TEXT_LINES = 5
const LINE_BREAK = /\r\n|[\n\v\f\r\u0085\u2028\u2029]/

/** Asks before a link changes anything. */
export async function confirm({ confirmLabel, ...texts }: Question): Promise<boolean> {
  const { response } = await showMessageBox({
    ...texts,
    type: 'question',
    buttons: [confirmLabel, 'Cancel'],
    defaultId: 0,
    // Left to the shell, Escape would press the first button if a link labelled it "No".
    cancelId: 1,
  })
  return response === 0
}

/** A text that a link wants shown in a dialog, cut to size; empty if the link has none. */
export function readText(link: URL, parameter: string): string {
  return cutToSize(link.searchParams.get(parameter) ?? '')
}

export function cutToSize(text: string): string {
  const lines = text.split(LINE_BREAK, MAX_TEXT_LINES)
  return [...lines.join('\n')].slice(0, MAX_TEXT_LENGTH).join('')
}
