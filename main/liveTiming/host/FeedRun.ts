import type { FeedEvent } from '../../../shared/liveTiming/engineProtocol.ts'
import { mergeChange } from '../../../shared/liveTiming/merge.ts'
import type { F1LiveTimingState } from '../../../shared/liveTiming/state.ts'
import { derivedTopics } from '../../../shared/liveTiming/topics.ts'

/** One feed in one engine process. It makes that feed's events follow on from what the host holds. */
export class FeedRun {
  readonly #epochOffset: number
  /** The last state of an earlier live feed, whose lap times and gaps the hub can't send again. */
  readonly #earlierState: F1LiveTimingState | undefined

  constructor(heldEpoch: number, earlierState: F1LiveTimingState | undefined) {
    // Every feed counts from epoch 0, and a snapshot replaces a state only under a new epoch.
    this.#epochOffset = heldEpoch + 1
    this.#earlierState = earlierState
  }

  translate(event: FeedEvent): FeedEvent {
    switch (event.type) {
      case 'snapshot': {
        const state = this.#withEarlierTopics(event.state)
        return { ...event, epoch: event.epoch + this.#epochOffset, state }
      }
      case 'delta':
      case 'slice':
        return { ...event, epoch: event.epoch + this.#epochOffset }
      default:
        return event
    }
  }

  /** Applies to every snapshot, because the feed sends another one whenever the delay grows. */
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
