import type { FeedEvent } from '../../../shared/liveTiming/engineProtocol.ts'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { mergeChange } from '../../../shared/liveTiming/merge.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { derivedTopics } from '../../../shared/liveTiming/topics.ts'

/** One feed in one engine process. It makes that feed's events follow on from what the host holds. */
export class FeedRun {
  readonly #epochOffset: number
  /** The last state of an earlier live feed, whose lap times and gaps the hub can't send again. */
  #earlierState: F1LiveTimingState | undefined
  #hasSnapshot = false

  constructor(isLive: boolean, held: EngineView) {
    // Every feed counts from epoch 0, and a snapshot replaces a state only under a new epoch.
    this.#epochOffset = held.epoch + 1
    if (isLive && held.clock?.mode === 'live') this.#earlierState = held.state
  }

  translate(event: FeedEvent): FeedEvent {
    switch (event.type) {
      case 'snapshot': {
        this.#hasSnapshot = true
        const state = this.#withEarlierTopics(event.state)
        return { ...event, epoch: event.epoch + this.#epochOffset, state }
      }
      case 'delta':
      case 'slice':
        return { ...event, epoch: event.epoch + this.#epochOffset }
      case 'status':
        // A feed that connects anew starts from nothing; the earlier laps would leave a hole.
        if (this.#hasSnapshot && !event.status.connected) this.#earlierState = undefined
        return event
      default:
        return event
    }
  }

  /** Not for the first snapshot alone: the feed sends another whenever the delay grows. */
  #withEarlierTopics(state: F1LiveTimingState): F1LiveTimingState {
    const earlier = this.#earlierState
    const path = earlier?.SessionInfo?.Path
    if (!earlier || !path || path !== state.SessionInfo?.Path) return state
    const carried = derivedTopics
      .filter((topic) => earlier[topic])
      .map((topic) => [topic, mergeChange(earlier[topic], state[topic] ?? {})])
    return { ...state, ...Object.fromEntries(carried) }
  }
}
