/*
 * Draws the rows about a live player's latency: target, current latency, step buttons and the
 * difference between the two. The displayed values come in as props, while the buttons act on the
 * player itself, so a click shows once the parent passes new values. Unknown values get a red
 * placeholder instead of a number. The row component and the value wrapper are exported, so that
 * other rows can share the same layout.
 */
import CheckCircle from '@mui/icons-material/CheckCircle'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import OpenInNew from '@mui/icons-material/OpenInNew'
import Warning from '@mui/icons-material/Warning'
import Button from '@mui/material/Button'
import ButtonGroup from '@mui/material/ButtonGroup'
import ListItem from '@mui/material/ListItem'
import ListItemText from '@mui/material/ListItemText'
import { styled } from '@mui/material/styles'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import type { PropsWithChildren } from 'react'
import { ExternalLink } from '../../main_window/kit/ExternalLink.tsx'
import { websiteLink } from '../../main_window/kit/makerLinks.ts'
import type { SteerablePlayer } from '../steerablePlayer.ts'

/**
 * With a target of 15 s, 15.04 s is synced because it is 0.04 s off, and 15.1 s isn't.
 */
const SYNCED_WITHIN_SECONDS = 0.08

/**
 * The keys are the button labels, and their order is the order of the buttons. Adding to the
 * target lets the player fall further behind the live edge.
 */
const LONGER_STEPS = { '+1s': 1, '+.5s': 0.5, '+.1s': 0.1 }
/**
 * Starts with the smallest step, so that the fine steps of both groups sit next to Reset.
 */
const SHORTER_STEPS = { '-.1s': -0.1, '-.5s': -0.5, '-1s': -1 }

/** A value with the icons beside it. */
export const LatencyValue = styled('span')(({ theme }) => ({
  display: 'inline-flex',
  alignItems: 'center',
  gap: theme.spacing(0.75),
  whiteSpace: 'nowrap',
  fontVariantNumeric: 'tabular-nums',
}))

/**
 * In a narrow window the seven buttons form three rows: three longer steps, Reset across the full
 * width as the fourth button, and three shorter steps. Adding or removing a step shifts Reset away
 * from `nth-of-type(4)`. The doubled `&&` gives the rule more weight than the group's own margins
 * and borders.
 */
const LatencySteps = styled(ButtonGroup)(({ theme }) => ({
  '& button': { textTransform: 'none' },
  // In a single row, neighbours share their borders.
  '@media (width < 475px)': {
    display: 'grid',
    gridTemplateColumns: 'repeat(3, 1fr)',
    gap: theme.spacing(0.5),
    '&& button': { margin: 0, border: '1px solid', borderRadius: theme.shape.borderRadius },
    '& button:nth-of-type(4)': { gridColumn: '1 / -1' },
  },
}))

export const UNKNOWN_VALUE = (
  <Typography component="span" color="error">
    Unknown
  </Typography>
)

/** All in seconds. */
interface LiveLatencyRowsProps {
  player: SteerablePlayer
  latency: number | undefined
  /**
   * Used for the difference alone; the row for the live latency shows `latency`. The two differ
   * for an engine that judges its distance from the target by another measure.
   */
  comparedLatency: number | undefined
  targetLatency: number | undefined
  defaultTargetLatency: number
}

/** How far a live player is from its target latency, and the buttons that move the target. */
export function LiveLatencyRows(props: LiveLatencyRowsProps) {
  const { player, latency, comparedLatency, targetLatency, defaultTargetLatency } = props

  // Asks the player again, because the `targetLatency` prop is only a sample and may be out of
  // date. Passing a function makes quick clicks add up: two presses of `-.5s` lead from 15 to 14
  // even before the next sample. Without a target there is nothing to add a step to, so the click
  // does nothing; Reset can still set one.
  function moveTarget(stepSeconds: number): void {
    if (player.getTargetLatency() !== undefined) {
      player.setTargetLatency((target) => target + stepSeconds)
    }
  }

  // Labels serve as React keys, so they must be unique within a group.
  const drawSteps = (steps: Readonly<Record<string, number>>, color: 'error' | 'success') =>
    Object.entries(steps).map(([label, seconds]) => (
      <Button key={label} color={color} onClick={() => moveTarget(seconds)}>
        {label}
      </Button>
    ))

  return (
    <>
      <ListItem sx={{ justifyContent: 'space-between', gap: 2 }}>
        <Typography variant="subtitle1" component="h2" sx={{ fontWeight: 700 }}>
          Live latency
        </Typography>
        <ExternalLink href={websiteLink('/docs/usage/syncing-streams')} variant="body2">
          Read more about syncing <OpenInNew fontSize="inherit" sx={{ verticalAlign: 'middle' }} />
        </ExternalLink>
      </ListItem>
      <LatencyRow
        title="Target latency"
        description="What Ravelton should try to keep the latency at. Lower than 15s is not recommended and may cause issues"
      >
        {targetLatency ? formatSeconds(targetLatency) : UNKNOWN_VALUE}
      </LatencyRow>
      <LatencyRow
        title="Live latency"
        description="This is the time between the current playback position and the live-edge"
      >
        {latency === undefined ? UNKNOWN_VALUE : formatSeconds(latency)}
      </LatencyRow>
      <ListItem sx={{ justifyContent: 'center' }}>
        <LatencySteps size="small" variant="outlined" aria-label="Latency target controls">
          {drawSteps(LONGER_STEPS, 'error')}
          <Button onClick={() => player.setTargetLatency(defaultTargetLatency)}>Reset</Button>
          {drawSteps(SHORTER_STEPS, 'success')}
        </LatencySteps>
      </ListItem>
      <LatencyRow
        title="Difference to target latency"
        description="How much the player is ahead or behind the target latency, negative means it's ahead of your target latency"
      >
        {targetLatency && comparedLatency !== undefined ? (
          <Difference seconds={comparedLatency - targetLatency} />
        ) : (
          UNKNOWN_VALUE
        )}
      </LatencyRow>
    </>
  )
}

type LatencyRowProps = PropsWithChildren<{ title: string; description: string }>

/**
 * The text and the value sit side by side, and below 400px the value moves under the text.
 */
export function LatencyRow({ title, description, children }: LatencyRowProps) {
  return (
    <ListItem sx={{ gap: 3, py: 0, '@media (width < 400px)': { display: 'block' } }}>
      <ListItemText primary={title} secondary={description} />
      <LatencyValue>{children}</LatencyValue>
    </ListItem>
  )
}

/**
 * Positive seconds mean that the player is further behind than its target, negative ones that it
 * is ahead. The limit applies in both directions, and it is checked against the exact value, not
 * the rounded one on display.
 */
function Difference({ seconds }: { seconds: number }) {
  const isSynced = Math.abs(seconds) <= SYNCED_WITHIN_SECONDS
  return (
    <Tooltip title={`You are ${isSynced ? 'synced' : 'not synced'} to your target latency`}>
      <LatencyValue>
        {isSynced ? (
          <CheckCircle color="success" fontSize="small" />
        ) : (
          <Warning color="warning" fontSize="small" />
        )}
        {formatSeconds(seconds)}
        <InfoOutlined color="action" fontSize="small" />
      </LatencyValue>
    </Tooltip>
  )
}

/**
 * For -0.004, rounding -0.4 gives -0, which `toFixed` prints without a sign. Larger negative
 * values keep theirs: -0.256 becomes `-0.26s`.
 */
function formatSeconds(seconds: number): string {
  // Rounding first turns a tiny negative difference into 0.00 instead of -0.00.
  return `${(Math.round(seconds * 100) / 100).toFixed(2)}s`
}
