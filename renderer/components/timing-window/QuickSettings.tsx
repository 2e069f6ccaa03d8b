/*
 * Puts a few switches for timing settings in a popover behind a toolbar button. Each switch is
 * bound to its configuration key, so this component keeps no values itself.
 */
import Tune from '@mui/icons-material/Tune'
import FormControlLabel from '@mui/material/FormControlLabel'
import IconButton from '@mui/material/IconButton'
import Popover from '@mui/material/Popover'
import Stack from '@mui/material/Stack'
import Tooltip from '@mui/material/Tooltip'
import { ConfigKeySwitch } from '../../main_window/kit/ConfigKeySwitch.tsx'
import { useMenu } from '../../main_window/kit/useMenu.ts'

/**
 * Pairs of configuration key and label, shown in this order. The constant assertion keeps the keys
 * as literal types instead of plain strings. The last one is the setting that the T key toggles in
 * the layout tabs.
 */
const SETTINGS = [
  ['telemetryHideRCMInMain', 'Hide race control messages'],
  ['telemetryRCMAudioNotificationEnabled', 'Play sound when new race control messages are added'],
  ['liveTimingLayoutsShowTabList', 'Show the layout tabs'],
] as const

export function QuickSettings() {
  const { buttonProps, menuProps } = useMenu()
  // The undefined onClick comes after the spread, so it removes any click handler among the menu's
  // props and using a switch doesn't trigger it. The popover's lower right corner is what meets
  // the anchor, so it extends upwards and to the left.
  return (
    <>
      <Tooltip title="Quick settings">
        <IconButton {...buttonProps}>
          <Tune />
        </IconButton>
      </Tooltip>
      <Popover
        {...menuProps}
        onClick={undefined}
        transformOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      >
        <Stack sx={{ p: 2 }}>
          {SETTINGS.map(([configKey, label]) => (
            <FormControlLabel
              key={configKey}
              label={<b>{label}</b>}
              labelPlacement="start"
              control={<ConfigKeySwitch configKey={configKey} />}
              sx={{ m: 0, gap: 2, justifyContent: 'space-between' }}
            />
          ))}
        </Stack>
      </Popover>
    </>
  )
}
