/*
 * Shows the search input with a clear button that is there while the query isn't empty. The query
 * and the input ref belong to the parent, which also uses the ref to focus the field.
 */
import Clear from '@mui/icons-material/Clear'
import Search from '@mui/icons-material/Search'
import IconButton from '@mui/material/IconButton'
import InputAdornment from '@mui/material/InputAdornment'
import OutlinedInput from '@mui/material/OutlinedInput'
import type { KeyboardEvent, RefObject } from 'react'

interface SettingsSearchFieldProps {
  query: string
  onChange: (query: string) => void
  inputRef: RefObject<HTMLInputElement | null>
}

export function SettingsSearchField({ query, onChange, inputRef }: SettingsSearchFieldProps) {
  // The clear button disappears along with the query, so the focus has to move to the input or it
  // would be lost.
  function clear(): void {
    onChange('')
    inputRef.current?.focus()
  }

  function clearOnEscape(event: KeyboardEvent): void {
    // Compares the untrimmed query, so blanks are cleared here as well. With an empty query the
    // event goes on to the dialog, which closes.
    if (event.key !== 'Escape' || query === '') return
    // Otherwise the dialog would handle the same key press too.
    event.stopPropagation()
    clear()
  }

  return (
    <OutlinedInput
      size="small"
      fullWidth
      placeholder="Search settings"
      value={query}
      inputRef={inputRef}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={clearOnEscape}
      slotProps={{ input: { 'aria-label': 'Search settings', spellCheck: false } }}
      startAdornment={
        <InputAdornment position="start">
          <Search fontSize="small" />
        </InputAdornment>
      }
      endAdornment={
        query && (
          <IconButton aria-label="Clear search" size="small" sx={{ mr: -1 }} onClick={clear}>
            <Clear fontSize="inherit" />
          </IconButton>
        )
      }
    />
  )
}
