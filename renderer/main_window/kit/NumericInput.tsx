import OutlinedInput, { type OutlinedInputProps } from '@mui/material/OutlinedInput'
import { type KeyboardEvent, useState } from 'react'

interface NumericInputProps extends Omit<OutlinedInputProps, 'value' | 'onChange'> {
  readonly value: number
  /** Called when the field is left after an edit, unless it was left empty. */
  readonly onChange: (value: number) => void
}

/** A field for a whole number from 0 up, such as milliseconds, that the arrow keys step through. */
export function NumericInput({ value, onChange, ...props }: NumericInputProps) {
  const [draft, setDraft] = useState<string>()
  const text = draft ?? String(value)

  function handleKey(event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>): void {
    if (event.key === 'Enter') event.currentTarget.blur()
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    event.preventDefault()
    const change = event.key === 'ArrowUp' ? stepOf(event) : -stepOf(event)
    setDraft(String(Math.max(Number(text) + change, 0)))
  }

  function commit(): void {
    if (draft) onChange(Number(draft))
    setDraft(undefined)
  }

  return (
    <OutlinedInput
      {...props}
      value={text}
      onChange={(event) => setDraft(event.target.value.replace(/\D/g, ''))}
      onBlur={commit}
      slotProps={{ input: { inputMode: 'numeric', maxLength: 9, onKeyDown: handleKey } }}
    />
  )
}

function stepOf({ shiftKey, altKey, ctrlKey, metaKey }: KeyboardEvent): number {
  if (shiftKey) return 100
  if (altKey) return 20
  return ctrlKey || metaKey ? 500 : 1000
}
