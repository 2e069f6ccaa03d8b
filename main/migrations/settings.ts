import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { AudioLanguage } from '../../shared/config/enumerations.ts'
import {
  DEFAULT_INDYCAR_LAYOUT,
  getNextLayoutId,
  liveTimingLayoutToSeries,
} from '../../shared/config/liveTimingLayouts.ts'
import { isDeepEqual } from '../../shared/records.ts'
import { getConfig, readRawConfig, updateConfig } from '../config/store.ts'
import type { Recorder } from './migration.ts'

// Former defaults of `telemetryRequiredSubscriptions`, which earlier versions copied into the user's file.
const PRODUCTS_BEFORE_PREMIUM = [
  'F1 TV Access Annual',
  'F1 TV Access Monthly',
  'F1 TV OPS',
  'F1 TV Pro Annual',
  'F1 TV Pro Monthly',
  'F1 TV VIP',
  'F1 TV VIP Annual',
  'F1 TV VIP Monthly',
]
const PRODUCTS_BEFORE_F1_ACCESS = PRODUCTS_BEFORE_PREMIUM.toSpliced(
  PRODUCTS_BEFORE_PREMIUM.indexOf('F1 TV VIP'),
  0,
  'F1 TV Premium Annual',
  'F1 TV Premium Monthly',
)

export async function migrateConfigDeepEqual(record: Recorder): Promise<void> {
  await record()
  await replaceFormerProducts(PRODUCTS_BEFORE_F1_ACCESS)
}

export async function migrateF1TVPremium(record: Recorder): Promise<void> {
  await record()
  await replaceFormerProducts(PRODUCTS_BEFORE_PREMIUM)
}

export async function migrateAddIndycarTimingLayout(record: Recorder): Promise<void> {
  await record()
  const merged = (await getConfig()).liveTimingLayouts
  const layouts = listToExtend((await readRawConfig()).liveTimingLayouts, merged)
  const isIndycar = (layout?: (typeof merged)[number]) =>
    layout && liveTimingLayoutToSeries[layout.type] === 'indycar'
  if (merged.some(isIndycar) || layouts.some(isIndycar)) return

  const id = getNextLayoutId(layouts.filter((layout) => Number.isFinite(layout?.id)))
  await updateConfig({ liveTimingLayouts: [...layouts, { ...DEFAULT_INDYCAR_LAYOUT, id }] })
}

/** Records only when it adds the language, so a user who then removes it again is left alone. */
export async function migrateJapaneseLanguage(record: Recorder): Promise<void> {
  const merged = (await getConfig()).audioTrackLanguagePriority
  if (merged.includes(AudioLanguage.JP)) return
  const languages = listToExtend((await readRawConfig()).audioTrackLanguagePriority, merged)
  await record({ audioTrackLanguagePriority: [...new Set([...languages, AudioLanguage.JP])] })
}

async function replaceFormerProducts(former: readonly string[]): Promise<void> {
  if (!isDeepEqual((await getConfig()).telemetryRequiredSubscriptions, former)) return
  await updateConfig({
    telemetryRequiredSubscriptions: defaultConfig.telemetryRequiredSubscriptions,
  })
}

/**
 * The user's own list, if there is one. The merged list lacks the entries that this version passes
 * over, and may be the maker's override, so writing it back would lose the user's. Entries are unchecked.
 */
function listToExtend<Entry>(own: unknown, merged: readonly Entry[]): readonly Entry[] {
  return Array.isArray(own) ? own : merged
}
