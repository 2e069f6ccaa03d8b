import { onTestFinished } from 'vitest'
import { createEngine } from '../../main/ltEngine/engine.ts'
import type { EngineCommand, EngineEvent } from '../../shared/liveTiming/engineProtocol.ts'
import { applyDeltaPatches } from '../../shared/liveTiming/fold.ts'
import type { F1LiveTimingState } from '../../shared/liveTiming/state.ts'

type EventOf<Type> = Extract<EngineEvent, { type: Type }>
type WithoutSeries<Command> = Command extends unknown ? Omit<Command, 'series'> : never

/** An engine in this process for the length of one test, and what a window would make of its events. */
export class EngineProbe {
  readonly events: EngineEvent[] = []
  state: F1LiveTimingState = {}
  #epoch: number | undefined
  // Copied as on the way to another process: what the engine does to an event later must not show.
  readonly #engine = createEngine((event) => this.#receive(structuredClone(event)))

  constructor() {
    onTestFinished(() => this.#engine.dispose())
  }

  get status() {
    return this.last('status')?.status
  }

  get clock() {
    return this.last('clock')?.clock
  }

  send(command: WithoutSeries<EngineCommand>): void {
    this.#engine.handle({ ...command, series: 'f1' } as EngineCommand)
  }

  all<Type extends EngineEvent['type']>(type: Type): EventOf<Type>[] {
    return this.events.filter((event): event is EventOf<Type> => event.type === type)
  }

  last<Type extends EngineEvent['type']>(type: Type): EventOf<Type> | undefined {
    return this.all(type).at(-1)
  }

  #receive(event: EngineEvent): void {
    this.events.push(event)
    if (event.type === 'snapshot') {
      this.state = event.state
      this.#epoch = event.epoch
    } else if (event.type === 'delta' && event.epoch === this.#epoch) {
      this.state = applyDeltaPatches(this.state, event.patches)
    }
  }
}
