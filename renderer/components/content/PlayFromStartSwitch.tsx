import type { SwitchProps } from '@mui/material/Switch'
import { ConfigKeySwitch } from '../ConfigKeySwitch.tsx'

export function PlayFromStartSwitch(props: SwitchProps) {
  return <ConfigKeySwitch configKey="playFromStart" {...props} />
}
