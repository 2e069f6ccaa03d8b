/*
 * Wraps the numeric input for the live timing delay in a small labelled form control. The value is
 * in milliseconds and is held by the parent.
 */
import FormControl from '@mui/material/FormControl'
import InputLabel from '@mui/material/InputLabel'
import { memo } from 'react'
import { NumericInput } from '../../main_window/kit/NumericInput.tsx'

const LABEL = 'Delay (ms)'

export const DelayField = memo(function DelayField({
  id = 'live-timing-delay',
  ...props
}: {
  /**
   * Ties the label to its input, so a second field on the same page needs an id of its own.
   */
  id?: string
  delayMs: number
  onChange: (delayMs: number) => void
}) {
  return (
    <FormControl size="small" sx={{ width: 150 }}>
      <InputLabel shrink htmlFor={id}>
        {LABEL}
      </InputLabel>
      <NumericInput id={id} label={LABEL} notched value={props.delayMs} onChange={props.onChange} />
    </FormControl>
  )
})
