/*
 * Works out what each setting falls back to and which settings the user can't change, from the
 * built-in defaults and the remote layers. The provider reads the layers again on every change of
 * the configuration and shares the result through a context. `changedConfigKeys` uses that result
 * to tell which of the given nodes' keys differ from their defaults.
 */
import {
  createContext,
  type PropsWithChildren,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react'
import type { Config, OtaConfigResponse } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { isDeepEqual } from '../../../shared/records.ts'
import { useConfig } from '../../main_window/kit/useConfig.tsx'
import { type ConfigKey, isSubgroupVisible, type SettingsNode } from './nodes.ts'

export interface SettingsDefaults {
  /** What a setting has while the user hasn't chosen anything. */
  readonly defaults: Config
  /** The keys that the maker overrides, whatever the user chooses. */
  readonly locked: ReadonlySet<string>
}

/**
 * Serves components outside the provider, and the provider's first render gives the same content,
 * as no layers are known yet.
 */
const BUILT_IN = buildSettingsDefaults(defaultConfig, {})
const SettingsDefaultsContext = createContext(BUILT_IN)

export function SettingsDefaultsProvider({ children }: PropsWithChildren) {
  const { config } = useConfig()
  const [layers, setLayers] = useState<OtaConfigResponse>({})
  const value = useMemo(() => buildSettingsDefaults(defaultConfig, layers), [layers])

  // New remote layers have no event of their own; they show as a change of the configuration.
  useEffect(() => {
    // An answer that arrives after a newer request has started, or after unmounting, must not
    // replace the layers. Equal layers keep the old object, so `value` stays the same and its
    // consumers don't render again.
    let isCurrent = true
    window.f1rv.config.getOTALayers().then(
      (answer) => isCurrent && setLayers((known) => (isDeepEqual(known, answer) ? known : answer)),
      (error) => console.error("Couldn't read the remote configuration's layers", error),
    )
    return () => {
      isCurrent = false
    }
  }, [config])

  return <SettingsDefaultsContext value={value}>{children}</SettingsDefaultsContext>
}

export function useSettingsDefaults(): SettingsDefaults {
  return useContext(SettingsDefaultsContext)
}

export function changedConfigKeys(
  nodes: readonly SettingsNode[],
  config: Config,
  settingsDefaults: SettingsDefaults,
): ConfigKey[] {
  return collectConfigKeys(nodes, config).filter((key) =>
    isConfigKeyChanged(config, key, settingsDefaults),
  )
}

/**
 * Remote defaults are spread last and so win over built-in ones. A key in `override_config` is
 * only marked as locked here; its value isn't taken into the defaults.
 */
function buildSettingsDefaults(builtIn: Config, layers: OtaConfigResponse): SettingsDefaults {
  return {
    defaults: { ...builtIn, ...layers.default_config },
    locked: new Set(Object.keys(layers.override_config ?? {})),
  }
}

function collectConfigKeys(nodes: readonly SettingsNode[], config: Config): ConfigKey[] {
  const keys = nodes.flatMap((node) => {
    if (node.type === 'setting') return node.configKeys
    // A hidden subgroup gives no keys, so a value changed in it before it was hidden isn't
    // reported.
    if (node.type === 'custom' || !isSubgroupVisible(node, config)) return []
    return collectConfigKeys(node.settings, config)
  })
  // Several rows may share a key, which must count once. The set keeps the place of its first
  // occurrence.
  return [...new Set(keys)]
}

function isConfigKeyChanged(
  config: Config,
  key: ConfigKey,
  { defaults, locked }: SettingsDefaults,
): boolean {
  // The user can't reset a locked key, so it never counts as changed, whatever its value.
  return !locked.has(key) && !isDeepEqual(config[key], defaults[key])
}
