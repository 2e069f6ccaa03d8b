import type { ReactNode } from 'react'
import type { Config } from '../../../shared/config/config.ts'

export type ConfigKey = keyof Config

/** In the order of the navigation and of equally good search results. */
export type SettingsSchema = readonly SettingsSection[]

export interface SettingsSection {
  readonly id: string
  /** The side navigation draws a divider between sections of different groups. */
  readonly group?: 'watching' | 'system'
  /** Such a section is hidden unless debug settings are shown. */
  readonly type?: 'debug'
  readonly title: string
  readonly description: string
  readonly icon: ReactNode
  readonly settings: readonly SettingsNode[]
}

export type SettingsNode = SettingsSubgroup | RowNode
export type RowNode = SettingDefinition | SettingsCustomRow

export interface SettingsSubgroup {
  readonly type: 'subgroup'
  /** Unique within its section. */
  readonly id: string
  readonly title: string
  readonly experimental?: boolean
  /** A hidden subgroup is not drawn, listed or searched, and its keys count as unchanged. */
  readonly visibleWhen?: (config: Config) => boolean
  readonly settings: readonly RowNode[]
}

export interface SettingDefinition {
  readonly type: 'setting'
  /** Unique in the whole schema. Links name it, so it never changes. */
  readonly id: string
  readonly title: ReactNode
  readonly description: ReactNode
  /** In lower case. */
  readonly keywords?: readonly string[]
  /** The keys that the row marks as changed and resets. A row that only acts has none. */
  readonly configKeys: readonly ConfigKey[]
  readonly experimental?: boolean
  /** The id of the setting to which this row only leads. */
  readonly shortcutTo?: string
  readonly input?: ReactNode
}

/** Free content that belongs to the setting before it. */
export interface SettingsCustomRow {
  readonly type: 'custom'
  readonly children: ReactNode
}

export const isSetting = (node: SettingsNode) => node.type === 'setting'

export function isSubgroupVisible(subgroup: SettingsSubgroup, config: Config): boolean {
  return subgroup.visibleWhen?.(config) ?? true
}

export function visibleSubgroups(section: SettingsSection, config: Config): SettingsSubgroup[] {
  return section.settings
    .filter((node) => node.type === 'subgroup')
    .filter((subgroup) => isSubgroupVisible(subgroup, config))
}

/** Every setting of a section, also those in hidden subgroups. */
export function settingsOfSection(section: SettingsSection): SettingDefinition[] {
  return section.settings
    .flatMap((node) => (node.type === 'subgroup' ? node.settings : [node]))
    .filter(isSetting)
}

export function sectionIdOfSetting(sections: SettingsSchema, settingId?: string) {
  return sections.find((section) => settingsOfSection(section).some(({ id }) => id === settingId))
    ?.id
}

export function subgroupAnchorId(sectionId: string, subgroupId: string): string {
  return `settings-${sectionId}-${subgroupId}`
}

export function settingRowId(settingId: string): string {
  return `settings-row-${settingId}`
}
