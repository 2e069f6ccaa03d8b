/*
 * Lets the user pick a source from the shared list. The choice is kept by the parent, which gives
 * the current source and hears of a new one through `onChange`.
 */
import MenuItem from '@mui/material/MenuItem'
import TextField from '@mui/material/TextField'
import { memo } from 'react'
import { LIVE_TIMING_SOURCES } from '../../../shared/liveTiming/sources.ts'

interface SourceSelectProps {
  readonly source: string
  readonly onChange: (source: string) => void
}

/** The hub that this window follows. The setting may hold an address that isn't in the list. */
export const SourceSelect = memo(function SourceSelect({ source, onChange }: SourceSelectProps) {
  // A select needs an item for its value, or it shows blank. A source outside the list therefore
  // gets an item of its own.
  const isListed = LIVE_TIMING_SOURCES.some(({ value }) => value === source)
  return (
    <TextField
      select
      size="small"
      label="Source"
      value={source}
      onChange={(event) => onChange(event.target.value)}
      sx={{ width: 150 }}
    >
      {LIVE_TIMING_SOURCES.map(({ label, value }) => (
        <MenuItem key={label} value={value}>
          {label}
        </MenuItem>
      ))}
      {!isListed && <MenuItem value={source}>Custom</MenuItem>}
    </TextField>
  )
})
