import { getConfig, isConfigFileUnreadable } from '../config/store.ts'
import { migrateConfig, migrateConfigAndSetups, migrateLayouts } from './dataFiles.ts'
import { createRecorder, type Migration } from './migration.ts'
import {
  migrateAddIndycarTimingLayout,
  migrateConfigDeepEqual,
  migrateF1TVPremium,
  migrateJapaneseLanguage,
} from './settings.ts'
import { migrateStayLiveTokens } from './stayLiveTokens.ts'
import { migrateWindowsExecutablePath } from './windowsInstallation.ts'

/** In the order in which they run. The ids are stored in users' files, so they never change. */
const MIGRATIONS: Readonly<Record<string, Migration>> = {
  'migrate-config-and-setups': migrateConfigAndSetups,
  'windows-migrate-executable-path': migrateWindowsExecutablePath,
  'move-config': migrateConfig,
  'move-layouts': migrateLayouts,
  'config-deep-equal': migrateConfigDeepEqual,
  'add-indycar-timing-layout': migrateAddIndycarTimingLayout,
  'f1tv-premium': migrateF1TVPremium,
  'japanese-language': migrateJapaneseLanguage,
  'migrate-staylive-tokens': migrateStayLiveTokens,
}

/** Brings an earlier version's files up to date. After a failure, the rest waits for the next start. */
export async function runMigrations(): Promise<void> {
  for (const [id, migrate] of Object.entries(MIGRATIONS)) {
    if ((await getConfig()).migrations.includes(id)) continue
    // A damaged file doesn't tell what has been applied, and its owner may still mend it.
    if (await isConfigFileUnreadable()) return
    await migrate(createRecorder(id))
  }
}
