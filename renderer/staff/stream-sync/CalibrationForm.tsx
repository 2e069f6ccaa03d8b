/*
 * Draws the operator's controls for one channel: the reference's version, the two live timing
 * values, the measured differences and the buttons that confirm and push. It stores no offsets
 * itself: edits go into the calibration it is given, while a version change and a confirmation go
 * to the parent through callbacks. A timer calls the parent's measuring function and keeps the
 * newest result in state, so the whole form is drawn again after a successful pass. The read-only
 * fields show that measurement and their helper texts show the channel's working row, so that the
 * two can be compared before confirming.
 */
import AccessTime from '@mui/icons-material/AccessTime'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import IconButton from '@mui/material/IconButton'
import Stack from '@mui/material/Stack'
import TextField from '@mui/material/TextField'
import ToggleButton from '@mui/material/ToggleButton'
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup'
import Tooltip from '@mui/material/Tooltip'
import Typography from '@mui/material/Typography'
import { type KeyboardEvent, type MouseEvent, useEffect, useEffectEvent, useState } from 'react'
import { DebugTree } from '../../main_window/kit/DebugTree.tsx'
import { OffsetInput } from '../OffsetInput.tsx'
import {
  type ComputedOffset,
  type PlayerTimestamps,
  SYNC_PLAYER_LABELS,
} from './calculateOffset.ts'
import type { Calibration } from './useCalibration.ts'
import { findRow } from './workingOffsets.ts'

const MEASURE_INTERVAL_MS = 200

/**
 * Each name is read from two objects, the fresh measurement for the field's value and the
 * channel's working row for its helper text, so it has to exist in both types.
 */
const COMPUTED_FIELDS = [
  ['diff', 'Diff between V1 and INT'],
  ['diffV2', 'Diff between V2 and INT'],
  ['diffToManifestV2', 'Diff between V1 and V2'],
] as const

/** For a control without a shortcut: while it has the focus, Space and Enter only press it. */
const PRESSED_BY_KEYS = {
  onKeyDown(event: KeyboardEvent) {
    // The page's shortcuts listen further out, on the document, and prevent the default. If the
    // key got that far, Space would pause a player and the focused control wouldn't be pressed.
    if (event.key === ' ' || event.key === 'Enter') event.stopPropagation()
  },
  // After a click the focus stays where it was, so that Space still pauses.
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
}

export interface Measurement {
  readonly offset: ComputedOffset
  readonly timestamps: PlayerTimestamps
}

interface CalibrationFormProps {
  calibration: Calibration
  channelId: string
  referenceVersion: 1 | 2
  onReferenceVersionChange: (version: 1 | 2) => void
  /**
   * Gives undefined while the reference has no player; the session start then keeps its value.
   */
  getReferenceTime: () => number | undefined
  measure: () => Measurement
  /**
   * The page measures again at this moment, so the confirmed offset can differ slightly from the
   * one last drawn here.
   */
  onConfirm: () => void
}

export function CalibrationForm(props: CalibrationFormProps) {
  const { calibration, channelId } = props
  const { rows, liveTimingOffset, sessionStart, meetingKey, sessionKey, syncData, edit } =
    calibration
  const { offset, timestamps } = useMeasurement(props.measure)
  const row = findRow(rows, channelId)

  // Pressing the version that is already chosen makes the exclusive group report null, which is
  // dropped so that one version stays selected. The two offset inputs show 0 for a value that
  // isn't set; only their helper text, which is then blank, tells it from a real 0.
  return (
    <>
      <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
        <Typography id="reference-version">INT reference manifest version</Typography>
        <ToggleButtonGroup
          exclusive
          size="small"
          aria-labelledby="reference-version"
          {...PRESSED_BY_KEYS}
          value={props.referenceVersion}
          onChange={(_event, version) => version && props.onReferenceVersionChange(version)}
        >
          <ToggleButton value={1}>INT V1</ToggleButton>
          <ToggleButton value={2}>INT V2</ToggleButton>
        </ToggleButtonGroup>
      </Stack>

      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: 2 }}>
        <OffsetInput
          label="Live timing sync offset"
          helperText={`liveTimingSyncOffset: ${liveTimingOffset ?? ''}`}
          sx={{ width: 1 }}
          value={liveTimingOffset ?? 0}
          onChange={(seconds) => edit({ liveTimingOffset: seconds })}
        />
        <OffsetInput
          label="Live timing session start"
          helperText={`liveTimingSessionStart: ${sessionStart ?? ''}`}
          sx={{ width: 1 }}
          value={sessionStart ?? 0}
          onChange={(seconds) => edit({ sessionStart: seconds })}
        />
        <Tooltip
          title={`Set live timing session start to current time in ${SYNC_PLAYER_LABELS.int}`}
        >
          <IconButton
            {...PRESSED_BY_KEYS}
            sx={{ placeSelf: 'start' }}
            onClick={() => edit({ sessionStart: props.getReferenceTime() ?? sessionStart })}
          >
            <AccessTime />
          </IconButton>
        </Tooltip>
        {COMPUTED_FIELDS.map(([field, label]) => (
          <TextField
            key={field}
            size="small"
            label={label}
            value={offset[field]?.toFixed(2) ?? ''}
            helperText={`${field}: ${row?.[field] ?? ''}`}
            slotProps={{ input: { readOnly: true }, inputLabel: { shrink: true } }}
          />
        ))}
      </Box>

      <Stack direction="row" spacing={2}>
        <Button variant="contained" onClick={props.onConfirm}>
          Confirm offset
        </Button>
        <Button variant="contained" color="success" onClick={calibration.push}>
          Push offsets to server
        </Button>
      </Stack>

      <DebugTree data={{ offset, timestamps, rows }} />
      <DebugTree
        data={{ rows, sessionStart, liveTimingOffset, meetingKey, sessionKey, syncData }}
      />
    </>
  )
}

function useMeasurement(measure: () => Measurement): Measurement {
  // Empty until the first pass, which leaves the fields blank. A pass that throws keeps the values
  // of the one before.
  const [measurement, setMeasurement] = useState<Measurement>({ offset: {}, timestamps: {} })
  // The parent passes a new measure function with each render. As an effect event this calls the
  // latest one, so the timer sees the current players and rows without being a dependency that
  // would restart the interval on each render.
  const renew = useEffectEvent(() => {
    try {
      setMeasurement(measure())
    } catch (error) {
      // A player that is being replaced can't be read until the next pass.
      console.debug('[staff] Skipped a measurement', error)
    }
  })
  useEffect(() => {
    const timer = setInterval(renew, MEASURE_INTERVAL_MS)
    return () => clearInterval(timer)
  }, [])
  return measurement
}
