import { act, cleanup, configure, fireEvent, render } from '@testing-library/react'
import type { PropsWithChildren, ReactNode } from 'react'
import { HashRouter } from 'react-router'
import { SWRConfig } from 'swr'
import { onTestFinished } from 'vitest'
import { type Bridge, f1rv } from '../../renderer/bridge/bridge.ts'
import { AppProviders } from '../../renderer/main_window/kit/AppProviders.tsx'
import { SettingsDialogHost } from '../../renderer/main_window/settings/SettingsDialogHost.tsx'
import type { Config } from '../../shared/config/config.ts'
import { defaultConfig } from '../../shared/config/defaultConfig.ts'
import { AppInfoChannel } from '../../shared/ipc/appInfo.ts'
import { ConfigChannel } from '../../shared/ipc/config.ts'
import { WatchPartyChannel } from '../../shared/ipc/watchParty.ts'
import { type Answers, fakeMainProcess } from './fakeMainProcess.ts'

export interface PageOptions {
  readonly config?: Partial<Config>
  /** Path and query; the default is "/". */
  readonly route?: string
  readonly answers?: Answers
  /** Members that replace the bridge's own, such as `platform` (by default "linux"). */
  readonly bridge?: Partial<Bridge>
}

// A lazily loaded screen is compiled on first use, which takes seconds on a busy machine.
configure({ asyncUtilTimeout: 20_000 })

// Tests ask no real service. One that needs a response stubs `fetch` before it renders.
window.fetch = async (address) => {
  throw new TypeError(`No test answers ${address}`)
}

let analyticsCommands: unknown[][] = []

/** Gives the page its `window.f1rv` until the test ends, and the test the other end of it. */
export function installBridge({
  config: settings,
  route = '/',
  answers,
  bridge,
}: PageOptions = {}) {
  let config: Config = { ...defaultConfig, ...settings }

  function changeConfig(change: Partial<Config>): void {
    config = { ...config, ...change }
    act(() => fakeMainProcess.emit(ConfigChannel.CHANGE, config))
  }

  fakeMainProcess.reset()
  fakeMainProcess.answer({
    [AppInfoChannel.GET_VERSION]: () => '2.0.0',
    [ConfigChannel.GET]: () => config,
    // A turn later, like a real answer, so that a change made in an effect can't nest in its render.
    [ConfigChannel.UPDATE]: async (change) => changeConfig(await change),
    [WatchPartyChannel.KEYPAIR_GET]: () => ({}),
    ...answers,
  })

  analyticsCommands = []
  window.gtag = (...command) => analyticsCommands.push(command)
  Object.assign(window, { f1rv: { ...f1rv, platform: 'linux', ...bridge } })
  window.history.replaceState(null, '', `#${route}`)
  onTestFinished(cleanup)

  return {
    answer: fakeMainProcess.answer,
    requests: fakeMainProcess.requests,
    emit: ((channel, ...args) =>
      act(() => fakeMainProcess.emit(channel, ...args))) as typeof fakeMainProcess.emit,
    /** As when another window or a remote layer changes a setting. */
    changeConfig,
    get config() {
      return config
    },
  }
}

/** Renders `element` with all that a screen finds above it, and with an empty data cache. */
export async function renderPage(element: ReactNode, options?: PageOptions) {
  const main = installBridge(options)
  const view = await act(async () => render(element, { wrapper: ScreenSurroundings }))
  return { ...view, main }
}

/** Presses and releases the key with that code ("KeyS"). Tells whether the page claimed it. */
export function pressKey(code: string, modifiers?: KeyboardEventInit): boolean {
  const event = { code, key: code.replace('Key', ''), ...modifiers }
  const isClaimed = !fireEvent.keyDown(document.body, event)
  fireEvent.keyUp(document.body, event)
  return isClaimed
}

/** The path and query that the page is at. */
export function currentRoute(): string {
  return window.location.hash.slice(1)
}

/** The fields of every usage event of that name so far. */
export function queuedEvents(name: string): unknown[] {
  return analyticsCommands
    .filter(([command, event]) => command === 'event' && event === name)
    .map(([, , fields]) => fields)
}

function ScreenSurroundings({ children }: PropsWithChildren) {
  return (
    <SWRConfig value={{ provider: () => new Map() }}>
      <AppProviders>
        <HashRouter>
          <SettingsDialogHost>{children}</SettingsDialogHost>
        </HashRouter>
      </AppProviders>
    </SWRConfig>
  )
}
