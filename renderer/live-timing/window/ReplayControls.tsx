/*
 * Draws the controls of a replay: skip and play buttons, a position slider and a speed menu. What
 * they show is read from the `clock` prop and clicks go out through the feed callbacks, so a
 * button changes its look only once a new clock has come in. Positions are timestamps in
 * milliseconds outside the slider and whole seconds from the session's start within it.
 */
import Forward10 from '@mui/icons-material/Forward10'
import Pause from '@mui/icons-material/Pause'
import PlayArrow from '@mui/icons-material/PlayArrow'
import Replay10 from '@mui/icons-material/Replay10'
import Button from '@mui/material/Button'
import IconButton from '@mui/material/IconButton'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import Slider from '@mui/material/Slider'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import { memo, type ReactNode, useState } from 'react'
import { getCurrentTs, type SeriesClock } from '../../../shared/liveTiming/clock.ts'
import type { ReplayBounds } from '../../../shared/liveTiming/engineProtocol.ts'
import { sessionStartTs } from '../../../shared/players/syncTime.ts'
import { formatClockTime } from '../../../shared/text.ts'
import { figures } from '../../components/timing/timingStyle.ts'
import { useClockReading } from '../../components/timing/useClockReading.ts'
import { useChangeEffect } from '../../main_window/kit/useChangeEffect.ts'
import { useMenu } from '../../main_window/kit/useMenu.ts'
import type { FeedControls } from '../hooks/useLtEngine.ts'

interface ReplayControlsProps extends Pick<FeedControls, 'seek' | 'play' | 'pause' | 'setRate'> {
  readonly clock: SeriesClock
  readonly bounds: ReplayBounds
}

const SKIP_MS = 10_000
const RATES = [0.25, 0.5, 1, 2, 4, 8, 16]
/**
 * Zero is the session's start, because the slider's values count from there; positions before it
 * are negative.
 */
const START_MARK = [{ value: 0 }]
const TIME_STYLE = { ...figures, fontSize: 16, minWidth: '6ch' }

export const ReplayControls = memo(function ReplayControls(props: ReplayControlsProps) {
  const { clock, bounds, seek } = props
  // Reads the clock at the click, not at the last render. A step back stops at the lower bound:
  // from 4 s after `minTs`, 10 s back would land 6 s before it, so `minTs` is sought instead.
  const skip = (byMs: number) => seek(Math.max(getCurrentTs(clock) + byMs, bounds.minTs))
  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center' }}>
        <Control title="Back 10 seconds" onClick={() => skip(-SKIP_MS)} icon={<Replay10 />} />
        <Control
          title={clock.paused ? 'Play' : 'Pause'}
          onClick={clock.paused ? props.play : props.pause}
          icon={clock.paused ? <PlayArrow fontSize="large" /> : <Pause fontSize="large" />}
        />
        <Control title="Forward 10 seconds" onClick={() => skip(SKIP_MS)} icon={<Forward10 />} />
      </Stack>
      <Scrubber clock={clock} bounds={bounds} seek={seek} />
      <RateMenu rate={clock.speed} onChange={props.setRate} />
    </>
  )
})

function Control({ title, icon, onClick }: { title: string; icon: ReactNode; onClick(): void }) {
  return (
    <Tooltip title={title}>
      <IconButton onClick={onClick}>{icon}</IconButton>
    </Tooltip>
  )
}

/** Counts seconds from the session's start. */
function Scrubber({ clock, bounds, seek }: Pick<ReplayControlsProps, 'clock' | 'bounds' | 'seek'>) {
  const startTs = sessionStartTs(bounds.minTs)
  // Rounds down on both sides of zero: 1,500 ms after the start gives 1, and 1,500 ms before it
  // gives -2.
  const toSeconds = (ts: number) => Math.floor((ts - startTs) / 1000)
  const playheadSeconds = useClockReading(() => toSeconds(getCurrentTs(clock)))
  // The thumb stays where it was put until the engine's clock has followed it.
  const [heldSeconds, setHeldSeconds] = useState<number>()
  const [isDragging, setIsDragging] = useState(false)
  // A new clock releases the held thumb, except in mid-drag, when the thumb would jump from under
  // the pointer to the playhead.
  useChangeEffect(clock, () => isDragging || setHeldSeconds(undefined))
  const seconds = heldSeconds ?? playheadSeconds

  return (
    <>
      <span style={{ ...TIME_STYLE, textAlign: 'right' }}>{formatPosition(seconds)}</span>
      <Slider
        aria-label="Position"
        color="secondary"
        min={toSeconds(bounds.minTs)}
        max={toSeconds(bounds.maxTs)}
        shiftStep={60}
        marks={START_MARK}
        value={seconds}
        valueLabelDisplay="auto"
        valueLabelFormat={formatPosition}
        getAriaValueText={formatPosition}
        onChange={(_event, value) => {
          // Moves only the thumb and the time beside it; nothing is sought until the change is
          // committed.
          setIsDragging(true)
          setHeldSeconds(value)
        }}
        onChangeCommitted={(_event, value) => {
          // The held value stays set here. Clearing it now would show the old playhead until the
          // clock has answered the seek.
          setIsDragging(false)
          // Turns the slider's seconds back into a timestamp: a value of 90 seeks 90,000 ms past
          // `startTs`.
          seek(startTs + 1000 * value)
        }}
        sx={{ '& .MuiSlider-mark': { height: 14, bgcolor: 'text.secondary' } }}
      />
      <span style={{ ...TIME_STYLE, opacity: 0.6 }}>{formatPosition(toSeconds(bounds.maxTs))}</span>
    </>
  )
}

/**
 * The button shows whatever rate the clock reports. A rate outside RATES appears there too, but
 * marks no entry in the menu.
 */
function RateMenu({ rate, onChange }: { rate: number; onChange: (rate: number) => void }) {
  const { buttonProps, menuProps } = useMenu()
  return (
    <>
      <Tooltip title="Playback speed">
        <Button color="inherit" {...buttonProps} sx={{ ...figures, flexShrink: 0, fontSize: 16 }}>
          {rate}×
        </Button>
      </Tooltip>
      <Menu {...menuProps}>
        {RATES.map((choice) => (
          <MenuItem key={choice} selected={choice === rate} onClick={() => onChange(choice)}>
            {choice}×
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}

/**
 * Formats the magnitude and puts the sign in front by itself: -75 becomes a minus sign followed by
 * the clock time of 75 seconds.
 */
function formatPosition(seconds: number): string {
  return `${seconds < 0 ? '−' : ''}${formatClockTime(Math.abs(seconds))}`
}
