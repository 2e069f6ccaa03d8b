// The engine host in a main process of its own, between windows and an engine that the test plays.

import { onTestFinished, vi } from 'vitest'
import type { Config } from '../../shared/config/config.ts'
import { invariant } from '../../shared/invariant.ts'
import {
  type EnginePortEvent,
  type EnginePortMessage,
  LTEngineChannel,
} from '../../shared/ipc/ltEngine.ts'
import type {
  EngineCommand,
  EngineEvent,
  PageEngineCommand,
} from '../../shared/liveTiming/engineProtocol.ts'
import { emptyEngineView, reduceEngineEvent } from '../../shared/liveTiming/engineView.ts'
import { joinRemovers } from '../../shared/remover.ts'
import type { MessagePortMain } from '../../shell/ipc/MessageChannelMain.ts'
import { ask, forkedProcesses, openPage, restartMainProcess } from './fakeElectron.ts'

type WithoutSeries<Message> = Message extends unknown ? Omit<Message, 'series'> : never
type Subscribe = Extract<EnginePortMessage, { type: 'subscribe' }>

/** The latest engine process. Its messages are of the series "f1". */
export const engine = {
  get process() {
    const child = forkedProcesses.at(-1)
    invariant(child, 'No engine was started')
    return child
  },
  emit(...events: WithoutSeries<EngineEvent>[]): Promise<void> {
    for (const event of events) engine.process.emit('message', { series: 'f1', ...event })
    return deliver()
  },
  /** The commands since the last call, whose pings it answers. */
  takeCommands(): EngineCommand[] {
    const commands = engine.process.received.splice(0) as EngineCommand[]
    for (const command of commands) {
      if (command.type === 'ping') void engine.emit({ type: 'pong', nonce: command.nonce })
    }
    return commands
  },
  crash(): Promise<void> {
    engine.process.emit('error', 'FatalError', 'v8::ToLocalChecked', '{}')
    engine.process.emit('exit', 9)
    return deliver()
  },
}

/** With faked time. Import what else the test needs of main/ after this call. */
export async function startHost(config: Partial<Config> = {}) {
  await restartMainProcess()
  const { setConfig } = await import('../../main/config/store.ts')
  await setConfig(config)
  const [host, relay, store] = await Promise.all([
    import('../../main/liveTiming/host/engineHost.ts'),
    import('../../main/liveTiming/ipcHandlers.ts'),
    import('../../main/liveTiming/universalStore.ts'),
  ])

  vi.useFakeTimers()
  forkedProcesses.length = 0
  const stop = joinRemovers(
    relay.registerLiveTimingIPCHandlers(),
    host.registerLiveTimingEngineHost(),
    store.registerUniversalLiveTimingIPCHandlers(),
  )
  onTestFinished(joinRemovers(stop, () => void vi.useRealTimers()))
  await engine.emit({ type: 'ready' })
  return stop
}

/** A window with its port, and with one subscription to "f1" if it is given what to ask for. */
export async function connectPage(request?: Partial<Subscribe>) {
  const window = openPage()
  await ask(window, LTEngineChannel.CONNECT)
  const port: MessagePortMain = window.webContents.postMessage.mock.lastCall?.[2][0]
  const heard: EnginePortEvent[] = []

  const page = {
    window,
    view: emptyEngineView(),
    /** The events since the last call. */
    takeEvents: () => heard.splice(0),
    send(message: EnginePortMessage): Promise<void> {
      port.postMessage(message)
      return deliver()
    },
    command: (command: WithoutSeries<PageEngineCommand>) =>
      page.send({ type: 'command', command: { series: 'f1', ...command } }),
  }
  port.on('message', ({ data }) => {
    heard.push(data)
    page.view = reduceEngineEvent(page.view, data)
  })
  port.start()
  if (request) await page.send({ type: 'subscribe', id: 'a', series: 'f1', ...request })
  return page
}

async function deliver(): Promise<void> {
  await vi.advanceTimersByTimeAsync(0)
}
