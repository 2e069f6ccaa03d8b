import { alpha } from '@mui/material/styles'
import { DriverHeadshot } from './DriverHeadshot.tsx'
import { getDriverHeadshot } from './headshots.ts'

interface DriverAvatarProps {
  readonly tla: string
  readonly season?: number | string
  /** The team's. */
  readonly color: string
  readonly size?: number
  /** Shown for a driver whose picture isn't built in. */
  readonly fallbackUrl?: string
}

/** A driver's headshot on a disc of the team's colour. */
export function DriverAvatar({ tla, season, color, size = 40, fallbackUrl }: DriverAvatarProps) {
  const src = getDriverHeadshot(tla, season) ?? fallbackUrl
  return (
    <span
      style={{
        display: 'flex',
        flex: 'none',
        justifyContent: 'center',
        width: size,
        height: size,
        overflow: 'hidden',
        borderRadius: '50%',
        background: `linear-gradient(${alpha(color, 0.25)}, ${color})`,
      }}
    >
      {src && <DriverHeadshot tla={tla} src={src} height={size} />}
    </span>
  )
}
