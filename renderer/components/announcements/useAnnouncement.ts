import { useEffect } from 'react'
import { trackFeature } from '../../main_window/kit/analytics.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'

type DismissalKey =
  | 'hideHomepageHero'
  | 'dismissed2025SeasonEndBanner'
  | 'dismissedRaceTraceAnnouncementHero'

/** Counts one impression for each mount, shown or not. */
export function useImpression(name: string): void {
  useEffect(() => trackFeature(`homepage.${name}.impression`), [name])
}

/** The dismissal is a setting, so it holds in every window and after a restart. */
export function useDismissibleAnnouncement(name: string, key: DismissalKey) {
  const { config, updateConfig } = useConfig()
  useImpression(name)

  function dismiss(): void {
    trackFeature(`homepage.${name}.dismiss`)
    void updateConfig({ [key]: true })
  }
  return { isDismissed: config[key], dismiss }
}
