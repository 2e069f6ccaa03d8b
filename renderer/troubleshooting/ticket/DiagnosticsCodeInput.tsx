/*
 * Shows a code as a row of single-character inputs, while the parent holds the code as one string.
 * Each edit, whether typed, deleted or pasted, becomes a change of that string, and the cells are
 * drawn from it again. As cell `index` shows the character at `index`, the filled cells always
 * come first. Focus is moved by hand after an edit.
 */
import Stack from '@mui/material/Stack'
import { styled } from '@mui/material/styles'
import {
  type ChangeEvent,
  type ClipboardEvent,
  Fragment,
  type KeyboardEvent,
  type SetStateAction,
  useRef,
} from 'react'

interface DiagnosticsCodeInputProps {
  length: number
  /** Drawn after every third cell. */
  separator: string
  value: string
  /**
   * Takes an updater function too, which `replaceAt` uses to build on the latest code.
   */
  onChange: (change: SetStateAction<string>) => void
}

const GROUP_SIZE = 3
/**
 * White space and every kind of Unicode dash, so a code copied with typographic dashes works too.
 */
const SEPARATORS = /[\s\p{Pd}]/gu
const IGNORED_KEYS = ['ArrowUp', 'ArrowDown', ' ', '-']

const Cell = styled('input')(({ theme }) => ({
  width: 40,
  minWidth: 0,
  padding: theme.spacing(1.25, 0),
  border: `1px solid ${theme.palette.action.disabled}`,
  borderRadius: theme.shape.borderRadius,
  background: theme.palette.background.paper,
  color: theme.palette.text.primary,
  font: '600 20px monospace',
  textAlign: 'center',
  '&:focus': { outline: `2px solid ${theme.palette.primary.main}`, outlineOffset: -1 },
}))

/** One cell for each character of a code. The code never has gaps, blanks or hyphens. */
export function DiagnosticsCodeInput({
  length,
  separator,
  value,
  onChange,
}: DiagnosticsCodeInputProps) {
  const rowRef = useRef<HTMLDivElement>(null)

  // An index outside the row finds no cell and does nothing, so callers needn't check the ends.
  // Selecting the content lets the next character replace it.
  function focusCell(index: number): void {
    const cell = rowRef.current?.querySelectorAll('input')[index]
    cell?.focus()
    cell?.select()
  }

  /** Beyond the end of the code, a character is appended. An empty text removes the one at `index`. */
  function replaceAt(index: number, character: string): void {
    onChange((code) => code.slice(0, index) + character + code.slice(index + 1))
  }

  function handleKey(event: KeyboardEvent, index: number): void {
    switch (event.key) {
      case 'ArrowLeft':
        focusCell(index - 1)
        break
      case 'ArrowRight':
        // Stops at the first empty cell, so the arrow can't move further beyond the end of the
        // code.
        if (value[index]) focusCell(index + 1)
        break
      case 'Backspace':
        focusCell(index - 1)
        replaceAt(index, '')
        break
      case 'Delete':
        replaceAt(index, '')
        break
      default:
        // Other keys return before `preventDefault`, so that typing, Tab and shortcuts keep
        // working.
        if (!IGNORED_KEYS.includes(event.key)) return
    }
    event.preventDefault()
  }

  // Unlike React's change event, this also comes when a character is typed over the same one.
  function handleInput(
    { currentTarget }: Pick<ChangeEvent<HTMLInputElement>, 'currentTarget'>,
    index: number,
  ): void {
    // A cell can briefly hold its old character and the new one; the last one counts, so "AB"
    // gives "B".
    const character = currentTarget.value.replace(SEPARATORS, '').slice(-1)
    replaceAt(index, character)
    if (character) focusCell(index + 1)
  }

  function handlePaste(event: ClipboardEvent, index: number): void {
    event.preventDefault()
    const pasted = event.clipboardData.getData('text/plain').replace(SEPARATORS, '')
    if (!pasted) return
    // The paste replaces everything from this cell on. With "ABCD", pasting "12-3" into the third
    // cell gives "AB123" and focuses the sixth.
    const code = (value.slice(0, index) + pasted).slice(0, length)
    onChange(code)
    focusCell(Math.min(code.length, length - 1))
  }

  return (
    <Stack
      ref={rowRef}
      direction="row"
      spacing={1}
      sx={{ my: 2, alignItems: 'center', justifyContent: 'center' }}
    >
      {Array.from({ length }, (_, index) => index).map((index) => (
        <Fragment key={index}>
          {index > 0 && index % GROUP_SIZE === 0 && <span aria-hidden>{separator}</span>}
          <Cell
            aria-label={`Digit ${index + 1} of OTP`}
            autoFocus={index === 0}
            autoComplete="off"
            spellCheck={false}
            value={value[index] ?? ''}
            onKeyDown={(event) => handleKey(event, index)}
            onInput={(event) => handleInput(event, index)}
            onPaste={(event) => handlePaste(event, index)}
            onClick={() => focusCell(index)}
          />
        </Fragment>
      ))}
    </Stack>
  )
}
