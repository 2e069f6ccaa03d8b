import Switch, { type SwitchProps } from '@mui/material/Switch'
import type { Config } from '../../../shared/config/config.ts'
import { useConfig } from './useConfig.tsx'

type BooleanConfigKey = {
  [Key in keyof Config]-?: NonNullable<Config[Key]> extends boolean ? Key : never
}[keyof Config]

/** Shows one on-or-off setting and writes it as soon as it is flipped. */
export function ConfigKeySwitch({
  configKey,
  ...props
}: { configKey: BooleanConfigKey } & SwitchProps) {
  const { config, updateConfig } = useConfig()
  return (
    <Switch
      {...props}
      checked={Boolean(config[configKey])}
      onChange={(_event, isOn) => updateConfig({ [configKey]: isOn })}
    />
  )
}
