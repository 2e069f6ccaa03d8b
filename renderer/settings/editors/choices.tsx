/*
 * Binds settings to fields that pick from a list: a menu with explanatory entries, a native
 * select, and a field for several values. The two single-value fields share `useChoice`, which
 * reads the stored value, says whether it is among the options and writes a new one. Both still
 * show a stored value that isn't listed, and leave it in the configuration until the user picks
 * another.
 */
import Autocomplete from '@mui/material/Autocomplete'
import MenuItem from '@mui/material/MenuItem'
import Select from '@mui/material/Select'
import TextField from '@mui/material/TextField'
import type { Config, ConfigKeyOf } from '../../../shared/config/config.ts'
import { useFieldLabel } from '../../main_window/kit/fields.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'

export interface Choice<Value = string> {
  readonly value: Value
  readonly label: string
}

export interface RichChoice<Value> extends Choice<Value> {
  /** Shown in the menu. The closed field shows `label`. */
  readonly longLabel: string
  /**
   * Greys the entry out in the menu. If it is the stored value, the closed field still shows its
   * label.
   */
  readonly disabled?: boolean
}

interface ChoiceListProps<Key extends ConfigKeyOf<string>, Option> {
  configKey: Key
  options: readonly Option[]
}

/** A menu whose entries explain themselves. */
export function RichChoiceList<Key extends ConfigKeyOf<string>>({
  configKey,
  options,
}: ChoiceListProps<Key, RichChoice<Config[Key]>>) {
  // Material UI expects the value of a select to match an entry, so an unlisted one is passed as
  // an empty string. `displayEmpty` makes the select call `renderValue` even then, and that shows
  // the raw stored value.
  const { stored, isListed, choose } = useChoice(configKey, options)
  return (
    <Select
      size="small"
      sx={{ minWidth: 160 }}
      labelId={useFieldLabel()['aria-labelledby']}
      value={isListed ? stored : ''}
      displayEmpty
      renderValue={() => options.find(({ value }) => value === stored)?.label ?? stored}
      onChange={(event) => choose(event.target.value)}
    >
      {options.map(({ value, longLabel, disabled }) => (
        <MenuItem key={value} value={value} disabled={disabled}>
          {longLabel}
        </MenuItem>
      ))}
    </Select>
  )
}

interface PlainChoiceListProps<Key extends ConfigKeyOf<string>>
  extends ChoiceListProps<Key, Choice<Config[Key]>> {
  /** Gives the listed value for which a stored one stands. */
  normalize?: (stored: unknown) => string
  minWidth?: number
}

export function PlainChoiceList<Key extends ConfigKeyOf<string>>({
  configKey,
  options,
  normalize,
  minWidth = 160,
}: PlainChoiceListProps<Key>) {
  // `normalize` affects which entry appears selected, not what is stored: the configuration keeps
  // its old value until the user chooses.
  const { stored, isListed, choose } = useChoice(configKey, options, normalize)
  return (
    <Select
      native
      size="small"
      sx={{ minWidth }}
      inputProps={useFieldLabel()}
      value={stored}
      onChange={(event) => choose(event.target.value)}
    >
      {/* A value that was set by hand or by the maker would otherwise show as the first entry. */}
      {!isListed && <option disabled>{stored}</option>}
      {options.map(({ value, label }) => (
        <option key={value} value={value}>
          {label}
        </option>
      ))}
    </Select>
  )
}

interface MultipleChoiceProps {
  configKey: ConfigKeyOf<readonly string[]>
  options: readonly Choice[]
  placeholder: string
}

/** Stores the values in the order in which they were picked. */
export function MultipleChoice({ configKey, options, placeholder }: MultipleChoiceProps) {
  const { config, updateConfig } = useConfig()
  const label = useFieldLabel()
  // A missing setting counts as an empty list. The spread builds a new array at each render, which
  // the memo hook receives together with the copy's mutable type that Autocomplete asks for.
  const chosen = useDeepEqualMemo<string[]>([...(config[configKey] ?? [])])
  return (
    <Autocomplete
      multiple
      disableCloseOnSelect
      size="small"
      sx={{ width: 300, minWidth: 260 }}
      options={options.map(({ value }) => value)}
      getOptionLabel={(key) => options.find(({ value }) => value === key)?.label ?? key}
      value={chosen}
      onChange={(_event, values) => updateConfig({ [configKey]: values })}
      renderInput={(field) => (
        <TextField
          {...field}
          placeholder={chosen.length === 0 ? placeholder : undefined}
          slotProps={{ ...field.slotProps, htmlInput: { ...field.slotProps.htmlInput, ...label } }}
        />
      )}
    />
  )
}

/**
 * `options` may hold values of any type, but they are compared strictly with strings, so a value
 * that isn't a string would never match.
 */
function useChoice(
  configKey: ConfigKeyOf<string>,
  options: readonly Choice<unknown>[],
  normalize: (stored: unknown) => string = String,
) {
  const { config, updateConfig } = useConfig()
  // Without a `normalize` function the value goes through `String`, so the fields have text to
  // show whatever type is stored.
  const stored = normalize(config[configKey])
  const isOption = (candidate: string) => options.some(({ value }) => value === candidate)
  return {
    stored,
    isListed: isOption(stored),
    // Select events deliver plain strings. The check keeps anything outside the options, such as
    // the empty string standing for an unlisted value, out of the configuration.
    choose(value: string): void {
      if (isOption(value)) void updateConfig({ [configKey]: value })
    },
  }
}
