/*
 * Merges a comparison window's own state with the configuration into one set of view settings, and
 * sends each change to both. Reading prefers the window's value, so the configuration counts only
 * for settings that the window hasn't stored yet. The lap selection lives in the same state object
 * but has no counterpart in the configuration.
 */
import { useCallback } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { useDeepEqualMemo } from '../../main_window/kit/useDeepEqualMemo.ts'
import { useSetupWindowState } from '../../main_window/kit/useSetupWindowState.ts'
import type { ViewSettings } from './ChartSettingsMenu.tsx'
import type { LapSelection } from './laps/lapSelection.ts'
import { toCurrentLapSwitch } from './lapVocabulary.ts'

export type ComparisonWindowState = ReturnType<typeof useComparisonWindowState>

/**
 * `satisfies` makes the compiler demand a configuration key for each view setting, while `as
 * const` keeps the literal names by which `config` is read below.
 */
const CONFIG_KEYS = {
  hiddenPanels: 'liveTimingTelemetryHiddenPanels',
  panelOrder: 'liveTimingTelemetryPanelOrder',
  axisValuesInGutter: 'liveTimingTelemetryAxisValuesInGutter',
  currentLapSwitch: 'liveTimingTelemetryCurrentLapSwitch',
  currentLapWaitForBoth: 'liveTimingTelemetryCurrentLapWaitForBoth',
} as const satisfies Record<keyof ViewSettings, keyof Config>

/**
 * The window's laps and view settings. A changed setting is stored twice: in the window's state,
 * which a setup restores, and in the configuration, from which the next new window starts.
 */
export function useComparisonWindowState() {
  const { config, updateConfig } = useConfig()
  const { state, updateState } = useSetupWindowState<LapSelection & ViewSettings>(
    'f1.live-timing.telemetry-comparison',
  )

  // `??` passes over null and undefined only, so a stored `false` or an empty list still wins over
  // the configuration.
  const settings = useDeepEqualMemo<ViewSettings>({
    hiddenPanels: state.hiddenPanels ?? config[CONFIG_KEYS.hiddenPanels],
    panelOrder: state.panelOrder ?? config[CONFIG_KEYS.panelOrder],
    axisValuesInGutter: state.axisValuesInGutter ?? config[CONFIG_KEYS.axisValuesInGutter],
    currentLapSwitch: toCurrentLapSwitch(
      state.currentLapSwitch ?? config[CONFIG_KEYS.currentLapSwitch],
    ),
    currentLapWaitForBoth: state.currentLapWaitForBoth ?? config[CONFIG_KEYS.currentLapWaitForBoth],
  })

  const changeSettings = useCallback(
    (change: Partial<ViewSettings>) => {
      updateState(change)
      const entries = Object.entries(change) as [keyof ViewSettings, unknown][]
      // Renames the changed settings to their configuration keys: `{ panelOrder }` goes out as `{
      // liveTimingTelemetryPanelOrder }`. The write isn't awaited.
      void updateConfig(
        Object.fromEntries(entries.map(([key, value]) => [CONFIG_KEYS[key], value])),
      )
    },
    [updateState, updateConfig],
  )

  const selection: LapSelection = state
  const select: (change: LapSelection) => void = updateState
  return { selection, select, settings, changeSettings }
}
