import TextField, { type TextFieldProps } from '@mui/material/TextField'
import { type KeyboardEvent, useState } from 'react'
import { parseSeconds } from '../../shared/players/syncOffsets.ts'
import { getLatencyStepSeconds } from '../players/shortcuts/steps.ts'

type OffsetInputProps = Omit<TextFieldProps, 'value' | 'onChange'> & {
  readonly value: number
  /** Called when the field is left after an edit, unless the text holds no number. */
  readonly onChange: (value: number) => unknown
}

/** A field for seconds with two decimals, which the arrow keys step through. */
export function OffsetInput({ value, onChange, ...props }: OffsetInputProps) {
  const [draft, setDraft] = useState<string>()
  const text = draft ?? value.toFixed(2)

  function handleKey(event: KeyboardEvent<HTMLInputElement>): void {
    if (event.key === 'Enter') {
      // The page has a use of its own for this key once the field has lost the focus.
      event.stopPropagation()
      event.currentTarget.blur()
    }
    const seconds = parseOffset(text)
    if (seconds === undefined || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return
    event.preventDefault()
    const step = getLatencyStepSeconds(event)
    setDraft((event.key === 'ArrowUp' ? seconds + step : seconds - step).toFixed(2))
  }

  async function commit(): Promise<void> {
    const seconds = parseOffset(draft ?? '')
    try {
      if (seconds !== undefined) await onChange(seconds)
    } finally {
      setDraft(undefined)
    }
  }

  return (
    <TextField
      size="small"
      sx={{ width: 100 }}
      {...props}
      value={text}
      onChange={(event) => setDraft(event.target.value)}
      onBlur={() => void commit()}
      slotProps={{
        htmlInput: { inputMode: 'numeric', 'aria-label': props.name, onKeyDown: handleKey },
      }}
    />
  )
}

function parseOffset(text: string): number | undefined {
  return parseSeconds(text.replace(',', '.').replace(/[^\d.-]/g, ''))
}
