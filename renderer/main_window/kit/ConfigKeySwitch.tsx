import Switch, { type SwitchProps } from '@mui/material/Switch'
import type { ConfigKeyOf } from '../../../shared/config/config.ts'
import { useFieldLabel } from './fields.ts'
import { useConfig } from './useConfig.tsx'

/** Shows one on-or-off setting and writes it as soon as it is flipped. */
export function ConfigKeySwitch({
  configKey,
  ...props
}: { configKey: ConfigKeyOf<boolean> } & SwitchProps) {
  const { config, updateConfig } = useConfig()
  const label = useFieldLabel()
  return (
    <Switch
      slotProps={{ input: label }}
      {...props}
      checked={Boolean(config[configKey])}
      onChange={(_event, isOn) => updateConfig({ [configKey]: isOn })}
    />
  )
}
