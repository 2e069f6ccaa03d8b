/*
 * Text inputs of the settings, which differ in when they write. `AddressField` holds a draft and
 * commits it on blur, `InstantAddressField` writes on every keystroke, and the feature flag input
 * writes whenever its list changes. The base URL field writes nothing and only copies its value.
 * Writing `undefined` for a key stands for having no choice of the user's.
 */
import Autocomplete from '@mui/material/Autocomplete'
import OutlinedInput from '@mui/material/OutlinedInput'
import TextField from '@mui/material/TextField'
import { type KeyboardEvent, useState } from 'react'
import useSWRImmutable from 'swr/immutable'
import type { ConfigKeyOf } from '../../../shared/config/config.ts'
import { dropOnEscape, leaveOnEnter, useFieldLabel } from '../../main_window/kit/fields.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useCopy } from '../../main_window/kit/useCopy.ts'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { useDraft } from '../../main_window/kit/useDraft.ts'
import { useSettingsDefaults } from '../engine/defaults.tsx'

interface AddressFieldProps {
  configKey: ConfigKeyOf<string>
  example: string
}

const WIDTH = { width: 300 }

/** Writes when it loses the focus after an edit. `toStored` returns `undefined` to take the user's choice back. */
export function AddressField({
  configKey,
  example,
  toStored,
  writesUnchanged,
}: AddressFieldProps & {
  toStored: (text: string) => string | undefined
  /** Writes without an edit too, for a key that has something fetched again whenever it is written. */
  writesUnchanged?: boolean
}) {
  const { config, updateConfig } = useConfig()
  const { defaults } = useSettingsDefaults()
  const storedText = config[configKey] ?? ''
  const [text, setText] = useDraft(storedText)

  // Puts the stored text back into the draft. A blur after that finds nothing edited, so it writes
  // only if `writesUnchanged` is set.
  const dropEdit = dropOnEscape(() => setText(storedText))
  function handleKey(event: KeyboardEvent<HTMLElement>): void {
    dropEdit(event)
    leaveOnEnter(event)
  }

  function commit(): void {
    if (text === storedText && !writesUnchanged) return
    // `toStored` may also change the text, so the draft takes over its result and the field shows
    // what was really stored.
    const value = toStored(text)
    // Without a value the field shows the default at once, or stays empty if the key has none.
    setText(value ?? defaults[configKey] ?? '')
    void updateConfig({ [configKey]: value })
  }

  return (
    <OutlinedInput
      size="small"
      sx={WIDTH}
      placeholder={`e.g. ${example}`}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onBlur={commit}
      slotProps={{ input: { ...useFieldLabel(), spellCheck: false, onKeyDown: handleKey } }}
    />
  )
}

/** Writes every change. An empty text removes the key. */
export function InstantAddressField({ configKey, example }: AddressFieldProps) {
  const { config, updateConfig } = useConfig()
  // The stored value lags behind fast typing, so it isn't shown again until the field is left.
  const [typed, setTyped] = useState<string>()
  // `typed` is `undefined` while nobody types, and only then does the stored value show. An
  // emptied field holds an empty string, which `??` keeps, so the old address doesn't jump back
  // in.
  return (
    <OutlinedInput
      size="small"
      sx={WIDTH}
      placeholder={`e.g. ${example}`}
      value={typed ?? config[configKey] ?? ''}
      onChange={({ target }) => {
        setTyped(target.value)
        void updateConfig({ [configKey]: target.value || undefined })
      }}
      onBlur={() => setTyped(undefined)}
      slotProps={{ input: { ...useFieldLabel(), spellCheck: false } }}
    />
  )
}

export function ApiBaseUrlField() {
  // The address is asked for once and then kept under this key, without being fetched again on
  // focus. Until the answer arrives the field is empty.
  const { data: baseUrl = '' } = useSWRImmutable('api/baseURL', () => window.f1rv.api.getBaseURL())
  const copy = useCopy()
  const copyUrl = () => copy(baseUrl, 'Copied to clipboard')
  return (
    <OutlinedInput
      readOnly
      size="small"
      sx={{ ...WIDTH, '& input': { cursor: 'copy' } }}
      value={baseUrl}
      onClick={copyUrl}
      onKeyDown={({ key }: KeyboardEvent) => key === 'Enter' && copyUrl()}
      slotProps={{ input: useFieldLabel() }}
    />
  )
}

export function OtaFeatureFlagsInput() {
  const { config, updateConfig } = useConfig()

  function store(flags: readonly string[]): void {
    // The update is computed from the configuration passed in, not from the one of the last
    // render. Flags once used stay on offer after their removal: with "a" and "b" known, storing
    // "b" and "c" gives the options "a", "b", "c". Storing an empty list removes the active flags
    // but leaves the recent ones.
    void updateConfig(({ recentOtaConfigFeatureFlags = [] }) => ({
      recentOtaConfigFeatureFlags: [...new Set([...recentOtaConfigFeatureFlags, ...flags])],
      otaConfigFeatureFlags: flags.length > 0 ? flags : undefined,
    }))
  }

  // The spread below makes a new array on every render, hence the memo that compares by content.
  return (
    <Autocomplete
      multiple
      freeSolo
      size="small"
      sx={{ width: 320 }}
      options={config.recentOtaConfigFeatureFlags ?? []}
      value={useDeepEqualMemo([...(config.otaConfigFeatureFlags ?? [])])}
      onChange={(_event, flags) => store(flags)}
      renderInput={(field) => (
        <TextField
          {...field}
          label="OTA feature flags"
          placeholder="Enter a flag name and press Enter to add"
        />
      )}
    />
  )
}
