/*
 * Shows the settings of the radio gate in a dialog: two switches, two sliders with a short
 * explanation each, and a notice for mono sound. It holds no state of its own. Values come in
 * through the props, and each control hands its new value to a callback, so a control moves only
 * once the caller passes the changed value back. The threshold slider additionally gets
 * `watchMeter` and draws the live meter by itself, without the dialog rendering again.
 */
import Close from '@mui/icons-material/Close'
import Alert from '@mui/material/Alert'
import Dialog from '@mui/material/Dialog'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import FormControlLabel from '@mui/material/FormControlLabel'
import IconButton from '@mui/material/IconButton'
import Switch from '@mui/material/Switch'
import Typography from '@mui/material/Typography'
import {
  formatPercent,
  RadioGateClosedVolumeSlider,
  RadioGateThresholdSlider,
} from './RadioGateSliders.tsx'
import type { ChannelPanner } from './useChannelPanner.ts'

interface RadioGateDialogProps {
  open: boolean
  onClose: () => void
  /**
   * Moves the switch only; the sliders stay usable while the gate is off.
   */
  enabled: boolean
  onEnabledChange: (isEnabled: boolean) => void
  outlineEnabled: boolean
  onOutlineEnabledChange: (isEnabled: boolean) => void
  /**
   * A correlation from 0 to 1. A higher value makes the gate harder to open.
   */
  threshold: number
  /**
   * Called repeatedly while the slider is dragged, whereas the commit callback below comes once
   * the user lets go.
   */
  onThresholdChange: (value: number) => void
  onThresholdCommit: (value: number) => void
  /**
   * The gain of the closed gate from 0 to 1, shown as a percentage: 0.1 reads 10%.
   */
  closedVolume: number
  onClosedVolumeChange: (value: number) => void
  onClosedVolumeCommit: (value: number) => void
  /**
   * Should keep its identity between renders, because the threshold slider subscribes anew
   * whenever it changes.
   */
  watchMeter: ChannelPanner['watchRadioGateMeter']
  /**
   * Adds the notice at the bottom and disables nothing.
   */
  mono: boolean
}

const ROW = { display: 'flex', alignItems: 'center', justifyContent: 'space-between' }

/**
 * The switches get their change handler through `FormControlLabel`, which passes it on to a
 * control that has none of its own.
 */
export function RadioGateDialog(props: RadioGateDialogProps) {
  return (
    <Dialog
      open={props.open}
      onClose={props.onClose}
      fullWidth
      maxWidth="xs"
      // A press that reached the player would drag the window along with a slider.
      onMouseDown={(event) => event.stopPropagation()}
      slotProps={{ paper: { sx: { m: 1, maxHeight: 'calc(100% - 16px)' } } }}
    >
      <DialogTitle sx={{ ...ROW, py: 1, pr: 1 }}>
        Radio gate
        <IconButton aria-label="Close" onClick={props.onClose}>
          <Close />
        </IconButton>
      </DialogTitle>
      <DialogContent sx={{ display: 'grid', overflowX: 'hidden' }}>
        <FormControlLabel
          label="Radio gate"
          control={<Switch checked={props.enabled} />}
          onChange={(_event, isOn) => props.onEnabledChange(isOn)}
        />
        <FormControlLabel
          label="Green outline during radio activity"
          control={<Switch checked={props.outlineEnabled} />}
          onChange={(_event, isOn) => props.onOutlineEnabledChange(isOn)}
        />

        <Typography sx={{ mt: 1.5 }}>Sensitivity</Typography>
        <RadioGateThresholdSlider
          value={props.threshold}
          onChange={props.onThresholdChange}
          onChangeCommitted={props.onThresholdCommit}
          watchMeter={props.watchMeter}
        />
        <Typography variant="caption" color="textSecondary">
          Move it right so only clear team radio gets through, or left to let more engine sound
          through.
        </Typography>

        <Typography sx={{ ...ROW, mt: 1.5 }}>
          <span>Engine volume</span>
          <span>{formatPercent(props.closedVolume)}</span>
        </Typography>
        <RadioGateClosedVolumeSlider
          value={props.closedVolume}
          onChange={props.onClosedVolumeChange}
          onChangeCommitted={props.onClosedVolumeCommit}
        />
        <Typography variant="caption" color="textSecondary">
          How loud the onboard plays while nobody's on the radio. At 100% the gate leaves the volume
          alone.
        </Typography>

        {props.mono && (
          <Alert severity="info" sx={{ mt: 1.5 }}>
            This onboard is mono, so the radio gate can't tell radio from engine noise here.
          </Alert>
        )}
      </DialogContent>
    </Dialog>
  )
}
