/*
 * Connects the engine process, the state held for each series and the windows. Engine messages are
 * dispatched by type; feed events go to feeds.ts, which translates and gates them and calls
 * publish with what is left, and publish then holds, fans out and mirrors them. Radio, telemetry
 * and fuse events don't pass through publish. One registration sets this up and returns a single
 * remover for it.
 */
import { BrowserWindow } from 'electron'
import { LTEngineChannel, type SeriesEvent } from '../../../shared/ipc/ltEngine.ts'
import { extrapolateLiveTimingTrackTime, getCurrentTs } from '../../../shared/liveTiming/clock.ts'
import type { EngineEvent, RelayFuseMessage } from '../../../shared/liveTiming/engineProtocol.ts'
import type { EngineView } from '../../../shared/liveTiming/engineView.ts'
import { joinRemovers, type Remover } from '../../../shared/remover.ts'
import { onMainConfigChange } from '../../config/store.ts'
import { handleRequest } from '../../ipc/requests.ts'
import { nodeTlsBlocklistExtras, onNodeTlsBlocklistChange } from '../../tls/blocklistState.ts'
import { recordRelayFuseEvent } from '../relayFuseEvents.ts'
import { keepEngineRunning, postToEngine } from './engineProcess.ts'
import {
  relaunchFeeds,
  reportFeedEventsTo,
  suspendFeeds,
  takeFeedEvent,
  takePong,
} from './feeds.ts'
import { getHeldSeries, holdFeedEvent } from './heldSeries.ts'
import { mirrorFeedEvent, mirrorToLegacyRelay } from './mirrors.ts'
import { holdRadioEvent, reopenRadioSessions } from './radioSessions.ts'
import { queryTelemetry, settleTelemetryQuery } from './telemetryQueries.ts'
import {
  connectWindow,
  disconnectAllWindows,
  fanOutFeedEvent,
  fanOutRadioEvent,
} from './windowPorts.ts'

/** Half a frame of video, since syncs read the clocks. */
const CLOCK_TOLERANCE_MS = 20

/** Runs the live-timing engine and serves its series to the windows, whatever becomes of its process. */
export function registerLiveTimingEngineHost(): Remover {
  // The listener is registered before the engine starts, because feeds.ts drops whatever it
  // reports while it has no listener.
  return joinRemovers(
    reportFeedEventsTo(publish),
    keepEngineRunning({
      getBlockedKeys: nodeTlsBlocklistExtras,
      onEvent: handleEngineEvent,
      onExit: suspendFeeds,
    }),
    onNodeTlsBlocklistChange((spkiSha256) =>
      postToEngine({ type: 'set-tls-blocklist', spkiSha256 }),
    ),
    onMainConfigChange(mirrorToLegacyRelay),
    disconnectAllWindows,
    handleRequest(LTEngineChannel.CONNECT, ({ sender }) => {
      const target = BrowserWindow.fromWebContents(sender)
      if (target) connectWindow(target)
    }),
    handleRequest(LTEngineChannel.TELEMETRY, (_, ...args) => queryTelemetry(...args)),
  )
}

function handleEngineEvent(event: EngineEvent): void {
  // An exception ends the handling of this one event only. It is logged here, so it doesn't escape
  // into the process's message listener, and the next event is dispatched as usual.
  try {
    dispatch(event)
  } catch (error) {
    console.error('[lt-engine host] failed handling engine event', error)
  }
}

function dispatch(event: EngineEvent): void {
  switch (event.type) {
    // Comes from each new engine process, which knows nothing of the feeds or radio sessions that
    // its predecessor ran, so both are asked for again.
    case 'ready':
      relaunchFeeds()
      reopenRadioSessions()
      break
    case 'pong':
      takePong(event.nonce)
      break
    case 'telemetry-result':
      settleTelemetryQuery(event.requestId, event.result)
      break
    case 'snapshot':
    case 'delta':
    case 'slice':
    case 'clock':
    case 'delay':
    case 'status':
    case 'replay-bounds':
    case 'load-progress':
      takeFeedEvent(event)
      break
    case 'relay-fuse':
      takeRelayFuse(event)
      break
    case 'radio-transcription':
    case 'radio-transcription-update':
    case 'radio-transcription-delete':
    case 'radio-status':
      if (holdRadioEvent(event)) fanOutRadioEvent(event)
      break
    // The `satisfies never` makes the type check fail when an event type is added without a case.
    // At run time an unknown event is only logged.
    default:
      console.warn('[lt-engine host] unknown engine event', event satisfies never)
  }
}

function takeRelayFuse({ series, event }: RelayFuseMessage): void {
  recordRelayFuseEvent(event)
  const { outcome, sessionPath, armToFireMs, bufferedOwnEvents } = event
  console.info(
    `[lt-engine] relay fuse ${outcome} (${series}) path=${sessionPath} armToFire=${armToFireMs}ms ownEvents=${bufferedOwnEvents}`,
    event,
  )
}

function publish(event: SeriesEvent): void {
  const held = getHeldSeries(event.series)
  // A delta patches the state of its own epoch, so it is dropped when another snapshot, such as
  // the empty one of a cleared series, is held.
  if (event.type === 'delta' && event.epoch !== held.epoch) return
  // A skipped clock isn't held either. Later clocks are thus compared with the one that readers
  // really run on, and small deviations can't add up unnoticed.
  if (event.type === 'clock' && continuesLiveClock(held, event)) return
  holdFeedEvent(event)
  fanOutFeedEvent(event)
  mirrorFeedEvent(event)
}

/**
 * Whether readers, who let the clocks that they hold run on, are already where a new clock would put them.
 * A replay sends a clock only for a reason, such as a seek, and whoever sought waits for it.
 */
function continuesLiveClock(
  { clock: heldClock, legacyClock: heldLegacyClock }: EngineView,
  { clock, legacyClock }: Pick<EngineView, 'clock' | 'legacyClock'>,
): boolean {
  // An event without clocks is how the gate clears a series, so it has to get through.
  if (!heldClock || !heldLegacyClock || !clock || !legacyClock) return false
  if (heldClock.mode !== 'live' || clock.mode !== 'live') return false
  if (heldLegacyClock.liveTimingStartTime !== legacyClock.liveTimingStartTime) return false
  // For example, a held clock at 10 000 ms and normal speed is expected at 15 000 five seconds
  // later. A new offset of 15 012 is skipped, one of 15 030 is published.
  const expectedTs = getCurrentTs(heldClock, clock.systemTime)
  const expectedTrackTime = extrapolateLiveTimingTrackTime(heldLegacyClock, legacyClock.systemTime)
  return (
    Math.abs(clock.offset - expectedTs) <= CLOCK_TOLERANCE_MS &&
    Math.abs(legacyClock.trackTime - expectedTrackTime) <= CLOCK_TOLERANCE_MS
  )
}
