import { createContext, type PropsWithChildren, useContext, useMemo } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { ConfigChannel } from '../../../shared/ipc/config.ts'
import { createTaskQueue } from '../../../shared/taskQueue.ts'
import { type MainProcessValue, useMainProcessValue } from './useMainProcessValue.ts'

type ConfigUpdate = Partial<Config> | ((config: Config) => Partial<Config>)

const inTurn = createTaskQueue()

export const CONFIG_SOURCE: MainProcessValue<Config> = {
  name: 'the configuration',
  get: () => window.f1rv.config.get(),
  subscribe: (listener) => window.f1rv.config.on(ConfigChannel.CHANGE, listener),
}

export const ConfigContext = createContext<Config>(defaultConfig)

/** Renders nothing until the configuration has arrived. */
export function ConfigProvider({ children }: PropsWithChildren) {
  const received = useMainProcessValue(CONFIG_SOURCE)
  const config = useMemo(() => received && { ...defaultConfig, ...received }, [received])
  return config ? <ConfigContext value={config}>{children}</ConfigContext> : null
}

/**
 * The merged configuration and the two ways to change it. Neither changes `config` here: the new
 * values come back from the main process, to this window as to every other.
 */
export function useConfig() {
  return { config: useContext(ConfigContext), setConfig, updateConfig }
}

/** A function is called with the newest configuration, which has this window's earlier updates. */
async function updateConfig(update: ConfigUpdate): Promise<void> {
  const { config } = window.f1rv
  // The turn ends when the change is sent: the main process answers the next read after it.
  const { answer } = await inTurn(async () => {
    const change = typeof update === 'function' ? update(await config.get()) : update
    return { answer: config.update(change) }
  })
  await answer
}

/** Replaces everything that the user has set. */
async function setConfig(config: Partial<Config>): Promise<void> {
  await window.f1rv.config.set(config)
}
