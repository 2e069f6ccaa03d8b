import { styled } from '@mui/material/styles'
import { useReadableColor } from '../../main_window/kit/contrast.ts'
import { translucent } from './customColors.ts'
import { figures } from './timingStyle.ts'

const Badge = styled('span')(({ theme }) => ({
  ...figures,
  flexShrink: 0,
  // Room for the longest label, so that a flag doesn't push the header about.
  minWidth: 136,
  padding: theme.spacing(0.75, 1.5),
  borderRadius: theme.shape.borderRadius,
  fontSize: 18,
  fontWeight: 800,
  textAlign: 'center',
  transition: theme.transitions.create(['color', 'background-color']),
}))

/** The state of the track, written in its colour on a tint of the same colour. */
export function FlagBadge({ label, color }: { label: string; color: string }) {
  const readable = useReadableColor(undefined, 4.5)
  return (
    <Badge
      role="status"
      aria-label="Track status"
      style={{ color: readable(color), backgroundColor: translucent(color, 0.3) }}
    >
      {label}
    </Badge>
  )
}
