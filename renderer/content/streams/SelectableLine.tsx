import Checkbox from '@mui/material/Checkbox'
import type { PropsWithChildren } from 'react'
import { LinkLine } from '../lines.tsx'

export interface Selectable {
  selected: boolean
  onChange: (isTicked: boolean) => void
}

interface SelectableLineProps extends Selectable, PropsWithChildren {
  /** What the checkbox selects, for screen readers. */
  name: string
  route: string
  tint?: string
  onContextMenu?: () => void
}

/** A line that opens its route in a new window, with a checkbox that opens nothing. */
export function SelectableLine({
  name,
  route,
  tint,
  selected,
  onChange,
  ...props
}: SelectableLineProps) {
  return (
    <li style={{ backgroundColor: tint }}>
      <Checkbox
        checked={selected}
        onChange={(_event, isTicked) => onChange(isTicked)}
        slotProps={{ input: { 'aria-label': name } }}
        sx={{ position: 'absolute', zIndex: 1, top: '50%', left: 8, translate: '0 -50%' }}
      />
      <LinkLine
        link={{ to: route, target: '_blank' }}
        selected={selected}
        sx={{ pl: 7, py: 0.75, minHeight: 52 }}
        {...props}
      />
    </li>
  )
}
