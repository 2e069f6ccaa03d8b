// Component tests get this module in place of `electron`, so they run the real bridge against it.
import type {
  EventArguments,
  IPCEvents,
  IPCRequests,
  RequestAnswer,
  RequestArguments,
} from '../../shared/ipc/contract.ts'

export type Answers = {
  [Channel in keyof IPCRequests]?: (
    ...args: RequestArguments<Channel>
  ) => RequestAnswer<Channel> | Promise<RequestAnswer<Channel>>
}

type Listener = (event: object, ...args: unknown[]) => void

const listeners = new Map<string, Set<Listener>>()
let answers: Answers = {}
let received: { channel: string; args: unknown[] }[] = []

/** The far end of `window.f1rv`. A request without an answer fails, as in the application. */
export const fakeMainProcess = {
  answer(more: Answers): void {
    answers = { ...answers, ...more }
  },
  emit<Channel extends keyof IPCEvents>(channel: Channel, ...args: EventArguments<Channel>): void {
    for (const listener of [...(listeners.get(channel) ?? [])]) listener({}, ...args)
  },
  /** The arguments of every request or post on `channel` so far. */
  requests(channel: string): unknown[][] {
    return received.filter((request) => request.channel === channel).map(({ args }) => args)
  },
  reset(): void {
    answers = {}
    received = []
  },
}

export const ipcRenderer = {
  async invoke(channel: keyof IPCRequests, ...args: unknown[]): Promise<unknown> {
    ipcRenderer.send(channel, ...args)
    const answer = answers[channel] as ((...args: unknown[]) => unknown) | undefined
    if (!answer) throw new Error(`No handler registered for '${channel}'`)
    return answer(...args)
  },
  send(channel: string, ...args: unknown[]): void {
    received.push({ channel, args: structuredClone(args) })
  },
  on(channel: string, listener: Listener): void {
    listeners.set(channel, (listeners.get(channel) ?? new Set<Listener>()).add(listener))
  },
  removeListener(channel: string, listener: Listener): void {
    listeners.get(channel)?.delete(listener)
  },
}
