/*
 * Joins the settings sections into one list whose order is fixed here; appearance and privacy are
 * built for the given platform, while the others are the same constants for every caller.
 */
import type { SettingsSchema } from '../engine/nodes.ts'
import { accessibilitySection } from './accessibility.tsx'
import { advancedSection } from './advanced.tsx'
import { appearanceSection } from './appearance.tsx'
import { debugSection } from './debug.tsx'
import { generalSection } from './general.tsx'
import { liveTimingSection } from './liveTiming.tsx'
import { playbackSection } from './playback.tsx'
import { privacySection } from './privacy.tsx'

/** Two rows exist on some platforms only. */
export function buildSettingsSchema(platform: string): SettingsSchema {
  return [
    generalSection,
    appearanceSection(platform),
    accessibilitySection,
    privacySection(platform),
    playbackSection,
    liveTimingSection,
    advancedSection,
    debugSection,
  ]
}
