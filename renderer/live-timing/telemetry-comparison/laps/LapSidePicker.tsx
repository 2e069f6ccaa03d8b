/*
 * Shows the driver and lap fields for one side of the comparison, with a notice below them when
 * `buildPitLapNotice` returns one. It keeps no state: the resolved side comes in through the
 * props, and changes go out through the two callbacks. The button in the notice uses the same
 * callback as the lap field, so both ways of choosing a lap end up in the same place.
 */
import Alert from '@mui/material/Alert'
import Box from '@mui/material/Box'
import Button from '@mui/material/Button'
import Stack from '@mui/material/Stack'
import Typography from '@mui/material/Typography'
import type { DriverList } from '../../../../shared/liveTiming/topics/timing.ts'
import { DriverSelect } from '../../../components/drivers/DriverSelect.tsx'
import { driverCode } from '../../../components/drivers/driverNames.ts'
import type { LapChoice } from '../lapVocabulary.ts'
import { LapPicker } from './LapPicker.tsx'
import type { ResolvedSide } from './lapSelection.ts'
import type { PitLapNotice } from './pitLapNotice.ts'
import { buildPitLapNotice } from './pitLapNotice.ts'

interface LapSidePickerProps {
  readonly label: string
  readonly color: string
  readonly side: ResolvedSide
  readonly driverList: DriverList
  readonly driverOptions: readonly string[]
  readonly offerSameLap: boolean
  readonly onDriverChange: (driverNumber: string) => void
  readonly onLapChange: (choice: LapChoice) => void
}

export function LapSidePicker(props: LapSidePickerProps) {
  const { label, color, side, driverList, onLapChange } = props
  // The empty default serves only the lookup of the driver's code; `DriverSelect` gets the side's
  // own value, which may be undefined.
  const { driverNumber = '' } = side
  const notice = buildPitLapNotice(side, driverCode(driverList[driverNumber], driverNumber))

  // The group starts from 400 px and grows or shrinks from there; `minWidth: 0` lets it become
  // narrower than its content.
  return (
    <Stack role="group" aria-label={label} spacing={1} sx={{ flex: '1 1 400px', minWidth: 0 }}>
      <Typography variant="overline" sx={{ fontWeight: 700, lineHeight: 1.4 }} style={{ color }}>
        {label}
      </Typography>
      <Box sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 4fr) minmax(0, 5fr)', gap: 1 }}>
        <DriverSelect
          label="Driver"
          size="small"
          driverList={driverList}
          driverNumbers={props.driverOptions}
          value={side.driverNumber}
          noOptionsText="Nobody has run a lap yet"
          onChange={props.onDriverChange}
        />
        <LapPicker
          label="Lap"
          side={side}
          offerSameLap={props.offerSameLap}
          onChange={onLapChange}
        />
      </Box>
      {notice && (
        <PitLapNoticeAlert
          notice={notice}
          onUseLap={(lap) => onLapChange({ mode: 'fixed', lap })}
        />
      )}
    </Stack>
  )
}

/**
 * The caller wraps the lap in a fixed choice, so using the button on a side that follows the
 * current lap stops it from following.
 */
function PitLapNoticeAlert(props: { notice: PitLapNotice; onUseLap: (lap: number) => void }) {
  const { text, action } = props.notice
  // The role "status" replaces the alert's default, so screen readers announce the notice without
  // interrupting.
  return (
    <Alert role="status" severity="warning" variant="outlined" sx={{ py: 0 }}>
      <div>{text}</div>
      {action && (
        <Button
          size="small"
          variant="outlined"
          color="inherit"
          sx={{ mt: 0.75, py: 0, whiteSpace: 'nowrap', textTransform: 'none' }}
          onClick={() => props.onUseLap(action.lap)}
        >
          {action.label}
        </Button>
      )}
    </Alert>
  )
}
