import type { Topic } from '../session/feed/messages.ts'

/** Lasts until `clearHubFaults`, unless it says for how many messages or for how long. */
export type HubFault = {
  /** Without it, messages of every topic. */
  readonly topic?: Topic
  readonly times?: number
  readonly forMs?: number
} & (
  | { readonly type: 'drop' | 'repeat' }
  /** The message keeps its time stamp. */
  | { readonly type: 'late'; readonly delayMs: number }
  /** In place of the message; SignalR clients give the connection up over it. */
  | { readonly type: 'notJson' }
)

export class HubFaults {
  #active: { readonly fault: HubFault; readonly untilTs: number; timesLeft: number }[] = []

  add(fault: HubFault): void {
    const { times = Infinity, forMs = Infinity } = fault
    this.#active.push({ fault, timesLeft: times, untilTs: Date.now() + forMs })
  }

  clear(): void {
    this.#active = []
  }

  /** The oldest fault that fits the next message of `topic`, which counts against it. */
  take(topic: Topic): HubFault | undefined {
    const active = this.#active.find(
      ({ fault, timesLeft, untilTs }) =>
        timesLeft > 0 && Date.now() < untilTs && (fault.topic ?? topic) === topic,
    )
    if (active) active.timesLeft--
    return active?.fault
  }
}
