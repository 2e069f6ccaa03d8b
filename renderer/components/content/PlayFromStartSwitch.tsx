/*
 * Ties a switch to the `playFromStart` setting and passes the caller's props on.
 */
import type { SwitchProps } from '@mui/material/Switch'
import { ConfigKeySwitch } from '../../main_window/kit/ConfigKeySwitch.tsx'

export function PlayFromStartSwitch(props: SwitchProps) {
  return <ConfigKeySwitch configKey="playFromStart" {...props} />
}
