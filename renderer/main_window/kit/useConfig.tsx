import { createContext, type PropsWithChildren, useContext, useEffect, useMemo } from 'react'
import type { Config } from '../../../shared/config/config.ts'
import { defaultConfig } from '../../../shared/config/defaultConfig.ts'
import { ConfigChannel } from '../../../shared/ipc/config.ts'
import { createTaskQueue } from '../../../shared/taskQueue.ts'
import { useNotifications } from './notifications.tsx'
import { type MainProcessValue, useMainProcessValue } from './useMainProcessValue.ts'

const FAILURE_TEXT =
  "Your change couldn't be saved, so it may be lost when you quit Ravelton. Is the disk full?"
const FAILURE_SHOWN_MS = 8000

type ConfigUpdate = Partial<Config> | ((config: Config) => Partial<Config>)

const inTurn = createTaskQueue()
const failedSaves = new EventTarget()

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
  await answer.catch(reportFailedSave)
}

/** Replaces everything that the user has set. */
async function setConfig(config: Partial<Config>): Promise<void> {
  await window.f1rv.config.set(config).catch(reportFailedSave)
}

/** Has the user told, then fails as the request did. */
export function reportFailedSave(error: unknown): never {
  failedSaves.dispatchEvent(new Event('failure'))
  throw error
}

/** Tells the user when a change made in this window couldn't be written: it looks saved until the next start. */
export function FailedSaveNotice() {
  const { enqueue } = useNotifications()
  useEffect(() => {
    let shownAt = -Infinity
    function tell(): void {
      // A full disk fails every change, and the notices would queue up.
      if (Date.now() - shownAt < FAILURE_SHOWN_MS) return
      shownAt = Date.now()
      enqueue(FAILURE_TEXT, { variant: 'error', autoHideDuration: FAILURE_SHOWN_MS })
    }
    failedSaves.addEventListener('failure', tell)
    return () => failedSaves.removeEventListener('failure', tell)
  }, [enqueue])
  return null
}
