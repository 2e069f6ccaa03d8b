/*
 * A button that turns the speedometer overlay on or off and is enabled only while live timing is
 * available. The shown state belongs to the parent; the button reports the opposite value on a
 * click.
 */
import Speed from '@mui/icons-material/Speed'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import useSWR from 'swr'

export interface SpeedometerControls {
  showSpeedometer: boolean
  onShowSpeedometerChange: (isShown: boolean) => void
}

/**
 * How often the status is asked for again, so the button follows live timing being opened or
 * closed within about ten seconds.
 */
const STATUS_INTERVAL_MS = 10_000

export function SpeedometerButton({
  showSpeedometer,
  onShowSpeedometerChange,
}: SpeedometerControls) {
  // Undefined until the first answer, so the button starts out disabled.
  const { data: hasLiveTiming } = useSWR(
    'livetimingStatus',
    () => window.f1rv.livetiming.status(),
    {
      refreshInterval: STATUS_INTERVAL_MS,
    },
  )
  const title = hasLiveTiming
    ? 'Toggle speedometer overlay'
    : 'You need to have (replay) live timing open to show the speedometer'

  return (
    <Tooltip title={title} placement="left" arrow describeChild>
      {/* A disabled button gets no mouse events, which the tooltip needs. */}
      <span>
        <IconButton
          color="inherit"
          aria-label="Speedometer"
          aria-pressed={showSpeedometer}
          disabled={!hasLiveTiming}
          onClick={() => onShowSpeedometerChange(!showSpeedometer)}
          sx={{ '&:disabled': { color: 'inherit', opacity: 0.35 } }}
        >
          <Speed />
        </IconButton>
      </span>
    </Tooltip>
  )
}
