import type { RadioFeedConfig } from '../../../shared/liveTiming/engineProtocol.ts'
import { postToEngine } from './engineProcess.ts'

/** The radio feeds that run, by session key. The first subscriber's settings hold for all. */
const configs = new Map<string, RadioFeedConfig>()

export function openRadioSession(sessionKey: string, config: RadioFeedConfig): void {
  if (configs.has(sessionKey)) return
  configs.set(sessionKey, config)
  postToEngine({ type: 'radio-start', sessionKey, config })
}

export function releaseRadioSession(sessionKey: string): void {
  if (configs.delete(sessionKey)) postToEngine({ type: 'radio-stop', sessionKey })
}

/** For an engine that has just become ready. */
export function reopenRadioSessions(): void {
  for (const [sessionKey, config] of configs) {
    postToEngine({ type: 'radio-start', sessionKey, config })
  }
}

/** For an engine that is being ended, and needn't be told. */
export function forgetRadioSessions(): void {
  configs.clear()
}
