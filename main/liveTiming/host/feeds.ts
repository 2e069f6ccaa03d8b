// The feeds that were asked for, with all that it takes to bring a new engine back to them.

import type { SeriesEvent } from '../../../shared/ipc/ltEngine.ts'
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
import type { Remover } from '../../../shared/remover.ts'
import { postToEngine } from './engineProcess.ts'
import { FeedRun } from './FeedRun.ts'
import { getHeldSeries } from './heldSeries.ts'
import { resendLookahead } from './lookaheadUnions.ts'
import { type ReplayPlace, ReplayReturn } from './ReplayReturn.ts'
import { SpoilerGate } from './SpoilerGate.ts'

type StartCommand = StartLiveCommand | StartReplayCommand

interface Feed {
  start: StartCommand
  /** Events before the reply to this ping come from the previous feed and are dropped. */
  nonce?: number
  /** Absent until the engine has replied to that ping. */
  run?: FeedRun
  /** Where a replay stood when its engine died. It is kept until a new engine has got back there. */
  place?: ReplayPlace
  /** Steers the present engine back to `place`. */
  replayReturn?: ReplayReturn
}

const CONNECTING: Readonly<Record<FeedMode, FeedStatus>> = {
  live: { mode: 'live', connected: false, buffering: true, bufferingPhase: 'connecting' },
  replay: { mode: 'replay', connected: false, buffering: true },
}

const feeds = new Map<string, Feed>()
const userDelaysMs = new Map<string, number>()
const gates = new Map<string, SpoilerGate>()
let lastNonce = 0
let publish: ((event: SeriesEvent) => void) | undefined

/** `listener` hears the feeds' events as the rest of the application is to see them. */
export function reportFeedEventsTo(listener: (event: SeriesEvent) => void): Remover {
  publish = listener
  return () => {
    publish = undefined
    for (const feed of feeds.values()) endRun(feed)
  }
}

export function getEngineSeriesMode(series: string): FeedMode | undefined {
  const feed = feeds.get(series)
  return feed && modeOf(feed)
}

/** Steers a series, for a page or for the main process. */
export function sendEngineCommand(command: PageEngineCommand): void {
  switch (command.type) {
    case 'start-live':
    case 'start-replay':
      startFeed(command)
      return
    case 'stop':
      replaceFeed(command.series, undefined)
      break
    case 'set-user-delay':
      userDelaysMs.set(command.series, command.delayMs)
      break
  }
  postToEngine(command)
}

/** Starts the feeds again in an engine that has just become ready. */
export function relaunchFeeds(): void {
  for (const feed of feeds.values()) launch(feed)
}

/** After the engine's exit, notes each replay's place and reports every feed as connecting. */
export function suspendFeeds(): void {
  for (const [series, feed] of feeds) {
    const { clock, status } = getHeldSeries(series)
    if (status?.connected && clock?.mode === 'replay') {
      feed.place = { ts: getCurrentTs(clock), isPaused: clock.paused, rate: clock.speed }
    }
    endRun(feed)
    report({ type: 'status', series, status: CONNECTING[modeOf(feed)] })
  }
}

export function takePong(nonce: unknown): void {
  for (const feed of feeds.values()) if (feed.nonce === nonce) beginRun(feed)
}

/** Drops the events of a feed that has been stopped or replaced. */
export function takeFeedEvent(received: FeedEvent): void {
  const feed = feeds.get(received.series)
  const event = feed?.run?.translate(received)
  if (event && !feed?.replayReturn?.withholds(event)) report(event)
}

function report(event: FeedEvent): void {
  for (const passed of gateOf(event.series).pass(event)) publish?.(passed)
}

function gateOf(series: string): SpoilerGate {
  const gate = gates.get(series) ?? new SpoilerGate(series)
  gates.set(series, gate)
  return gate
}

function modeOf({ start }: Feed): FeedMode {
  return start.type === 'start-live' ? 'live' : 'replay'
}

function startFeed(command: StartCommand): void {
  const running = feeds.get(command.series)
  if (running && isServedBy(running, command)) {
    running.start = command
    return
  }
  const feed = { start: command }
  replaceFeed(command.series, feed)
  launch(feed)
}

/** A window that opens asks for the live feed again. Connecting anew would cost it the whole delay. */
function isServedBy({ start }: Feed, command: StartCommand): boolean {
  const { status } = getHeldSeries(command.series)
  if (command.type !== 'start-live' || status?.error) return false
  // A renewed token is no reason to give up a connection that the old one has got.
  const isRenewal = status?.connected && start.authToken && command.authToken
  return isDeepEqual(isRenewal ? { ...start, authToken: command.authToken } : start, command)
}

/** Tells the windows itself, since there may be no engine to do so. */
function replaceFeed(series: string, feed: Feed | undefined): void {
  const replaced = feeds.get(series)
  if (replaced) endRun(replaced)
  if (feed) feeds.set(series, feed)
  else feeds.delete(series)
  report({ type: 'status', series, status: feed ? CONNECTING[modeOf(feed)] : NO_FEED_STATUS })
  if (feed) for (const event of gateOf(series).start(modeOf(feed))) publish?.(event)
}

function launch(feed: Feed): void {
  const { series } = feed.start
  feed.nonce = ++lastNonce
  // Events don't name their feed, but they keep their order, so the pong marks where the new feed begins.
  postToEngine({ type: 'stop', series })
  postToEngine({ type: 'ping', nonce: feed.nonce })
  postToEngine(feed.start)

  resendLookahead(series)
  const delayMs = userDelaysMs.get(series)
  if (delayMs !== undefined) postToEngine({ type: 'set-user-delay', series, delayMs })
}

function beginRun(feed: Feed): void {
  const { series } = feed.start
  feed.run = new FeedRun(getHeldSeries(series).epoch, gateOf(series).lastLiveState)
  if (!feed.place) return
  feed.replayReturn = new ReplayReturn(feed.place, (events) => {
    feed.place = undefined
    feed.replayReturn = undefined
    for (const event of events) report(event)
  })
}

function endRun(feed: Feed): void {
  feed.replayReturn?.cancel()
  feed.replayReturn = undefined
  feed.run = undefined
}
