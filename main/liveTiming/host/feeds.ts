// The feeds that were asked for, with all that it takes to bring a new engine back to them.

import { type FeedMode, getCurrentTs } from '../../../shared/liveTiming/clock.ts'
import {
  type FeedEvent,
  type FeedStatus,
  NO_FEED_STATUS,
  type PageEngineCommand,
  type StartLiveCommand,
  type StartReplayCommand,
} from '../../../shared/liveTiming/engineProtocol.ts'
import { isDeepEqual } from '../../../shared/records.ts'
import { postToEngine } from './engineProcess.ts'
import { FeedRun } from './FeedRun.ts'
import { getHeldSeries } from './heldSeries.ts'
import { resendLookahead } from './lookaheadUnions.ts'

type StartCommand = StartLiveCommand | StartReplayCommand

interface Feed {
  readonly start: StartCommand
  /** The nonce of the ping after whose answer the engine's events are this feed's. */
  nonce?: number
  /** Absent until that answer. */
  run?: FeedRun
  /** Where a replay was when its engine died, until it has loaded again. */
  place?: { readonly ts: number; readonly isPaused: boolean; readonly rate: number }
}

const CONNECTING: Readonly<Record<FeedMode, FeedStatus>> = {
  live: { mode: 'live', connected: false, buffering: true, bufferingPhase: 'connecting' },
  replay: { mode: 'replay', connected: false, buffering: true },
}

const feeds = new Map<string, Feed>()
const userDelaysMs = new Map<string, number>()
let lastNonce = 0

export function getEngineSeriesMode(series: string): FeedMode | undefined {
  const feed = feeds.get(series)
  return feed && modeOf(feed)
}

/** Steers a series, for a page or for the main process. */
export function sendEngineCommand(command: PageEngineCommand): void {
  if (command.type === 'start-live' || command.type === 'start-replay') {
    if (isFollowedAlready(command)) return
    const feed = { start: command }
    feeds.set(command.series, feed)
    launch(feed)
    return
  }
  if (command.type === 'stop') feeds.delete(command.series)
  if (command.type === 'set-user-delay') userDelaysMs.set(command.series, command.delayMs)
  postToEngine(command)
}

/** For an engine that has just become ready. */
export function relaunchFeeds(): void {
  for (const feed of feeds.values()) launch(feed)
}

/** For an engine that has exited. Gives the statuses that it can no longer send. */
export function suspendFeeds(): FeedEvent[] {
  return [...feeds].map(([series, feed]) => {
    const { clock, status } = getHeldSeries(series)
    if (feed.run && status?.connected && clock?.mode === 'replay') {
      feed.place = { ts: getCurrentTs(clock), isPaused: clock.paused, rate: clock.speed }
    }
    feed.run = undefined
    return { type: 'status', series, status: CONNECTING[modeOf(feed)] }
  })
}

export function takePong(nonce: unknown): void {
  for (const [series, feed] of feeds) {
    if (feed.nonce === nonce) feed.run = new FeedRun(modeOf(feed) === 'live', getHeldSeries(series))
  }
}

/** The event as the rest of the application is to see it; nothing if its feed has been replaced. */
export function admitFeedEvent(event: FeedEvent): FeedEvent | undefined {
  const feed = feeds.get(event.series)
  if (!feed) return event.type === 'status' ? { ...event, status: NO_FEED_STATUS } : undefined
  if (feed.run && event.type === 'status' && event.status.connected) returnToPlace(feed)
  return feed.run?.translate(event)
}

function modeOf({ start }: Feed): FeedMode {
  return start.type === 'start-live' ? 'live' : 'replay'
}

/** A window that opens asks for the feed again. Connecting anew would cost it the whole delay. */
function isFollowedAlready(command: StartCommand): boolean {
  const feed = feeds.get(command.series)
  if (command.type !== 'start-live' || !feed || !isDeepEqual(feed.start, command)) return false
  return !feed.run || !getHeldSeries(command.series).status?.error
}

function launch(feed: Feed): void {
  const { series } = feed.start
  feed.nonce = ++lastNonce
  feed.run = undefined
  // Events don't name their feed, but they keep their order: the pong parts the old one's from the new.
  postToEngine({ type: 'stop', series })
  postToEngine({ type: 'ping', nonce: feed.nonce })
  postToEngine(feed.start)

  resendLookahead(series)
  const delayMs = userDelaysMs.get(series)
  if (delayMs !== undefined) postToEngine({ type: 'set-user-delay', series, delayMs })
  if (feed.place) postToEngine({ type: 'replay-set-rate', series, rate: feed.place.rate })
}

/** Only once the replay has loaded: until then it drops pauses and seeks. */
function returnToPlace(feed: Feed): void {
  const { place, start } = feed
  if (!place) return
  feed.place = undefined
  if (place.isPaused) postToEngine({ type: 'replay-pause', series: start.series })
  postToEngine({ type: 'replay-seek', series: start.series, toTs: place.ts })
}
