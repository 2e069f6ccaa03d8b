/*
 * Draws a button over the map window that opens a popover with the map's settings. The layer
 * switches come from the MAP_LAYERS table, so an entry added there gets its row here without a
 * change to this code. A ConfigKeySwitch is handed just the key of its setting, while transparency
 * belongs to the parent: its value comes in as a prop and a flip goes back out through a callback.
 */
import Layers from '@mui/icons-material/Layers'
import Divider from '@mui/material/Divider'
import FormControlLabel from '@mui/material/FormControlLabel'
import IconButton from '@mui/material/IconButton'
import Popover from '@mui/material/Popover'
import Stack from '@mui/material/Stack'
import Switch from '@mui/material/Switch'
import Tooltip from '@mui/material/Tooltip'
import type { ReactElement } from 'react'
import {
  FrameButtons,
  SHOWN_ON_HOVER_CLASS,
} from '../../components/circuit/TransparentWindowFrame.tsx'
import { MAP_LAYERS } from '../../components/track-map/mapLayers.tsx'
import {
  TelemetryTrackMapCarSizeInput,
  TelemetryTrackMapTrackSizeInput,
} from '../../components/track-map/sizeInputs.tsx'
import { ConfigKeySwitch } from '../../main_window/kit/ConfigKeySwitch.tsx'
import { usePopover } from '../../main_window/kit/useMenu.ts'

interface MapSettingsProps {
  /**
   * The switch is controlled by this value, so it moves once the parent answers onToggle with a
   * new one.
   */
  readonly isTransparent: boolean
  readonly onToggle: () => void
}

export function MapSettings({ isTransparent, onToggle }: MapSettingsProps) {
  const { buttonProps, popoverProps } = usePopover()
  return (
    <FrameButtons>
      <Tooltip title="Map settings">
        <IconButton className={SHOWN_ON_HOVER_CLASS} {...buttonProps}>
          <Layers />
        </IconButton>
      </Tooltip>
      <Popover {...popoverProps}>
        <Stack spacing={1} sx={{ p: 2, width: 280 }}>
          {MAP_LAYERS.map(([configKey, label]) => (
            <Row
              key={configKey}
              label={label}
              control={<ConfigKeySwitch size="small" configKey={configKey} />}
            />
          ))}
          <Divider />
          <Row
            label="Animate cars"
            control={<ConfigKeySwitch size="small" configKey="telemetryTrackMapAnimateCars" />}
          />
          <Row
            label="Transparent (T)"
            control={<Switch size="small" checked={isTransparent} onChange={onToggle} />}
          />
          <Stack direction="row" spacing={1} sx={{ pt: 1 }}>
            <TelemetryTrackMapCarSizeInput label="Car size" fullWidth />
            <TelemetryTrackMapTrackSizeInput label="Track size" fullWidth />
          </Stack>
        </Stack>
      </Popover>
    </FrameButtons>
  )
}

/**
 * The label and the control pass straight through to FormControlLabel. The label stands first and
 * the spare width goes between the two, which lines the switches up at the right edge.
 */
function Row(props: { readonly label: string; readonly control: ReactElement }) {
  return (
    <FormControlLabel {...props} labelPlacement="start" sx={{ justifyContent: 'space-between' }} />
  )
}
