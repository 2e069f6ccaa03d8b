// Shorthands for the nodes of the schema. Each names a row's key once, for the row and its editor.

import type { Config, ConfigKeyOf } from '../../../shared/config/config.ts'
import { ConfigKeySwitch } from '../../main_window/kit/ConfigKeySwitch.tsx'
import { ConfigNumberField, type NumberRule } from '../../main_window/kit/ConfigNumberField.tsx'
import { type Choice, PlainChoiceList } from '../editors/choices.tsx'
import type { RowNode, SettingDefinition, SettingsSubgroup } from '../engine/nodes.ts'

/**
 * The shorthands below fill in the omitted fields themselves, so a caller passes texts and can't
 * name a key that differs from the editor's.
 */
type RowTexts = Omit<SettingDefinition, 'type' | 'configKeys' | 'input'>

export function subgroup(
  id: string,
  title: string,
  settings: readonly RowNode[],
): SettingsSubgroup {
  return { type: 'subgroup', id, title, settings }
}

/** A subgroup that exists only while its feature is switched on. */
export function featureSubgroup(
  flag: ConfigKeyOf<boolean>,
  id: string,
  title: string,
  settings: readonly RowNode[],
): SettingsSubgroup {
  // The comparison is with `true` itself, so a flag that has no value in the config hides the
  // subgroup just as `false` does.
  return { ...subgroup(id, title, settings), visibleWhen: (config) => config[flag] === true }
}

/**
 * Serves rows with an editor of their own, or with none, and is also the last step of the other
 * row shorthands.
 */
export function row(definition: RowTexts & Partial<SettingDefinition>): SettingDefinition {
  // The definition is spread last, so its `configKeys` replace the empty list. A row that names no
  // key keeps `[]`, and callers can loop over the keys without a check.
  return { type: 'setting', configKeys: [], ...definition }
}

export function switchRow(configKey: ConfigKeyOf<boolean>, texts: RowTexts): SettingDefinition {
  return row({
    ...texts,
    configKeys: [configKey],
    input: <ConfigKeySwitch configKey={configKey} />,
  })
}

export function numberRow(
  configKey: ConfigKeyOf<number>,
  rule: NumberRule,
  texts: RowTexts,
): SettingDefinition {
  return row({
    ...texts,
    configKeys: [configKey],
    input: <ConfigNumberField configKey={configKey} rule={rule} />,
  })
}

/**
 * `Key` ties the options to the values of that one key, so a choice that the key can't hold
 * doesn't compile.
 */
export function choiceRow<Key extends ConfigKeyOf<string>>(
  configKey: Key,
  options: readonly Choice<Config[Key]>[],
  texts: RowTexts,
): SettingDefinition {
  return row({
    ...texts,
    configKeys: [configKey],
    input: <PlainChoiceList configKey={configKey} options={options} />,
  })
}
