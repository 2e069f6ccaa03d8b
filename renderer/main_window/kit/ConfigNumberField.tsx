import InputAdornment from '@mui/material/InputAdornment'
import TextField, { type TextFieldProps } from '@mui/material/TextField'
import type { ConfigKeyOf } from '../../../shared/config/config.ts'
import { dropOnEscape, leaveOnEnter, useFieldLabel } from './fields.ts'
import { CONFIG_SOURCE, useConfig } from './useConfig.tsx'
import { useDraft } from './useDraft.ts'
import { readMainProcessValue } from './useMainProcessValue.ts'

export interface NumberRule {
  /** Returns the value to store, or `undefined` to reject the text. */
  readonly parse: (text: string) => number | undefined
  /** Without it the number is shown as it is. */
  readonly decimals?: number
  /** These bound the spinner only. A typed value is judged by `parse` alone. */
  readonly spinner: { readonly min: number; readonly max?: number; readonly step: number }
  readonly suffix?: string
  readonly leavesOnEnter?: boolean
}

export type NumberFieldAppearance = Pick<TextFieldProps, 'label' | 'fullWidth' | 'sx'>

interface ConfigNumberFieldProps extends NumberFieldAppearance {
  readonly configKey: ConfigKeyOf<number>
  readonly rule: NumberRule
}

/** Shows one numeric setting and writes it when the field loses the focus after an edit. */
export function ConfigNumberField({ configKey, rule, ...appearance }: ConfigNumberFieldProps) {
  const { config, updateConfig } = useConfig()
  const format = (value: number) =>
    rule.decimals === undefined ? String(value) : value.toFixed(rule.decimals)
  const storedText = format(config[configKey] ?? 0)
  const [text, setText] = useDraft(storedText)
  const label = useFieldLabel()

  async function commit(): Promise<void> {
    // Leaving a field that the maker overrides would replace the user's own value by the maker's.
    if (text === storedText) return
    const value = rule.parse(text)
    setText(value === undefined ? storedText : format(value))
    if (value === undefined) return

    await updateConfig({ [configKey]: value })
    // A setting that the maker overrides keeps its value, so no change would replace the text.
    const inEffect = (await readMainProcessValue(CONFIG_SOURCE))[configKey]
    if (typeof inEffect === 'number' && inEffect !== value) setText(format(inEffect))
  }

  return (
    <TextField
      type="number"
      size="small"
      sx={appearance.fullWidth ? undefined : { width: rule.suffix ? 176 : 120 }}
      {...appearance}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onBlur={() => void commit()}
      onKeyDown={dropOnEscape(() => setText(storedText))}
      slotProps={{
        htmlInput: {
          ...rule.spinner,
          ...label,
          onKeyDown: rule.leavesOnEnter ? leaveOnEnter : undefined,
        },
        input: {
          endAdornment: rule.suffix && (
            <InputAdornment position="end">{rule.suffix}</InputAdornment>
          ),
        },
      }}
    />
  )
}
